// UIDragItem is an unseen copy of an item's icon, with the children "icon" and "bgr". Dragged, it shows and follows the
// finger; if no target takes it, it glides back.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/input/pointer_events.h"
#include "ui/pointer/switch_counter.h"

namespace game {

class UIDragItem : public Component,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public PointerClickHandler {
 public:
  static constexpr float TWEEN_DURATION = 0.25f;
  static constexpr float DRAG_ALPHA = 0.6f;

  void Init(SceneObject& rest_parent, SceneObject& drag_parent);
  void SetIcon(const std::string& path);  // empty: there is no item
  void EndDrag(bool received);            // for the target on which it was dropped
  void Dispose();
  virtual bool DragAvailable() const = 0;

  bool enabled_click() const { return enabled_click_stack.IsOn(); }
  void enabled_click(bool value) { enabled_click_stack.Switch(value); }
  bool enabled_drag() const { return enabled_drag_stack.IsOn(); }
  void enabled_drag(bool value) { enabled_drag_stack.Switch(value); }

  void OnCreated() override;
  void OnBeginDrag(PointerEvent& event) override;
  void OnDrag(PointerEvent& event) override;
  void OnEndDrag(PointerEvent& event) override;
  void OnPointerClick(PointerEvent& event) override;

  std::function<void(PointerEvent&)> OnBegin, OnContinue, OnClick;
  std::function<void(PointerEvent*)> OnEnd;  // without an event when a target ended the drag
  std::function<void()> OnComeBack;
  bool is_dragging = false;

 private:
  bool CanDrag() const { return enabled_drag() && DragAvailable() && image->sprite; }
  void Activate();
  void Deactivate();
  void FlightBack();
  void KillTween();

  Ref<CanvasGroup> canvas_group, canvas_group_bgr;
  Ref<Image> image;
  Ref<SceneObject> original_transform, drag_transform;
  int tween = 0;
  SwitchCounter enabled_click_stack, enabled_drag_stack;
};

class IItemHolder {
 public:
  virtual bool HasItem() const = 0;
  virtual bool IsLocked() const = 0;

 protected:
  ~IItemHolder() = default;
};

// UIAttachableDragItem can be dragged while its holder, which outlives it, has an item that is not locked.
template <class T>
class UIAttachableDragItem : public UIDragItem {
 public:
  void Init(T& holder, SceneObject& rest_parent, SceneObject& drag_parent) {
    item_holder = &holder;
    UIDragItem::Init(rest_parent, drag_parent);
  }
  bool DragAvailable() const override { return item_holder->HasItem() && !item_holder->IsLocked(); }

  T* item_holder = nullptr;
};

}  // namespace game
