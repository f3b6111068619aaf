/*
 * Gives scripts the functions that lessons are built from: states and runs, the speech bubble,
 * focus, stocks, input and texts. Most hand their work to systems reached through G::self or to
 * the UI. A function that returns a Wait holds the script from tick to tick until something has
 * happened, and one that returns an Undo hands back the action that reverses it. Where a callback
 * has to wake a waiting script, the two share a small object, since either may be gone before the
 * other.
 */
#include "tutorials/tutorial_natives.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "assets/assets.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/scene.h"
#include "progression/daily_quests/daily_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/stock_regenerators.h"
#include "records/progression/tutorials.h"
#include "save/configs.h"
#include "tutorials/tutorial.h"
#include "tutorials/tutorial_tags.h"
#include "ui/dialogs/tutorial_focus.h"
#include "ui/dialogs/ui_tutorial_bubble.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/cutscenes/cutscene_utils.h"

namespace game {
namespace {

// The game and its tutorials must exist here. Functions that may run while the game goes down
// check G::self before they call this.
Tutorial& Tutorials() {
  return *G::self->tutorial;
}

// States and runs
bool Is(std::uint32_t proto_id, EnumTutorialState state) {
  return Tutorials().GetTutorialState(proto_id) == state;
}
bool Script_TutorialIsComplete(std::uint32_t proto_id) {
  return Is(proto_id, EnumTutorialState::Complete);
}
bool Script_TutorialIsActive(std::uint32_t proto_id) {
  return Is(proto_id, EnumTutorialState::Active);
}
// Runs also what the player already knows, and stops the lesson that is running.
void Script_TutorialRun(std::uint32_t proto_id) {
  Tutorials().RunTutorial(proto_id, {.force_run = true});
}
// G::self is looked at in every tick because the game may go while the script waits. A lesson
// can't use this to wait for itself: its own task keeps the manager busy.
Wait<> Script_TutorialWaitCompletion() {
  while (G::self && Tutorials().IsBusy()) co_await NextTick{};
}
bool Script_TutorialExistsWithTag(EnumTutorialTag tag, EnumTutorialState state) {
  return TutorialExists(Tutorials().Tutorials(), *G::self->conf, tag, state);
}
bool Script_TutorialIsActiveWithTag(EnumTutorialTag tag) {
  return IsActiveWithTag(Tutorials().IsBusy(), Tutorials().Tutorials(), *G::self->conf, tag);
}
// TutorialIsShort is true once the player knows a tutorial of the kind: the next one then tells less.
bool Script_TutorialIsShort(EnumTutorialKind kind) {
  bool is_known = false;
  G::self->conf->Foreach<ProtoTutorial>([&](const ProtoTutorial& tutorial) {
    // Each record overwrites the answer, so the search has to stop at the first match. Otherwise
    // the next record of another kind would turn true back into false.
    is_known = tutorial.kind == kind && Is(tutorial.id, EnumTutorialState::Complete);
    return !is_known;
  });
  return is_known;
}
void Script_TutorialSendStats(std::uint32_t tutorial_id, std::uint32_t current_step, std::uint32_t step_count,
                              std::string step_name) {
  auto event = GameAnalytics::MakeEvent<EventTutorial>();
  event.tutorial_id = tutorial_id;
  event.current_step = current_step;
  event.step_count = step_count;
  event.step_name = std::move(step_name);
  GameAnalytics::Event(event);
}

// The speech bubble

// AwaitedBubble closes a bubble that opens for a script which was stopped meanwhile: nobody else would close it, and it
// takes all taps.
struct AwaitedBubble {
  AwaitedBubble() = default;
  // Not copied, because the destructor of a copy would close a bubble that the other one still
  // holds.
  AwaitedBubble(const AwaitedBubble&) = delete;
  ~AwaitedBubble() {
    if (bubble) bubble->CloseSelf();
  }
  // Kept apart from the reference, which turns empty if the bubble is closed before the script
  // looks again. Without this the wait would not know that it had come.
  bool came = false;
  Ref<UITutorialBubble> bubble;
};

// Fails when the opening was given up.
Wait<UITutorialBubble*> Script_TutorialShowBubble(std::string text, bool bottom, EnumTutorialBubbleAvatar avatar,
                                                  bool narrow, Vec3 offset) {
  // The script and the callback each hold a share. If the script is stopped, the callback holds
  // the last one, and when that goes after the bubble has opened, the destructor closes the
  // bubble.
  const auto awaited = std::make_shared<AwaitedBubble>();
  auto on_shown = [held = std::shared_ptr(awaited)](UITutorialBubble& bubble) {
    held->came = true;
    held->bubble = &bubble;
  };
  UITutorialBubble::ShowText(std::move(text), std::move(on_shown), bottom, avatar, narrow, offset);
  // Asked before the count, since a callback that has done its work may be dropped as well.
  while (!awaited->came) {
    if (awaited.use_count() == 1) co_await Fail{};  // who would have called is gone
    co_await NextTick{};
  }
  // Taking the bubble out of the holder keeps the destructor from closing it under the script. The
  // result is null if the bubble has already gone.
  co_return std::exchange(awaited->bubble, {}).Get();
}
// Null is let through, as TutorialShowBubble can return it.
void Script_TutorialCloseBubble(UITutorialBubble* tutorial_ui) {
  if (tutorial_ui) tutorial_ui->CloseSelf();
}
void Script_TutorialBubbleExpand(UITutorialBubble& tutorial_ui, std::int32_t width) {
  const Place plate = tutorial_ui.Part("tutorial_anchor/tutorial_anim/plate_02");
  auto &outer = plate.As<RectTransform>(), &inner = plate["text"].As<RectTransform>();
  // Both are measured before either is changed. With a width of 100, a text of 300 that stretches
  // with its plate would already measure 400 afterwards, and would be set to 500 instead of 400.
  const Rect plate_before = outer.LocalRect(), text_before = inner.LocalRect();
  outer.SetSize({plate_before.width + static_cast<float>(width), plate_before.height});
  inner.SetSize(
      {text_before.width + static_cast<float>(width), text_before.height});  // it may have grown with the plate
  // Half the growth to the right keeps the left edge in place for a plate that grows from its
  // middle: 100 wider means 50 further. The halves are whole numbers, so 25 moves it by 12.
  plate->transform.SetLocalPosition(plate->transform.LocalPosition() + Vec3(static_cast<float>(width / 2), 0));
}
// Shows a button that ends the lesson, until it is tapped.
Wait<> Script_TutorialWaitBubbleClickClose(UIWindowBase& tutorial_ui) {
  const Ref<SceneObject> shown = Assets::Request("ui/tutorial/tutorial_close_btn");
  // Hung beside the bubble's window and put on its layer, so that the same camera can show it.
  shown->SetParent(tutorial_ui.Owner().Parent());
  auto& canvas = AsComponent<Canvas>(*shown);
  UI::SetLayer(*shown, tutorial_ui.Owner().Layer());
  // One above the highest order in use, so that no window covers the button.
  UI::SetupSorting(canvas, UI::GetMaxSortingOrder() + 1);

  const Place area = *FindChildRecursive(*shown, "ui_safe_area");
  const Ref<Animator> animator = &area.As<Animator>();
  animator->SetTrigger("open");
  // Runs when this wait ends, by a tap or because the script was stopped, so the button doesn't
  // stay behind. Both references are checked, since the scene may have destroyed the objects
  // first.
  const Undo removal = [shown, animator] {
    if (shown && animator) UIExtensions::DestroySceneObject(shown.Get(), animator.Get());
  };

  const auto is_clicked = std::make_shared<bool>(false);  // the button outlives this wait
  area["top_panel_anchor/top_panel_anim/backwards_btn"].OnQuietPress([is_clicked] { *is_clicked = true; });
  while (!*is_clicked) co_await NextTick{};
}

void Script_TutorialM3SetTapToContinueState(UITutorialBubble* tutorial_ui, bool state) {
  if (tutorial_ui) tutorial_ui->SetTapToContinueActivate(state);
}

// Focus
void Script_TutorialShowFocus(UITutorialBubble& tutorial_ui, std::string name, Vec3 position, Vec3 scale) {
  tutorial_ui.ShowFocus(name, position, scale);
}
void Script_TutorialHideFocus(UITutorialBubble& tutorial_ui) {
  tutorial_ui.HideFocus();
}
void Script_TutorialHideMask(UITutorialBubble& tutorial_ui) {
  tutorial_ui.HideMask();
}
// Destroy takes no target: the undo ends the focus as a whole, whichever targets it has by then.
Undo Script_TutorialUIMakeFocusTemp(UITutorialBubble& tutorial_ui, SceneObject& target) {
  TutorialFocus::Create(tutorial_ui, target);
  return TutorialFocus::Destroy;
}
Undo Script_TutorialUIMakeFocusesTemp(UITutorialBubble& tutorial_ui, std::vector<SceneObject*> targets) {
  TutorialFocus::Create(tutorial_ui, std::move(targets));
  return TutorialFocus::Destroy;
}
Undo Script_TutorialUIAddFocusTemp(UITutorialBubble& tutorial_ui, SceneObject& target) {
  TutorialFocus::Add(tutorial_ui, target);
  // Takes back this one target and leaves the others in focus. The target may be destroyed before
  // the undo runs, hence the reference that can turn empty.
  return [added = Ref<SceneObject>(&target)] {
    if (added) TutorialFocus::Remove(*added);
  };
}
Wait<> Script_TutorialWaitFocusClose() {
  while (!TutorialFocus::DestroyedGraphicRaycaster()) co_await NextTick{};
}

// Scripts know this one under two names, TutorialGetChild and TutorialFindChild.
SceneObject* Script_TutorialGetChild(std::string path) {
  return CutsceneUtils::FindGameObject(path);
}

// Stocks
std::int64_t Script_TutorialGetStockCount(EnumStock type) {
  return G::self->player_inventory->GetTotalAmount(type);
}
void Script_AddUnlimitedLives(std::uint32_t seconds) {
  G::self->player_lives->AddUnlimitedSeconds(seconds);
}
void Script_AddDailyQuestXpBonus(std::uint32_t seconds) {
  G::self->daily_quests->AddXpBonus(seconds);
}

// Input and texts

// TutorialBlockInput may leave the input blocked for the next tutorial. But a tutorial that is cut off releases
// nothing, and the player could do nothing any more.
void Script_TutorialBlockInput(bool state) {
  // Counts the blocks that lessons haven't released yet. It outlives the call because the step
  // below needs it after the lesson has ended.
  static int left_blocked = 0;
  UI::EnableInput(!state);
  // Outside a lesson the input is switched but not counted, so the script that blocks it must also
  // release it.
  if (!G::self || !G::self->tutorial || !Tutorials().IsBusy()) return;
  // Two blocks and one release leave 1, which is released once the lessons are over. The count
  // stops at 0, or a release too many would hide the next block.
  left_blocked = std::max(left_blocked + (state ? 1 : -1), 0);
  // AfterAll keeps a single step, so calling it each time doesn't release twice. It waits for the
  // manager to be idle, which lets a block last into a lesson that takes over from this one.
  Tutorials().AfterAll([] {
    for (; left_blocked > 0; --left_blocked) UI::EnableInput(true);
  });
}
// The meaning is turned round, and the count is shared: a block made by one function can be
// released by the other.
void Script_UIEnableInput(bool enable) {
  Script_TutorialBlockInput(!enable);
}
// Not counted in left_blocked, because the undo does the releasing. Counting it as well would
// release it twice.
Undo Script_TutorialBlockInputTemp() {
  UI::EnableInput(false);
  return [] { UI::EnableInput(true); };
}
// The reverse of the block above: input for the decor is let through now, and the undo shuts it
// off.
Undo Script_UIDecorOverrideBlockInputTemp() {
  UI::decor_input_enabled(true);
  return [] { UI::decor_input_enabled(false); };
}
std::string Script_LT(std::string str) {
  return L::T(str);
}
// The second string is filled into the text found for the first.
std::string Script_LT1(std::string str1, std::string str2) {
  return L::T(str1, {str2});
}

}  // namespace

// Scripts call these by the names given here, so a changed name breaks them. Values behind the
// parameter names are defaults for the last parameters: TutorialShowBubble needs only its text,
// and then gets no bottom, the avatar Rire, no narrow and an offset of zero. For TutorialShowFocus
// only the scale may be left out.
const NativeList& TutorialNatives() {
  static const NativeList natives{
      Cls<UITutorialBubble>("UITutorialBubble", "UIWindow"),
      Fn("TutorialIsComplete", Script_TutorialIsComplete, {"proto_id"}),
      Fn("TutorialIsActive", Script_TutorialIsActive, {"proto_id"}),
      Fn("TutorialRun", Script_TutorialRun, {"proto_id"}),
      Fn("TutorialWaitCompletion", Script_TutorialWaitCompletion),
      Fn("TutorialExistsWithTag", Script_TutorialExistsWithTag, {"tag", "state"}),
      Fn("TutorialIsActiveWithTag", Script_TutorialIsActiveWithTag, {"tag"}),
      Fn("TutorialIsShort", Script_TutorialIsShort, {"kind"}),
      Fn("TutorialSendStats", Script_TutorialSendStats, {"tutorial_id", "current_step", "step_count", "step_name"}),
      Fn("TutorialShowBubble", Script_TutorialShowBubble, {"text", "bottom", "avatar", "narrow", "offset"}, false,
         EnumTutorialBubbleAvatar::Rire, false, Vec3()),
      Fn("TutorialCloseBubble", Script_TutorialCloseBubble, {"tutorial_ui"}),
      Fn("TutorialBubbleExpand", Script_TutorialBubbleExpand, {"tutorial_ui", "width"}),
      Fn("TutorialWaitBubbleClickClose", Script_TutorialWaitBubbleClickClose, {"tutorial_ui:UIWindow"}),
      Fn("TutorialM3SetTapToContinueState", Script_TutorialM3SetTapToContinueState, {"tutorial_ui", "state"}),
      Fn("TutorialShowFocus", Script_TutorialShowFocus, {"tutorial_ui", "name", "position", "scale"}, Vec3::One()),
      Fn("TutorialHideFocus", Script_TutorialHideFocus, {"tutorial_ui"}),
      Fn("TutorialHideMask", Script_TutorialHideMask, {"tutorial_ui"}),
      Fn("TutorialUIMakeFocusTemp", Script_TutorialUIMakeFocusTemp, {"tutorial_ui", "target:Transform"}),
      Fn("TutorialUIMakeFocusesTemp", Script_TutorialUIMakeFocusesTemp, {"tutorial_ui", "targets:Transform[]"}),
      Fn("TutorialUIAddFocusTemp", Script_TutorialUIAddFocusTemp, {"tutorial_ui", "target:Transform"}),
      Fn("TutorialWaitFocusClose", Script_TutorialWaitFocusClose),
      Fn("TutorialGetChild", Script_TutorialGetChild, {"path"}).Returns("Transform"),
      Fn("TutorialFindChild", Script_TutorialGetChild, {"path"}).Returns("Transform"),
      Fn("TutorialGetStockCount", Script_TutorialGetStockCount, {"type"}),
      Fn("AddUnlimitedLives", Script_AddUnlimitedLives, {"seconds"}),
      Fn("AddDailyQuestXpBonus", Script_AddDailyQuestXpBonus, {"seconds"}),
      Fn("TutorialBlockInput", Script_TutorialBlockInput, {"state"}),
      Fn("UIEnableInput", Script_UIEnableInput, {"enable"}),
      Fn("TutorialBlockInputTemp", Script_TutorialBlockInputTemp),
      Fn("UIDecorOverrideBlockInputTemp", Script_UIDecorOverrideBlockInputTemp),
      Fn("LT", Script_LT, {"str"}),
      Fn("LT1", Script_LT1, {"str1", "str2"}),
  };
  return natives;
}

}  // namespace game
