/*
 * Lets a bot's script wait for windows, objects and hints, press buttons and make gestures. The
 * waits are coroutines that look once a tick and let the game run on in between, until they find
 * what they want or throw. Buttons are pressed by calling their handler through InvokeButton,
 * while taps, swipes and hint moves run as tasks of ExtBot::Input, which HasEnded polls.
 * BotInputNatives binds these functions to the names that scripts call.
 */
#include <ranges>

#include "app/bot/bot_natives.h"
#include "app/bot/ext_bot.h"
#include "app/bot/tweaks.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/canvas/button.h"
#include "engine/scene/scene.h"
#include "match3/view/ui_m3.h"
#include "match3/view/ui_m3_hint.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/natives/scene_natives.h"
#include "ui/ui.h"
#include "world/cutscenes/cutscene_utils.h"

namespace game {
namespace {

constexpr float NO_TIMEOUT = -1;

// Deadline counts game time.
class Deadline {
 public:
  explicit Deadline(float timeout) : timeout(timeout), end_time(G::GetEngineTime() + timeout) {}

  bool HasPassed() const { return G::GetEngineTime() > end_time; }
  // NO_TIMEOUT puts end_time one second into the past, where HasPassed is true at once. Waits that
  // may go on without a limit must therefore ask this one.
  bool IsSetAndHasPassed() const { return timeout != NO_TIMEOUT && HasPassed(); }
  std::string ToString() const { return FormatNumber(timeout, "0.###", NumberFormat{}); }

