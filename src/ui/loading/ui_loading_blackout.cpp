/*
 * Two coroutines fade the canvas group in and out and raise the window's events themselves: open
 * before the fade, fully_opened after it, and close before the way back.
 */
#include "ui/loading/ui_loading_blackout.h"

#include "engine/base/easing.h"
#include "engine/canvas/canvas.h"
#include "engine/scene/scene.h"
#include "ui/motion/ui_appear_animations.h"

namespace game {

void UILoadingBlackout::OnCreated() {
  UILoadingHud::OnCreated();
  cg = &EnsureComponent<CanvasGroup>();
  cg->alpha = 0;
  UIAnimHelper::Clip appear, disappear;
  appear.routine = [this] { return AnimateAppear(); };
  disappear.routine = [this] { return AnimateDisappear(); };
  anims = &UIAppearAnimations::Setup(Owner());
  anims->AnimationOpen = appear;
  anims->AnimationClose = disappear;
  anims->can_block_other_uis = false;  // the scene begins while it comes to light
}

void UILoadingBlackout::Start() {
  Part("background").Show();
  Part("text").Write("");
  Part("text_with_outline").Write("");
}

Task<void> UILoadingBlackout::AnimateAppear() {
  OnEvent("open");
  co_await Fade(true);
  // Fade leaves its loop without drawing the end: with steps of 0.25 the last t is 0.75. Full
  // black is therefore set here, before the event that lets the work begin.
  cg->alpha = 1;
  OnEvent("fully_opened");
}

Task<void> UILoadingBlackout::AnimateDisappear() {
  OnEvent("close");
  // The base class does its part of the closing while the screen is still black.
  UIWindowBase::OnClose();
  co_await Fade(false);
}

Task<void> UILoadingBlackout::Fade(bool to_black) {
  for (float t = 0; t < 1; t += Scenes::Get().clock.delta) {
    cg->alpha = Ease(Easing::QuarticEaseInOut, to_black ? t : 1 - t);
    co_await NextFrame{};
  }
}

}  // namespace game
