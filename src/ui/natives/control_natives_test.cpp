/*
 * Runs short scripts against test windows and checks what taps, drags and the back key then do.
 * Begin puts a script body into a module of its own, adds a suspend at its end and ticks the tasks
 * once, so what the script has changed holds until End stops the tasks. Scripts and the windows'
 * own handlers report through one shared string, which Heard returns and empties after a further
 * frame and script tick.
 */
#include "ui/natives/control_natives.h"

#include <gtest/gtest.h>

#include "engine/canvas/button.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/scroll_view.h"
#include "script/natives/core_natives.h"
#include "testing/test_scripts.h"
#include "testing/test_windows.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/dialogs/ui_message.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/natives/scene_natives.h"
#include "ui/place.h"
#include "ui/pointer/ui_drag_item.h"
#include "ui/pointer/ui_drop_target.h"
#include "ui/windows/input_lock.h"

namespace game {
namespace {

using vexa::Call;

// SteeredWindow has a script that holds its effects until the test ends it.
struct SteeredWindow : testing::Test {
  ~SteeredWindow() override {
    End();
    game.Step(1);
  }

  static void Note(std::string what) { notes += what; }
  static SceneObject* Part(std::string path) { return &self->game.Get(path); }
  static const NativeList& Helpers() {
    static const NativeList natives{Cls<UITutorialBubble>("UITutorialBubble", "UIWindow"), Fn("Note", Note, {"what"}),
                                    Fn("Part", Part, {"path"})};
    return natives;
  }
  static vexa::Expr Parts(const char* path) { return vexa::List({Call("Part", path)}); }
  static vexa::Expr SlowNote() { return vexa::Lambda({}, {Call("Wait", 0.5), Call("Note", "script ")}); }

  void Begin(vexa::Body body) {
    // Tests may call Begin more than once, so the counter gives lesson1, lesson2 and so on, and no
    // module is defined twice.
    const std::string module = "lesson" + std::to_string(++lessons);
    // Without the suspend, a script that waits for nothing would end within the tick below, and
    // its temporary effects with it.
    body.push_back(Call("suspend"));
    scripts.Add({vexa::Module(module).Function("main", {}, std::move(body))});
    tasks.Add(vexa::Reference(module, "main"));
    tasks.Tick();
  }
  void End() { tasks.Stop(); }
  // A frame of 1 outlasts the 0.5 that SlowNote waits, so notes begun by earlier taps are in the
  // string when it is read.
  std::string Heard() {
    game.Step(1);
    tasks.Tick();
    return std::exchange(notes, "");
  }

  inline static SteeredWindow* self = nullptr;
  inline static std::string notes;
  // Natives are plain functions without a fixture at hand, so each new fixture puts itself into
  // self before game is built.
  SteeredWindow* const known = self = this;
  TestUi game;
  TestScripts scripts{&DiagnosticNatives(), &VectorNatives(),  &SceneNatives(),
                      &Helpers(),           &ControlNatives(), &DragNatives()};
  ScriptTaskManager tasks;
  int lessons = 0;
};

TEST_F(SteeredWindow, LendsAButtonToAScriptAndGetsItBack) {
  SceneObject& window = game.Build(R"({"ok": {"rect": {"size": 100}, "image": {}, "button": {}}})");
  game.Get("ok").Get<Button>()->on_click.Add([] { Note("own "); });
  const Vec2 button = game.ScreenPoint("ok");

  // The pair holds what is still heard from a third tap once the script ends during that tap's 0.5
  // wait: nothing for the first function, whose handler stops with the script, and one more note
  // for the second, whose handler runs on.
  for (const auto& [function, left_over] :
       {std::pair{"UIOverrideButtonsClickTemp", ""}, {"UIReplaceButtonsClickTemp", "script "}}) {
    Begin({Call(function, Parts("ok"), SlowNote())});
    game.Tap(button);
    game.Tap(button);
    EXPECT_EQ(Heard(), "script script ") << function;
    game.Tap(button);
    End();
    EXPECT_EQ(Heard(), left_over) << function;
    game.Tap(button);
    EXPECT_EQ(Heard(), "own ") << function;
    EXPECT_EQ(window.ChildCount(), 1);
  }
}

TEST_F(SteeredWindow, LendsTheBackKey) {
  UIMessage::Show("", "", "");
  game.Step(1);
  Begin({Call("UIOverrideAndroidBackBtnTemp", SlowNote())});
  UI::HandleAndroidBackButton();
  EXPECT_EQ(Heard(), "script ");
  EXPECT_TRUE(UI::Find<UIMessage>());
  End();
  UI::HandleAndroidBackButton();
  EXPECT_EQ(Heard(), "");
  EXPECT_FALSE(UI::Find<UIMessage>());
}

TEST_F(SteeredWindow, KeepsAForcedButtonUsableBehindALockAndAfterIt) {
  UIMessage::Show("", "", "");
  game.Step(1);
  const Button& button = *game.Get("close_btn").Get<Button>();
  // If the lock still holds at End, the button goes back to being locked; if the lock has gone
  // first, the button stays usable.
  for (const bool lock_goes_first : {false, true}) {
    auto lock = std::make_unique<InputLock>();
    Begin({Call("UIForceInteractiveTemp", Parts("close_btn"))});
    game.Step(0.1f);
    EXPECT_TRUE(button.interactable);
    if (lock_goes_first) lock.reset();
    End();
    EXPECT_EQ(button.interactable, lock_goes_first);
  }
}

TEST_F(SteeredWindow, WaitsUntilOneItemIsDroppedOnItsTarget) {
  struct Item final : UIDragItem {
    bool DragAvailable() const override { return true; }
  };
  game.Build(R"({
    "cell": {"rect": {"size": 100, "position": [-200, 0]}, "children": {"item": {"children": {
      "bgr": {"image": {}, "canvas_group": {}}, "icon": {"rect": {"size": 80}, "image": {}, "canvas_group": {}}}}}},
    "bin": {"rect": {"size": 100, "position": [200, 0]}, "image": {}},
    "air": {}})");
  auto& item = game.Get("item").Add<Item>();
  item.Init(game.Get("cell"), game.Get("air"));
  item.SetIcon("items/coin");
  // This handler ends the drag, so UIWaitDrop has to see the drop before it runs, while
  // is_dragging is still true.
  game.Get("bin").Add<UIDropTarget>().OnItemDrop = [&](PointerEvent&) {
    if (!item.is_dragging) return;
    Note("taken ");
    item.EndDrag(true);
  };
  UITutorialBubble::ShowText("so");
  game.Step(1);
  UI::Find<UITutorialBubble>()->HideMask();
  const int& order = UI::Find<UITutorialBubble>()->EnsureComponent<Canvas>().order;
  const int order_at_rest = order;

