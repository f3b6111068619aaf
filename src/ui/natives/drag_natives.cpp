/*
 * Lets scripts wait for a drop or a click on a drag item, and switch dragging, dropping and
 * scrolling on or off. The waits put a listener in front of the widget's own callback, then look
 * once a tick whether it has set their flag or whether the widget has gone. Listeners and the lift
 * of a dragged item live in the coroutine, so they are taken back when it ends; the switches have
 * no such undo.
 */
#include <utility>

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/natives/control_natives.h"
#include "ui/pointer/ui_drag_item.h"
#include "ui/pointer/ui_drop_target.h"

namespace game {
namespace {

template <class Widget>
Widget* WidgetIn(const SceneObject* object) {
  return object ? object->GetInChildren<Widget>(Search::AlsoInactive) : nullptr;
}

template <class Widget>
Widget& Needed(Widget* widget, const char* what) {
  if (!widget) throw Error(std::string("The target has no ") + what);
  return *widget;
}

// Overhear hears a widget's callback before its window does, for as long as the subscription lives.
template <class Widget, class... Args, class Listener>
Subscription Overhear(Widget& widget, std::function<void(Args...)> Widget::*callback, Listener listener) {
  // The callback found here is both passed on to and put back at the end, so two overhearings of
  // one callback must end in the reverse order of their start.
  const auto own = widget.*callback;
  widget.*callback = [own, listener](Args... args) {
    const auto next = own;  // what it does may end the script, and this with it
    listener(args...);
    if (next) next(args...);
  };
  return Subscription([widget = Ref(&widget), callback, own] {
    if (widget) (*widget).*callback = own;
  });
}

// A dragged item lies above all that a lesson has left bright, and the bubble above that.
class DraggedItemLift {
 public:
  static constexpr int SORTING_STEP = 150;

  DraggedItemLift(UITutorialBubble& bubble, SceneObject& item) : bubble(&bubble), item(&item) {}
  DraggedItemLift(const DraggedItemLift&) = delete;
  ~DraggedItemLift() { Lower(); }

  // Should a drag begin before the last one was lowered, the flag keeps the order from going up
  // twice: 10 becomes 160, not 310. With the bubble gone the flag stays unset, and Lower has
  // nothing to undo.
  void Raise() {
    if (!bubble || std::exchange(is_raised, true)) return;
    bubble->EnsureComponent<Canvas>().order += SORTING_STEP;
    TutorialFocus::Add(*bubble, *item);
  }

  // Runs on a drop, on the item's coming back and from the destructor, and the flag lets the first
  // of these count. Taking the step off again, not restoring an old value, keeps changes made to
  // the order meanwhile.
  void Lower() {
    if (!std::exchange(is_raised, false)) return;
    if (bubble) bubble->EnsureComponent<Canvas>().order -= SORTING_STEP;
    if (item) TutorialFocus::Remove(*item);
  }

 private:
  const Ref<UITutorialBubble> bubble;
  const Ref<SceneObject> item;
  bool is_raised = false;
};

// These functions fail when what the player should do it with is gone.

Wait<> Script_UIWaitDrop(UITutorialBubble& tutorial_ui, SceneObject& from, SceneObject& to) {
  UIDragItem& item = Needed(WidgetIn<UIDragItem>(&from), "drag item");
  UIDropTarget& target = Needed(to.Get<UIDropTarget>(), "drop target");
  const Ref<SceneObject> awaited(&item.Owner()), bin(&to);
  // Declared before the subscriptions, the lift and the flag are destroyed after them, so no
  // callback reaches them too late.
  DraggedItemLift lift(tutorial_ui, *awaited);
  bool is_dropped = false;

  const Subscription begin = Overhear(item, &UIDragItem::OnBegin, [&](PointerEvent&) { lift.Raise(); });
  const Subscription back = Overhear(item, &UIDragItem::OnComeBack, [&] { lift.Lower(); });
  const Subscription drop = Overhear(target, &UIDropTarget::OnItemDrop, [&](PointerEvent& event) {
    // Another item dropped on the same target doesn't count, nor does a drop with no drag under
    // way. The window's handler runs after this one and may end the drag.
    if (!event.dragged || event.dragged.Get() != awaited.Get() || !item.is_dragging) return;
    lift.Lower();
    is_dropped = true;
  });
  // The flag is looked at first, so a drop that makes the window destroy the item still succeeds.
  while (!is_dropped) {
    if (!awaited || !bin) co_await Fail{};
    co_await NextTick{};
  }
}

Wait<> Script_UIWaitDragClick(SceneObject& target) {
  UIDragItem& widget = Needed(WidgetIn<UIDragItem>(&target), "drag item");
  const Ref<UIDragItem> item(&widget);
  bool is_clicked = false;
  const Subscription click = Overhear(widget, &UIDragItem::OnClick, [&](PointerEvent&) { is_clicked = true; });
  while (!is_clicked) {
    if (!item) co_await Fail{};
    co_await NextTick{};
  }
}

// Targets that are null or hold no drag item are passed over, unlike in UIEnableDrop, where a live
// target without a drop target is an error.
void Script_UIEnableDrag(std::vector<SceneObject*> targets, bool value) {
  for (const SceneObject* target : targets)
    if (auto* item = WidgetIn<UIDragItem>(target)) item->enabled_drag(value);
}

// UIEnableDrop skips targets that have gone meanwhile: a lesson may outlast its window.
void Script_UIEnableDrop(std::vector<SceneObject*> targets, bool value) {
  for (const SceneObject* target : targets)
    if (target) Needed(WidgetIn<UIDropTarget>(target), "drop target").enabled_drop(value);
}

// UIEnableDragClick switches, when there is a container, its children in place of the targets.
void Script_UIEnableDragClick(std::vector<SceneObject*> targets, bool value, SceneObject* container) {
  if (!container) {
    for (const SceneObject* target : targets)
      if (target) Needed(WidgetIn<UIDragItem>(target), "drag item").enabled_click(value);
    return;
  }
  // Children without a drag item are skipped here, whereas a listed target without one is an error
  // above.
  for (int i = 0; i < container->ChildCount(); ++i)
    if (auto* item = WidgetIn<UIDragItem>(&container->Child(i))) item->enabled_click(value);
}

void Script_UIEnableScroll(SceneObject& target, bool value) {
  Needed(target.Get<ScrollView>(), "scroll view").SetEnabled(value);
}

}  // namespace

const NativeList& DragNatives() {
  static const NativeList natives{
      Fn("UIWaitDrop", Script_UIWaitDrop, {"tutorial_ui", "from:Transform", "to:Transform"}),
      Fn("UIWaitDragClick", Script_UIWaitDragClick, {"target:Transform"}),
      Fn("UIEnableDrag", Script_UIEnableDrag, {"targets:Transform[]", "value"}),
      Fn("UIEnableDrop", Script_UIEnableDrop, {"targets:Transform[]", "value"}),
      Fn("UIEnableDragClick", Script_UIEnableDragClick, {"targets:Transform[]", "value", "container:Transform"},
         nullptr),
      Fn("UIEnableScroll", Script_UIEnableScroll, {"target:Transform", "value"}),
  };
  return natives;
}

}  // namespace game
