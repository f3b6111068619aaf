/*
 * Plays presses and drags against the pointer components in small layouts: an item dragged from a
 * lockable cell to a bin, a long press, and taps around a popup's title. Callbacks write into a
 * string or a counter, so the tests check the order or number of calls.
 */
#include <gtest/gtest.h>

#include "engine/input/input.h"
#include "testing/test_windows.h"
#include "ui/dialogs/ui_message.h"
#include "ui/pointer/long_click_handler.h"
#include "ui/pointer/outside_click_handler.h"
#include "ui/pointer/ui_drag_item.h"
#include "ui/pointer/ui_drop_target.h"

namespace game {
namespace {

struct Cell final : IItemHolder {
  bool HasItem() const override { return true; }
  bool IsLocked() const override { return is_locked; }
  bool is_locked = false;
};

TEST(DragAndDrop, AnItemIsTakenByATargetOrGlidesBack) {
  TestUi game;
  game.Build(R"({
    "cell": {"rect": {"size": 100, "position": [-200, 0]}, "children": {"item": {"children": {
      "bgr": {"image": {}, "canvas_group": {}}, "icon": {"rect": {"size": 80}, "image": {}, "canvas_group": {}}}}}},
    "bin": {"rect": {"size": 100, "position": [200, 0]}, "image": {}},
    "air": {}})");
  Cell cell;
  auto& item = game.Get("item").Add<UIAttachableDragItem<Cell>>();
  item.Init(cell, game.Get("cell"), game.Get("air"));
  item.SetIcon("items/coin");
  std::string told;
  item.OnEnd = [&](PointerEvent* event) { told += event ? "let go " : "taken "; };
  item.OnComeBack = [&] { told += "back "; };
  auto& bin = game.Get("bin").Add<UIDropTarget>();
  bin.OnItemDrop = [](PointerEvent& event) { AsComponent<UIDragItem>(*event.dragged).EndDrag(true); };
  const auto drag = [&] {
    game.Drag("cell", "bin");
    // 0.4 seconds outlast the flight back of 0.25, so the item is at rest again whether it was
    // taken or not.
    game.Step(0.4f);
    EXPECT_EQ(item.Owner().Parent(), &game.Get("cell"));
    EXPECT_EQ(item.Placement().LocalPosition(), Vec3());
    return std::exchange(told, "");
  };
  EXPECT_EQ(drag(), "taken ");
  // Switching on what is already on leaves the count at 0, so the single switch-off after it
  // brings -1 and the bin stays silent.
  bin.enabled_drop(true);  // not saved up
  bin.enabled_drop(false);
  EXPECT_EQ(drag(), "let go back ");
  cell.is_locked = true;
  EXPECT_EQ(drag(), "");
}

TEST(LongClick, FiresOnceForAPressThatLasts) {
  TestUi game;
  int fired = 0;
  game.Build(R"({"pad": {"image": {}}})").Find("pad")->Add<LongClickHandler>().OnLongClick = [&] { ++fired; };
  // The two presses of 0.9 seconds don't add up to the required 1, as a release resets the timer.
  // The press of 3 seconds fires once, not three times.
  for (const float seconds : {0.9f, 0.9f, 3.0f}) {
    Input::Get().MovePointer(game.ScreenPoint("pad"));
    Input::Get().PressButton();
    game.Step(seconds);
    Input::Get().ReleaseButton();
    game.Step(0.1f);
  }
  EXPECT_EQ(fired, 1);
}

TEST(OutsideClick, CountsTapsThatBeginOnTheRestOfItsWindow) {
  TestUi game;
  auto& window = UIMessage::Show("", "", "", {.show_close_button = false});
  game.Step(1);
  int outside = 0;
  window.Part("plate_anchor/plate_anim/title")->Add<OutsideClickHandler>().OnClickOutside = [&] { ++outside; };
  const Vec2 popup = game.ScreenPoint("title"), panel{667, 375}, tint{20, 20};
  game.Tap(tint);
  // Begins on the title itself, so it doesn't count though it ends outside; the drag the other way
  // does.
  game.Drag(popup, panel);
  EXPECT_EQ(outside, 0);
  game.Drag(panel, popup);
  EXPECT_EQ(outside, 1);
}

}  // namespace
}  // namespace game
