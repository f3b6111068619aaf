#include "world/ui_replacement_indicator.h"

#include "engine/drawing/camera.h"
#include "script/nodes/flow_nodes.h"
#include "ui/dialogs/ui_blocking_overlay.h"
#include "ui/motion/indicator_animation.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"

namespace game {

void UIReplacementIndicator::Start() {
  indicator_animation = &EnsureComponent<IndicatorAnimation>();
  if (!placeholder) return CloseSelfImmediately();
  UIExtensions::SetX(GetChild("click_indicator_anchor"), 0);
  if (!world_anchor) world_anchor = placeholder;
  FollowTheTappedPoint();

  overlay = &UI::OpenSync<UIBlockingOverlay>();
  overlay->OnPress = [indicator = Ref(this)] {
    if (indicator) indicator->CloseSelf();
  };
  const RunnableNode fill(MakeNode<SysScript::DelegateExecOnce>([indicator = Ref(this)] {
    if (indicator) indicator->PlayIndicatorAnimation();
  }));
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, fill});
}

// stub: a WorldUIMarker keeps it on the point while the camera moves
void UIReplacementIndicator::FollowTheTappedPoint() {
  Transform& ring = GetChild("click_indicator_anchor").transform;
  const Vec3 finger = Placement().PointToLocal(UI::camera->ScreenToWorld(UI::GetTouchPosition()));
  ring.SetLocalPosition(ring.LocalPosition() + finger.XY());
}

void UIReplacementIndicator::PlayIndicatorAnimation() {
  indicator_animation->is_play = true;
}

void UIReplacementIndicator::Update() {
  if (indicator_animation->IsComplete()) CloseSelf();
}

void UIReplacementIndicator::OnClose() {
  if (overlay) overlay->CloseSelfImmediately();
  if (OnDone) OnDone(indicator_animation && indicator_animation->IsComplete());
  UIWindowBase::OnClose();
}

}  // namespace game
