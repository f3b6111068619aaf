/*
 * Moves the icon copy between two parents: unseen under the rest parent, and under drag_transform
 * while it follows the pointer or glides home. A drag ends once, through EndDrag from a target or
 * OnEndDrag on release, whichever clears is_dragging first. Init must come before the first drag.
 */
#include "ui/pointer/ui_drag_item.h"

#include <utility>

#include "engine/drawing/camera.h"
#include "engine/motion/tween.h"
#include "ui/ui_extensions.h"

namespace game {

void UIDragItem::OnCreated() {
  canvas_group_bgr = &Place(Owner())["bgr"].As<CanvasGroup>();
  canvas_group = &Place(Owner())["icon"].As<CanvasGroup>();
  image = &Place(Owner())["icon"].As<Image>();
}

void UIDragItem::Init(SceneObject& rest_parent, SceneObject& drag_parent) {
  original_transform = &rest_parent;
  drag_transform = &drag_parent;
}

void UIDragItem::SetIcon(const std::string& path) {
  auto& icon = Place(Owner())["icon"].As<Image>();  // it may not have been created yet
  icon.Owner().SetActive(!path.empty());
  icon.sprite = nullptr;
  if (path.empty()) return;
  UIExtensions::SetImage(icon, path, SpriteFit::PreserveHeight);
  Deactivate();
}

void UIDragItem::Dispose() {
  KillTween();
  Deactivate();
}

// The targets under the finger get the pointer.
void UIDragItem::Activate() {
  Owner().SetParent(drag_transform.Get(), Keep::World);
  canvas_group->alpha = DRAG_ALPHA;
  canvas_group->blocks_pointer = canvas_group_bgr->blocks_pointer = false;
}

// Can run from SetIcon before OnCreated or Init has filled the refs, hence the checks.
void UIDragItem::Deactivate() {
  if (canvas_group_bgr) canvas_group_bgr->blocks_pointer = true;
  if (canvas_group) {
    canvas_group->blocks_pointer = true;
    canvas_group->alpha = 0;
  }
  if (!original_transform || IsGone()) return;
  Owner().SetParent(original_transform.Get(), Keep::World);
  Placement().SetLocalPosition({});
}

void UIDragItem::OnBeginDrag(PointerEvent& event) {
  if (!CanDrag()) return;
  // Stopping the tween runs land, which puts the item back to rest and calls OnComeBack. After
  // Activate it would undo the new drag.
  KillTween();  // caught on its way back
  is_dragging = true;
  Activate();
  if (OnBegin) OnBegin(event);
}

void UIDragItem::OnDrag(PointerEvent& event) {
  // If dragging gets forbidden midway, the icon stops following, but the release still ends the
  // drag.
  if (!is_dragging || !CanDrag()) return;
  Placement().SetPosition(UI::camera->ScreenToWorld(event.position).XY());
  if (OnContinue) OnContinue(event);
}

void UIDragItem::OnEndDrag(PointerEvent& event) {
  if (!std::exchange(is_dragging, false)) return;
  FlightBack();
  if (OnEnd) OnEnd(&event);
}

void UIDragItem::EndDrag(bool received) {
  if (!std::exchange(is_dragging, false)) return;
  if (received)
    Deactivate();
  else
    FlightBack();
  if (OnEnd) OnEnd(nullptr);
}

void UIDragItem::OnPointerClick(PointerEvent& event) {
  if (enabled_click() && OnClick) OnClick(event);
}

void UIDragItem::FlightBack() {
  // The icon can be caught again while it glides.
  canvas_group->blocks_pointer = true;
  // Holds a Ref, as the item may be destroyed before it lands.
  const auto land = [item = Ref(this)](Ref<SceneObject>) {
    if (!item) return;
    item->tween = 0;
    item->Deactivate();
    if (item->OnComeBack) item->OnComeBack();
  };
  // The item is still a child of drag_transform, so the rest position is expressed in that
  // parent's space.
  const Vec3 home = drag_transform->transform.PointToLocal(original_transform->transform.Position());
  tween = Tweens::Get().MoveLocalTo(Owner(), home, TWEEN_DURATION, {.then = land});
}

void UIDragItem::KillTween() {
  if (tween != 0) Tweens::Get().Stop(std::exchange(tween, 0), TweenEnd::AtTargetWithCall);
}

}  // namespace game
