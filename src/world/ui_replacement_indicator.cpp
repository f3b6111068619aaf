/*
 * Pins an indicator to the tapped point, plays its opening and then lets the ring fill. A full
 * ring closes the window from Update, a press on the overlay closes it sooner, and OnClose reports
 * which of the two it was.
 */
#include "world/ui_replacement_indicator.h"

#include <utility>

#include "common/g.h"
#include "engine/drawing/camera.h"
#include "script/nodes/flow_nodes.h"
#include "ui/dialogs/ui_blocking_overlay.h"
#include "ui/motion/indicator_animation.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/ui_extensions.h"
#include "world/quests/world_ui_marker.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {

void UIReplacementIndicator::Start() {
  indicator_animation = &EnsureComponent<IndicatorAnimation>();
  // Closing here leaves overlay unset, which is why OnClose checks it.
  if (!placeholder) return CloseSelfImmediately();
  UIExtensions::SetX(Part("click_indicator_anchor"), 0);
  if (!world_anchor) world_anchor = placeholder;
  FollowTheTappedPoint();

  overlay = &UI::OpenSync<UIBlockingOverlay>();
  // The Ref is tested when the press comes, as the window may be gone by then.
  overlay->OnPress = [indicator = Ref(this)] {
    if (indicator) indicator->CloseSelf();
  };
  const RunnableNode fill(MakeNode<SysScript::DelegateExecOnce>([indicator = Ref(this)] {
    if (indicator) indicator->PlayIndicatorAnimation();
  }));
  anims->AnimationOpen = UIAnimHelper::Playback::Seq({UIAppearAnimations::StateOpen, fill});
}

void UIReplacementIndicator::FollowTheTappedPoint() {
  constexpr Vec3 BESIDE_THE_FINGER{-0.3f, 0, 0};
  const Camera& camera = *G::self->location_context->world->camera_component;
  const Vec3 anchor = world_anchor->transform.Position();
  const Vec3 finger = UI::GetTouchPosition();
  // The touch has no depth, so it borrows the anchor's. With the anchor at x = 2 and the tap at x
  // = 2.5, the marker's offset is 0.5 - 0.3 = 0.2.
  const Vec3 tapped = camera.ScreenToWorld({finger.x, finger.y, camera.WorldToScreen(anchor).z});
  NewComponentOnce<WorldUIMarker>().Init(world_anchor.Get(), tapped - anchor + BESIDE_THE_FINGER, true);
}

void UIReplacementIndicator::PlayIndicatorAnimation() {
  indicator_animation->is_play = true;
}

void UIReplacementIndicator::Update() {
  if (indicator_animation->IsComplete()) CloseSelf();
}

void UIReplacementIndicator::OnClose() {
  if (overlay) overlay->CloseSelfImmediately();
  // OnDone is emptied before the call, so it is told once even if closing is entered again from
  // within it.
  if (const auto tell = std::exchange(OnDone, nullptr)) tell(indicator_animation && indicator_animation->IsComplete());
  UIWindowBase::OnClose();
}

}  // namespace game
