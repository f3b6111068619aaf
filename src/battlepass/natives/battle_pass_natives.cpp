/*
 * Gives the scripts their hold on the battle pass, in three groups. The first drives the season's
 * window, mostly found by the name of its class; the second asks about or rewards the season now
 * running, found through FindUsable; the third answers for any season by the id of its record.
 * Where the window or the season is missing, the functions do nothing or return false, 0 or an
 * empty text, so a script need not check first.
 */
#include "battlepass/natives/battle_pass_natives.h"

#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/windows/ui_battle_pass_main_base.h"
#include "common/g.h"
#include "core/log.h"
#include "core/text/format.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/reward_events.h"
#include "ui/natives/scene_natives.h"
#include "ui/ui.h"

namespace game {
namespace {

// Windows, by the name of their class

UIBattlePassMainBase* FindMain(const std::string& ui_type) {
  // Null comes back in three cases: the name is unknown, no such window is open, or the window is
  // of another kind, which the cast finds out.
  const WindowClass* type = FindWindowType(ui_type);
  return type ? dynamic_cast<UIBattlePassMainBase*>(UI::Find(*type)) : nullptr;
}

void Script_UIBattlePassScrollToDecor(std::string ui_type, std::uint32_t index, float time) {
  // A closed window makes this a call without effect, and so it is for the other functions that go
  // through FindMain.
  if (auto* window = FindMain(ui_type)) window->ScrollToDecor(index, time);
}

void Script_UIBattlePassScrollToReward(std::string ui_type, std::uint32_t index, float time) {
  if (auto* window = FindMain(ui_type)) window->ScrollToReward(index, time);
}

void Script_UIBattlePassScrollToBegin(std::string ui_type) {
  if (auto* window = FindMain(ui_type)) window->ScrollToBegin();
}

void Script_UIBattlePassScrollToEnd(std::string ui_type) {
  if (auto* window = FindMain(ui_type)) window->ScrollToEnd();
}

void Script_UIBattlePassScrollActivate(std::string ui_type, bool state) {
  if (auto* window = FindMain(ui_type)) window->ScrollActivate(state);
}

void Script_UIBattlePassSwitchTab(std::string ui_type) {
  if (auto* window = FindMain(ui_type)) window->SwitchTab();
}

void Script_UIBattlePassShowPodium(UIBattlePassMainBase& ui) {
  // Takes the window itself instead of a name, so it must be open. Three script names lead here,
  // one for each type of window.
  ui.ShowPodium();
}

void Script_UIBattlePassSetTutorialMode() {
  // Belongs to the class, so it can be set before a window is open. No function in this list sets
  // it back.
  UIBattlePassMainBase::tutorial_mode = true;
}

// The running season

BattlePass* FindUsable() {
  // Stricter than the hub's own search: a season that is not allowed, or no longer active, counts
  // as none.
  BattlePass* pass = G::self->battle_pass_hub->FindActive();
  return pass && pass->IsAllowed() && pass->IsActive() ? pass : nullptr;
}

bool Script_IsItBattlePassWithQuests() {
  // The answer has a meaning only with exactly one season. With none or with two, the number is
  // logged and the answer is false.
  const auto& available = G::self->battle_pass_hub->GetAllAvailable();
  if (available.size() == 1) return available.front()->GetQuests() != nullptr;
  Log::Error(Format("Incorrect number of battle passes were started. Current: {0}", {available.size()}));
  return false;
}

bool Script_BattlePassRegularRewardOpen(std::int32_t index, EnumBattlePassRewardState state) {
  const BattlePass* pass = FindUsable();
  // Until the intro is seen and the lesson has at least begun, no reward counts as being in any
  // state.
  if (!pass || !pass->GetProgress().HasSeenIntro()) return false;
  if (!pass->IsTutorialComplete() && !pass->IsTutorialActive()) return false;
  const auto& rewards = pass->GetProgress().rewards.regular_rewards;
  // The cast turns a negative index into a huge one, so -1 fails the same bound as an index past
  // the end.
  return std::size_t(index) < rewards.size() && rewards[std::size_t(index)].GetState() == state;
}

bool Script_BattlePassTutorialLimit() {
  const BattlePass* pass = FindUsable();
  // Without a usable season the answer is false, the same as for a limit not yet reached.
  return pass && G::self->limits->IsMax(pass->GetProto()->tutorial_limit);
}

std::string Script_BattlePassName() {
  const BattlePass* pass = FindUsable();
  return pass ? pass->GetProto()->name() : "";
}

void Script_BattlePassGoldenTiketRemind() {
  if (const BattlePass* pass = FindUsable())
    G::self->limits->IncIfNotMax({EnumLimit::battle_pass_tutorial_golden_tiket_remind, pass->Info.id},
                                 G::GetTimeStamp());
}

void Script_BattlePassRewardForTutorial() {
  const BattlePass* pass = FindUsable();
  // Checked before the event begins, so a season without such rewards leaves no empty event
  // behind.
  if (!pass || pass->GetProto()->tutorial_rewards.empty()) return;
  const BattlePassHub& hub = pass->GetHub();
  GameAnalytics::EventBegin(MakeEventBattlePass<EventBattlePassRewardForTutorial>(*pass));
  // A box of boosters among the rewards is opened first, so the inventory gets what was in it.
  // This has to happen between begin and commit to be part of the event.
  hub.progress->inventory.Add(Inventory::OpenBoosterBoxIfExists(pass->GetProto()->tutorial_rewards, hub.configs));
  GameAnalytics::EventCommit();
}

bool Script_BattlePassHasProgress(std::uint32_t proto_id) {
  // Asks the saved progress, not the list of running seasons, so the season need not be active.
  return G::self->battle_pass_hub->progress->HasProgress(proto_id);
}

// Functions for any season, by its record

bool Script_SeasonIsActive(std::uint32_t proto_id) {
  return BattlePassExtensions::FindActiveByProtoId(proto_id) != nullptr;
}

bool Script_SeasonHasSeenIntro(std::uint32_t proto_id) {
  const BattlePassProgress* progress = BattlePassExtensions::FindProgressByBattlePassProtoId(proto_id);
  // No progress for the season counts as an intro not seen.
  return progress && progress->HasSeenIntro();
}

std::uint32_t Script_GetSeasonUnlockedRewardsCount(std::uint32_t proto_id) {
  const BattlePassProgress* progress =
      G::InGame() ? BattlePassExtensions::FindProgressByBattlePassProtoId(proto_id) : nullptr;
  return progress ? progress->rewards.GetUnlockProgress(0, true) : 0;
}

bool Script_HasActivePublicSeason() {
  return BattlePassExtensions::HasActivePublicSeason();
}

bool Script_PublicSeasonCanBeStarted() {
  return BattlePassExtensions::CanBeStartedPublicSeason();
}

std::uint32_t Script_AmountUsedSeasons() {
  return BattlePassExtensions::GetAmountUsedSeason();
}

}  // namespace

const NativeList& BattlePassNatives() {
  // Made at the first call and kept for good. Several type names stand for the one class
  // UIBattlePassMainBase, so scripts written for different seasons share these functions. Names in
  // braces follow the order of the function's parameters, and the two must be changed together.
  static const NativeList natives{
      WindowType<UIBattlePassMainBase>("UIBattlePassMainBase"),
      Cls<UIBattlePassMainBase>("UIBattlePass", "UIWindow"),
      Cls<UIBattlePassMainBase>("UIBattlePassSports2021", "UIWindow"),
      Cls<UIBattlePassMainBase>("UIBattlePassCircus21", "UIWindow"),
      Fn("UIBattlePassScrollToDecor", Script_UIBattlePassScrollToDecor, {"ui_type", "index", "time"}, 0,
         UIBattlePassMainBase::SCROLL_TIME),
      Fn("UIBattlePassScrollToReward", Script_UIBattlePassScrollToReward, {"ui_type", "index", "time"}, 0,
         UIBattlePassMainBase::SCROLL_TIME),
      Fn("UIBattlePassScrollToBegin", Script_UIBattlePassScrollToBegin, {"ui_type"}),
      Fn("UIBattlePassScrollToEnd", Script_UIBattlePassScrollToEnd, {"ui_type"}),
      Fn("UIBattlePassScrollActivate", Script_UIBattlePassScrollActivate, {"ui_type", "state"}),
      Fn("UIBattlePassSwitchTab", Script_UIBattlePassSwitchTab, {"ui_type"}),
      Fn("UIBattlePassShowPodium", Script_UIBattlePassShowPodium, {"ui:UIBattlePassMainBase"}),
      Fn("UIBattlePassSports2021ShowPodium", Script_UIBattlePassShowPodium, {"ui:UIBattlePassSports2021"}),
      Fn("UIBattlePassCircus21ShowPodium", Script_UIBattlePassShowPodium, {"ui:UIBattlePassCircus21"}),
      Fn("UIBattlePassSetTutorialMode", Script_UIBattlePassSetTutorialMode),
      Fn("UIBattlePassSports2021SetTutorialMode", Script_UIBattlePassSetTutorialMode),
      Fn("IsItBattlePassWithQuests", Script_IsItBattlePassWithQuests),
      Fn("BattlePassRegularRewardOpen", Script_BattlePassRegularRewardOpen, {"index", "state"}),
      Fn("BattlePassTutorialLimit", Script_BattlePassTutorialLimit),
      Fn("BattlePassName", Script_BattlePassName),
      Fn("BattlePassGoldenTiketRemind", Script_BattlePassGoldenTiketRemind),
      Fn("BattlePassRewardForTutorial", Script_BattlePassRewardForTutorial),
      Fn("BattlePassHasProgress", Script_BattlePassHasProgress, {"proto_id"}),
      Fn("SeasonIsActive", Script_SeasonIsActive, {"proto_id"}),
      Fn("SeasonHasSeenIntro", Script_SeasonHasSeenIntro, {"proto_id"}),
      Fn("GetSeasonUnlockedRewardsCount", Script_GetSeasonUnlockedRewardsCount, {"proto_id"}),
      Fn("HasActivePublicSeason", Script_HasActivePublicSeason),
      Fn("PublicSeasonCanBeStarted", Script_PublicSeasonCanBeStarted),
      Fn("AmountUsedSeasons", Script_AmountUsedSeasons),
  };
  return natives;
}

}  // namespace game