  Begin({Call("UIEnableDrag", Parts("cell"), false)});
  game.Drag("cell", "bin");
  EXPECT_EQ(Heard(), "");

  Begin({Call("UIEnableDrag", Parts("cell"), true),
         Call("UIWaitDrop", Call("UIFind", "UITutorialBubble"), Call("Part", "cell"), Call("Part", "bin")),
         Call("Note", "done ")});
  // The drop misses the bin, so the lift of 150 stays until the item is back; Heard's frame gives
  // it time for that, and the wait goes on.
  game.Drag(game.ScreenPoint("cell"), {667, 100});
  EXPECT_EQ(order, order_at_rest + 150) << "it is still gliding back";
  EXPECT_EQ(Heard(), "");
  game.Drag("cell", "bin");
  EXPECT_EQ(Heard(), "taken done ");
  EXPECT_EQ(order, order_at_rest);
  EXPECT_FALSE(TutorialFocus::active());
  game.Drag("cell", "bin");
  EXPECT_EQ(Heard(), "taken ");
}

TEST_F(SteeredWindow, MayGoBeforeTheScriptThatSteersIt) {
  SceneObject& window = game.Build(R"({"bin": {"image": {}}})");
  game.Get("bin").Add<UIDropTarget>();
  const vexa::Var bin("bin");
  // The script keeps the object itself, since the window is gone by the time the deferred call
  // runs. That call has to pass over the destroyed target, or the note after it would be missing.
  Begin({vexa::Set(bin, Call("Part", "bin")), Call("UIEnableDrop", vexa::List({bin}), true),
         vexa::Defer({Call("UIEnableDrop", vexa::List({bin}), false), Call("Note", "done ")})});
  window.Destroy();
  game.Step(0.1f);
  End();
  EXPECT_EQ(Heard(), "done ");
}

TEST_F(SteeredWindow, TellsWhoWaitsForATapThatItHasGone) {
  SceneObject& window = game.Build(R"({"ok": {"rect": {"size": 100}, "image": {}, "button": {}}})");
  // No End is called here: the wait itself fails once the button has gone, and that runs the
  // deferred note.
  Begin({vexa::Defer({Call("Note", "gone ")}), Call("UIWaitButtonsClick", Parts("ok"))});
  EXPECT_EQ(Heard(), "");
  window.Destroy();
  EXPECT_EQ(Heard(), "gone ");
}

TEST_F(SteeredWindow, HoldsAListStill) {
  game.Build(
      R"({"list": {"layout": "kit/column", "children": {"viewport/content/page": {"rect": {"size": [400, 3000]}}}}})");
  const SceneObject& content = game.Get("viewport/content");
  game.Step(0.2f);
  for (const bool may_scroll : {false, true}) {
    const Vec3 before = content.transform.LocalPosition();
    Begin({Call("UIEnableScroll", Call("Part", "list"), may_scroll)});
    game.Drag(Vec2{667, 330}, Vec2{667, 450});
    EXPECT_EQ(content.transform.LocalPosition() != before, may_scroll);
  }
}

}  // namespace
}  // namespace game
