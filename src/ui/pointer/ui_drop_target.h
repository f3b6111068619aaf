// UIDropTarget tells when something is dragged over its object or dropped on it. Who hears of a drop finds the item in
// the event, decides, and tells it by UIDragItem::EndDrag.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/input/pointer_events.h"
#include "ui/pointer/switch_counter.h"

namespace game {

class UIDropTarget : public Component, public DropHandler, public PointerEnterHandler, public PointerExitHandler {
 public:
  using Callback = std::function<void(PointerEvent&)>;

  bool enabled_drop() const { return enabled_drop_stack.IsOn(); }
  void enabled_drop(bool value) { enabled_drop_stack.Switch(value); }

  void OnDrop(PointerEvent& event) override { Tell(OnItemDrop, event); }
  void OnPointerEnter(PointerEvent& event) override { Tell(OnEnter, event); }
  void OnPointerExit(PointerEvent& event) override { Tell(OnExit, event); }

  Callback OnItemDrop, OnEnter, OnExit;

 private:
  void Tell(const Callback& callback, PointerEvent& event) const {
    if (enabled_drop() && callback) callback(event);
  }

  SwitchCounter enabled_drop_stack;
};

}  // namespace game