 private:
  const float timeout, end_time;
};

// An unknown type and a window that is not open both give null, so callers can't tell them apart.
UIWindowBase* FindWindowNamed(const std::string& ui_type) {
  const WindowClass* type = FindWindowType(ui_type);
  return type ? UI::Find(*type) : nullptr;
}

Ref<SceneObject> ObjectOf(Object* cmp) {
  return cmp ? &SceneObjectOf(*cmp) : nullptr;
}

// InvokeButton presses a button whether or not a finger could.
void InvokeButton(SceneObject& object) {
  const auto* button = object.Get<Button>();
  if (!button) throw Error(object.Path() + " is no button");
  button->on_click();
}

// Windows and what is in them

Wait<UIWindowBase*> Script_TestWaitUI(std::string ui_type, float timeout) {
  const Deadline deadline(timeout);
  // A mistyped name is only logged: the loop then finds nothing and goes on to the limit, or for
  // good if none is set.
  if (!FindWindowType(ui_type)) Log::Info("[ExtBot] null type: " + ui_type);
  for (;; co_await NextTick{}) {
    // The look comes before the limit, so even a timeout of 0 finds a window that is already open.
    if (UIWindowBase* window = FindWindowNamed(ui_type)) co_return window;
    if (deadline.IsSetAndHasPassed()) throw Error("UI not found: " + ui_type + " after timeout " + deadline.ToString());
  }
}

Wait<> Script_TestWaitUIGone(std::string ui_type, float timeout) {
  for (const Deadline deadline(timeout);; co_await NextTick{}) {
    // Here the limit is checked first, so a window that closes only in the tick past the limit
    // still counts as not gone.
    if (deadline.IsSetAndHasPassed()) throw Error("UI not gone: " + ui_type);
    if (!FindWindowNamed(ui_type)) co_return;
  }
}

Wait<> Script_TestWaitUIAnim(std::string ui_type, std::string anim, float timeout) {
  // The window must be open already. The Ref is tested again each tick, as the window may go away
  // before the animation starts.
  const Ref<UIWindowBase> window = FindWindowNamed(ui_type);
  if (!window) throw Error("UI not found: " + ui_type);
  for (const Deadline deadline(timeout);; co_await NextTick{}) {
    if (!window || deadline.IsSetAndHasPassed()) throw Error("Animation not played: " + anim + ". (" + ui_type + ").");
    const auto* player = window->Owner().Get<UIAnimHelper>();
    if (player && player->IsPlaying(NameHash(anim))) co_return;
  }
}

Wait<SceneObject*> Script_TestWaitForObject(std::string path, Object* root, float timeout) {
  const Ref<SceneObject> below = ObjectOf(root);
  for (float elapsed = 0;; co_await NextTick{}) {
    // This wait sums up the scene clock's frame times instead of using a Deadline, and the current
    // frame counts before the first look. With a timeout of 0.5 and frames of 0.2 it gives up at
    // the third look, at 0.6.
    elapsed += Scenes::Get().clock.delta;
    SceneObject* found = below ? FindRecursive(*below, path, true) : Scenes::Get().Find(path);
    if (found && found->IsActive()) co_return found;
    if (timeout != NO_TIMEOUT && elapsed >= timeout) throw Error("Object not found: " + path);
  }
}

void Script_TestWaitForUIToggle(std::string, SceneObject*, float) {}

// Each name of the path may lie at any depth below the one before.
Button* Script_TestTryFindUIButton(std::string path, Object* root) {
  // For "a/b" this finds a below root, then b below that a. There is no way back to a second a, so
  // one miss, or a null root, gives null.
  SceneObject* reached = ObjectOf(root).Get();
  for (const auto name : std::views::split(path, '/'))
    if (reached) reached = FindRecursive(*reached, std::string(name.begin(), name.end()), true);
  return reached ? reached->Get<Button>() : nullptr;
}

template <class Control>
Wait<Control*> WaitForFocused() {
  while (!TutorialFocus::GetTutorialTargetComponent<Control>()) co_await NextTick{};
  co_return TutorialFocus::GetTutorialTargetComponent<Control>();
}

void Script_TestSaveTutorialArrowTransform(SceneObject* button_position) {
  TutorialFocus::test_tutorial_arrow_button = button_position;
}

SceneObject* Script_TestGetTutorialArrowTransform() {
  return TutorialFocus::test_tutorial_arrow_button.Get();
}

void Script_TestResetTutorialArrowTransform() {
  TutorialFocus::test_tutorial_arrow_button = nullptr;
}

// Buttons, pressed without a touch

void Script_TestForceShopItemSelection(std::string ui, std::string path) {
  // A window that is not open is passed over in silence, but a part without a Button makes
  // InvokeButton throw.
  if (UIWindowBase* window = FindWindowNamed(ui)) InvokeButton(window->Part(path));
}

Wait<> Script_EngineTestClickButton(Object* cmp) {
  const Ref<SceneObject> object = ObjectOf(cmp);
  while (!object) co_await NextTick{};
  InvokeButton(*object);
}

Wait<> Script_EngineTestSkipCutscene(std::string button_path) {
  for (;; co_await NextTick{})
    if (SceneObject* button = CutsceneUtils::FindGameObject(button_path); button && button->IsActive())
      co_return InvokeButton(*button);
}

OrFail<void> Script_TestSendEngineTapEvent(Object& cmp) {
  if (!Tweaks::EmulateTap(SceneObjectOf(cmp))) return Fail{};
  return {};
}

// Gestures. A gesture that outlives its wait goes on to its end.

// HasEnded throws what the gesture has thrown, which ends the run.
bool HasEnded(Task<bool>& gesture) {
  if (!gesture.IsDone()) return false;
  // Take is called for the exception it may throw. The bool is dropped, so callers learn that a
  // gesture has ended and not how it went.
  gesture.Take();
  return true;
}

Wait<> Script_TestTryTap(Object* cmp, std::int32_t x_offset, std::int32_t y_offset) {
  if (!cmp) co_return;
  Task<bool> tap = ExtBot::Input.Tap(ObjectOf(cmp), x_offset, y_offset);
  while (!HasEnded(tap)) co_await NextTick{};
}

Wait<> Script_TestTrySwipe(Object* cmp1, Object* cmp2, float timeout) {
  Task<bool> swipe = ExtBot::Input.Merge(ObjectOf(cmp1), ObjectOf(cmp2));
  for (const Deadline deadline(timeout); !HasEnded(swipe); co_await NextTick{})
    if (deadline.HasPassed()) throw Error("Timed out trying to swipe");
}

UIM3Hint* HintOf(const Ref<UIM3>& ui) {
  return ui && ui->ui_hint ? &*ui->ui_hint : nullptr;
}

Wait<UIM3Hint*> Script_TestWaitM3UIHint(UIM3& board, float timeout) {
  const Ref<UIM3> ui(&board);
  for (const Deadline deadline(timeout);; co_await NextTick{}) {
    UIM3Hint* hint = HintOf(ui);
    if (hint && hint->IsValid()) co_return hint;
    // HasPassed does not know NO_TIMEOUT, so this wait needs a real limit. The hint may be there
    // and yet be invalid, in which case its text goes into the error.
    if (deadline.HasPassed())
      throw Error("UI hint not found after " + deadline.ToString() + " seconds(hint " + (hint ? hint->ToString() : "") +
                  ")");
  }
}

// The hint's move is tried again and again until the board has taken it.
Wait<> Script_TestTryMakeTurnByM3UIHint(UIM3& board, float timeout) {
  const Ref<UIM3> ui(&board);
  Task<bool> move = ExtBot::Input.FollowHint(ui);
  for (const Deadline deadline(timeout);; co_await NextTick{}) {
    if (HasEnded(move)) {
      // A hint that is gone or no longer valid counts as a move taken. If it still holds, a new
      // gesture starts under the same deadline: the limit is for all tries together.
      if (const UIM3Hint* hint = HintOf(ui); !hint || !hint->IsValid()) co_return;
      move = ExtBot::Input.FollowHint(ui);
    }
    if (deadline.HasPassed())
      throw Error("Timed out trying to make turn by current UI hint (" + deadline.ToString() + " sec.)");
  }
}

}  // namespace

const NativeList& BotInputNatives() {
  // Built at the first call and shared after that. The values behind the parameter names are
  // defaults for the last parameters, so TestTryTap may be called without offsets, while
  // TestTrySwipe must be given its timeout.
  static const NativeList natives{
      Fn("TestWaitUI", Script_TestWaitUI, {"ui_type", "timeout"}, NO_TIMEOUT).Returns("UIWindow"),
      Fn("TestWaitUIGone", Script_TestWaitUIGone, {"ui_type", "timeout"}, NO_TIMEOUT),
      Fn("TestWaitUIAnim", Script_TestWaitUIAnim, {"ui_type", "anim", "timeout"}, NO_TIMEOUT),
      Fn("TestFindTopUIWithTint", UI::FindTopWindowWithTint).Returns("UIWindow"),
      Fn("TestWaitForObject", Script_TestWaitForObject, {"path", "root:Component", "timeout"}, nullptr, NO_TIMEOUT)
          .Returns("Transform"),
      Fn("TestWaitForUIToggle", Script_TestWaitForUIToggle, {"path", "root:Transform", "timeout"}, nullptr, NO_TIMEOUT),
      Fn("TestTryFindUIButton", Script_TestTryFindUIButton, {"path", "root:Component"}),
      Fn("TestTutorialFocusWaitButton", WaitForFocused<Button>),
      Fn("TestTutorialFocusWaitToggle", WaitForFocused<Toggle>),
      Fn("TestSaveTutorialArrowTransform", Script_TestSaveTutorialArrowTransform, {"button_position:Transform"}),
      Fn("TestGetTutorialArrowTransform", Script_TestGetTutorialArrowTransform).Returns("Component"),
      Fn("TestResetTutorialArrowTransform", Script_TestResetTutorialArrowTransform),
      Fn("TestForceShopItemSelection", Script_TestForceShopItemSelection, {"ui", "path"}),
      Fn("EngineTestClickButton", Script_EngineTestClickButton, {"cmp:Component"}),
      Fn("EngineTestSkipCutscene", Script_EngineTestSkipCutscene, {"button_path"}),
      Fn("TestSendEngineTapEvent", Script_TestSendEngineTapEvent, {"cmp:Component"}),
      Fn("TestTryTap", Script_TestTryTap, {"cmp:Component", "x_offset", "y_offset"}, 0, 0),
      Fn("TestTrySwipe", Script_TestTrySwipe, {"cmp1:Component", "cmp2:Component", "timeout"}),
      Fn("TestWaitM3UIHint", Script_TestWaitM3UIHint, {"ui", "timeout"}),
      Fn("TestTryMakeTurnByM3UIHint", Script_TestTryMakeTurnByM3UIHint, {"ui", "timeout"}),
  };
  return natives;
}

}  // namespace game
