/*
 * Runs the pan by itself when auto_skip is set, turning nine seconds of the scene clock into a
 * position from 0 to 1, and then closes.
 */
#include "world/cutscenes/windows/ui_cutscene_intro_location_pan.h"

#include <algorithm>

#include "engine/scene/scene.h"
#include "world/camera/ui_intro_location_pan_animation.h"

namespace game {

void UICutsceneIntroLocationPan::OnCreated() {
  UIWindowBase::OnCreated();
  if (!pan) pan = &AsComponent<UIIntroLocationPanAnimation>(Owner());
}

void UICutsceneIntroLocationPan::Start() {
  if (auto_skip) StartRoutine(AutoPan());
}

void UICutsceneIntroLocationPan::OnBackgroundClick() {
  if (debug_closeable) CloseSelf();
}

bool UICutsceneIntroLocationPan::OnAndroidBack() {
  OnBackgroundClick();
  // Back is consumed even when the window may not close.
  return true;
}

Task<void> UICutsceneIntroLocationPan::AutoPan() {
  constexpr float SECONDS = 9;
  co_await NextFrame{};
  for (float timer = 0; timer < SECONDS;) {
    // The clamp makes the last sample exactly 1: 8.99 plus a delta of 0.03 gives 9, not 9.02.
    timer = std::min(timer + Scenes::Get().clock.delta, SECONDS);
    pan->Sample(timer / SECONDS);
    co_await NextFrame{};
  }
  CloseSelf();
}

}  // namespace game
