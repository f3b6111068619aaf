/*
 * Shows the panel that leads back from the mansion and hides it while another window is open.
 * Start sets up the opening animation, which ends by calling Opened; from then on Update looks for
 * an active window and hides or shows the panel to match. The transition flag holds Update back
 * until the running animation has ended.
 */
#include "events/location/ui_transition_mansion_theater.h"

#include "common/l.h"
#include "engine/scene/scene.h"
#include "script/nodes/flow_nodes.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

constexpr int FRAMES_BETWEEN_LOOKS = 7;

}  // namespace

void UITransitionMansionTheater::Start() {
  Part("ui_safe_area/btn_anim/backwards_btn").OnPress([this] { CloseSelf(); });
  Part("ui_safe_area/text_anim/text_title").Write(L::T("Особняк семьи Грин"));
  Part("ui_safe_area/text_anim/text_description").Write(L::T("Сюжет и события проходят теперь в Театре"));
  Appear();
}

void UITransitionMansionTheater::Appear() {
  const RunnableNode done(MakeNode<SysScript::DelegateExecOnce>([this] { Opened(); }));
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, done});
}

void UITransitionMansionTheater::Opened() {
  opened = true;
  hidden = transition = false;
}

void UITransitionMansionTheater::Update() {
  if (!opened || transition || Scenes::Get().clock.frame % FRAMES_BETWEEN_LOOKS != 0) return;
  const bool is_choosing = UI::FindActiveWindowByType(UIType::WINDOW, UI::Open) != nullptr;
  // Equal values mean the panel is already as it should be; only a difference starts an animation.
  if (is_choosing == hidden) return;
  transition = true;
  if (is_choosing)
    return anims->HideUI({}, [this] {
      hidden = true;
      transition = false;
    });
  Appear();
  anims->PlayOpenAnim();
}

}  // namespace game
