#include "battlepass/battle_pass_activity.h"

#include "analytics/stats_util.h"
#include "battlepass/battle_pass_analytics.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/battle_pass_migration.h"
#include "battlepass/season_scenes.h"
#include "common/g.h"
#include "common/game_loop.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "net/content/dlc_dependencies.h"
#include "progression/global_quests/global_quest_system.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/progression/tutorials.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/locations/location.h"
#include "world/next_level.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

using SysScript::IEnumeratorNode;
using SysScript::NodeSteps;

class BattlePassDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckEssentials(DLCDependencies::Activity::BattlePass);
  }
};

// Whatever needs the download is left for another turn: it may never come, and others wait for theirs.
bool IsDownloadMissing() {
  static BattlePassDLCLock dlc_lock;
  return dlc_lock.CheckLocked();
}

bool IsOver(std::uint32_t tutorial) {
  return !G::self->conf->Find<ProtoTutorial>(tutorial) ||
         G::self->tutorial->GetTutorialState(tutorial) != EnumTutorialState::Inactive;
}

NodeSteps WaitForWindows() {
  while (UI::HaveOpenWindowOrDialog()) co_yield BHS::RUNNING;
  co_yield BHS::RUNNING;
}

NodeSteps WaitForScene() {
  while (G::self->idle_mode->IsEventCutsceneActive()) co_yield BHS::RUNNING;
  co_yield BHS::RUNNING;
}

NodeSteps RunTutorial(std::uint32_t tutorial) {
  Tutorial& tutorials = *G::self->tutorial;
  while (tutorials.IsBusy()) co_yield BHS::RUNNING;
  tutorials.RunTutorial(tutorial, {.force_run = true});
  while (tutorials.IsBusy()) co_yield BHS::RUNNING;
}

}  // namespace

class BattlePassActivity::GameModeIsStoryManagedGuard final : public BehaviorTreeTerminalNode {
 public:
  BHS execute() override {
    return G::self->game_loop->current_mode() == GameMode::StoryManaged ? BHS::RUNNING : BHS::FAILURE;
  }
};

class BattlePassActivity::ActivityRoutine final : public IEnumeratorNode {
 protected:
  NodeSteps Routine() override {
    current = FindCurrent();
    if (!CheckSybSystems()) co_return;
    if (current->IsActive()) co_yield CheckActiveBattlePass();
    if (current->IsFinishedOrTimedOut()) co_yield CheckFinishedOrTimedOut();
    co_yield BHS::SUCCESS;
  }

 private:
  static G& g() { return *G::self; }
  BattlePassProgress& progress() const { return current->GetProgress(); }
  const ProtoBattlePass& season() const { return *current->GetProto(); }
  LimitId Welcomed() const { return {EnumLimit::battle_pass_welcomed, current->Info.id}; }
  bool IsWelcomed() const { return progress().HasSeenIntro() || g().limits->IsMax(Welcomed()); }  // limits expire
  void Consider() const { g().competitive_activities_starting_limiter->Consider(*current); }
  std::int64_t GetMedals() const { return progress().rewards.GetMedalAmount(); }

  bool CheckSybSystems() const {
    return current && GameModeIdle::IdleHUDExists() && !UI::RequiresUserInteraction() &&
           !g().dlc_dependencies->SyncIsInProgress() && current->IsAllowed() && !CheckBPStoryLock(*current);
  }

  NodeSteps CheckActiveBattlePass() {
    if (!IsWelcomed() && !current->CanBeStarted()) co_return;
    if (season().ignore_competitive_activities_starting_limiter ||
        !g().competitive_activities_starting_limiter->IsLimited(*current)) {
      co_yield TryWelcome();
      co_yield CheckIntro();
      co_yield CheckIntroTutorial();
    }
    if (!progress().HasSeenIntro()) co_return;
    if (HasNewReward() || HasNewQuestProgress()) co_yield OpenMainUI();
    co_yield CheckBattlePassRemind();
    co_yield CheckBattlePassDecorTutorial();
  }

  // The beginning

  // CanBeWelcomed asks again because the season may be over, or gone, by the time that nothing else stands in its way.
  bool CanBeWelcomed() const { return current->GetHub().FindActive() == current && current->SecondsLeft() != 0; }

  NodeSteps TryWelcome() {
    if (IsWelcomed() || !CanBeWelcomed() || !g().ui_attention->Allow(EnumUIAttentionGroup::BATTLE_PASS_INTRO))
      co_return;
    if (!IsAtHome() || IsDownloadMissing()) co_return;
    const std::uint32_t move_decor = Configs::ID(MOVE_TO_BACKYARD);
    while (g().tutorial->IsBusy()) co_yield BHS::RUNNING;
    if (current->GetHub().HaveDecorForMoveToBackyard()) co_yield RunTutorial(move_decor);
    if (!CanBeWelcomed()) co_return;

    g().tutorial->SetTutorialState(move_decor, EnumTutorialState::Inactive);
    g().limits->IncIfNotMax(Welcomed(), current->GetHub().GetTime());
    current->GetHub().AddPersonal(*current);
    BattlePassExtensions::ResetTempRewards(*current);
    current->OnStart();
    UI::NeedSendStats();
    current->OpenWelcomeUI();
    Consider();
    g().ui_attention->Paid(EnumUIAttentionGroup::BATTLE_PASS_INTRO);
    co_yield WaitForWindows();
  }

  static bool IsAtHome() {
    const Location* location = G::self->location_context->current_location();
    return location && location->IsMain();
  }

  NodeSteps CheckIntro() {
    if (!IsWelcomed() || progress().HasSeenIntro() || IsDownloadMissing()) co_return;
    progress().SetSeenIntro(true);
    if (season().cutscene_intro == 0) co_return;
    if (season().intro_decor != 0) {
      auto event = MakeEventBattlePass<EventBattlePassCustom>(*current);
      event.action_name = "intro_played";
      GameAnalytics::EventBegin(event);
      g().player_inventory->Add(season().intro_decor, 1);
      GameAnalytics::EventCommit();
      // The scene, which may be interrupted for good, brings it into the house only at its end.
      if (const auto* decor = g().conf->Find<ProtoBattlePassCutsceneItem>(season().intro_decor))
        BattlePassMigration::ApplySingleCutsceneChanges(decor->cutscene_id);
    }
    ReportBattlePassAction(*current, "intro_cutscene_played");
    BattlePassOnboarding(*current, EnumSideActivityOnboardingStep::IntroCutsceneStarted);
    Consider();
    LoadBattlePassCutscene(season().cutscene_intro, [] { G::self->idle_mode->OpenIdleHud(); });
    co_yield WaitForScene();
  }

  NodeSteps CheckIntroTutorial() {
    if (current->IsFinishedOrTimedOut() || current->IsTutorialComplete() || !progress().HasSeenIntro()) co_return;
    while (g().tutorial->IsBusy()) co_yield BHS::RUNNING;
    current->RunTutorial(false);
    while (g().tutorial->IsBusy()) co_yield BHS::RUNNING;
    Consider();
    co_yield BHS::RUNNING;
  }

  // News that the main window has to show

  bool HasNewReward() const { return progress().rewards.HasRewardsReadyToUnlock(GetMedals(), G::GetTimeStamp()); }

  bool HasNewQuestProgress() const {
    const auto* quests = current->GetQuests();
    if (!quests || !progress().rewards.TakesMedals()) return false;
    const auto has_news = [](const ConfBattlePassQuestSlot& slot) {
      const GlobalQuest* quest = BattlePassExtensions::GetQuest(slot, *G::self->global_quests, false);
      return quest && !quest->IsInactive() && quest->HasNotSeenCompleteTasks();
    };
    return has_news(quests->quest_daily) || has_news(quests->quest_permanent);
  }

  NodeSteps OpenMainUI() {
    if (!g().ui_attention->Allow(EnumUIAttentionGroup::BATTLE_PASS_MAIN)) co_return;
    UI::NeedSendStats();
    current->OpenMainUI();
    g().ui_attention->Paid(EnumUIAttentionGroup::BATTLE_PASS_MAIN);
    co_yield WaitForWindows();
  }

  // Near the end players without the ticket are reminded of it once.
  NodeSteps CheckBattlePassRemind() {
    const std::uint32_t seconds_left = current->SecondsLeft();
    if (progress().IsVip() || !BattlePassExtensions::SellsTicket(*current) || progress().HasRemind() ||
        seconds_left == 0 || seconds_left > season().remind_time_to_finish ||
        progress().rewards.GetUnlockProgress(0, true) < season().remind_reward_unlock_count)
      co_return;
    progress().SetRemind(true);
    if (season().cutscene_remind == 0) co_return;
    g().idle_mode->LoadEventCutscene(season().cutscene_remind, [season = current] {
      G::self->idle_mode->OpenHudAfterDelay([season] {
        UI::NeedSendStats();
        season->OpenGoldenTicketInfoUI();
      });
    });
    co_yield WaitForScene();
    co_yield WaitForWindows();
  }

  NodeSteps CheckBattlePassDecorTutorial() {
    if (season().tutorial_on_decor_id == 0 || !g().player_inventory->Has(season().tutorial_on_decor_decor, 1) ||
        !g().idle_mode->NewSpecialOffersAreAllowed())
      co_return;
    const std::uint32_t tutorial = season().tutorial_on_decor_id;
    if (IsOver(tutorial)) co_return;
    co_yield RunTutorial(tutorial);
    co_yield BHS::RUNNING;
  }

  // The ending

  NodeSteps CheckFinishedOrTimedOut() {
    co_yield CheckBattlePassFinishDialogs();
    co_yield CheckBattlePassMoveDecorTutorial();
  }

  NodeSteps CheckBattlePassFinishDialogs() {
    if (progress().block_ending_with_rewards || !progress().HasSeenIntro() || progress().HasSeenOutro()) co_return;
    constexpr auto OUTRO = EnumUIAttentionGroup::BATTLE_PASS_OUTRO;
    // The ending waits until the player comes home from a level, unless no level is left.
    if (!g().ui_attention->Allow(OUTRO)) {
      if (!progress().force_outro && UIM3Helper::HasNextLevel()) co_return;
      g().ui_attention->RemoveFromBlock(OUTRO);
    }
    if (!progress().IsOutroRewardsCollected()) {
      while (current->IsEndingUIOpen()) co_yield BHS::RUNNING;
      UI::NeedSendStats();
      std::vector<ClaimedReward> rewards = ClaimUnclaimedRewards();
      rewards.empty() ? current->OpenEndingUI() : current->OpenEndingWithRewardsUI(std::move(rewards));
      Consider();
      while (current->IsEndingUIOpen()) co_yield BHS::RUNNING;
    }
    while (UI::HaveOpenWindowOrDialog()) co_yield BHS::RUNNING;
    Finish();
    if (!progress().force_outro) g().ui_attention->Paid(OUTRO);
    progress().force_outro = false;
    co_yield BHS::RUNNING;
  }

  void Finish() const {
    BattlePassExtensions::CompleteSpecialOfferGoldenTicket(*current);
    BattlePassExtensions::FinishQuests(*current);
    BattlePassExtensions::ResetTempRewards(*current);
    progress().SetSeenOutro(true);
  }

  // ClaimUnclaimedRewards spends the medals at once: a player who is interrupted here must not earn more for the same
  // ones. The last chest opens again until they no longer suffice; medals that it holds itself open none.
  std::vector<ClaimedReward> ClaimUnclaimedRewards() const {
    BattlePassExtensions::ClaimCompleteTasks(*current);
    std::vector<ClaimedReward> rewards;
    std::int64_t medals = GetMedals();
    while (true) {
      const std::int64_t spent = progress().PrepareForEnding(medals, G::GetTimeStamp());
      medals -= spent;
      current->SpendMedals(spent);
      const std::vector<ClaimedReward> granted = current->ApplyRewards();
      if (granted.empty()) return rewards;
      rewards.insert(rewards.end(), granted.begin(), granted.end());
    }
  }

  // The decor of a season that is over may be put up in the backyard, unless the next season is under way.
  NodeSteps CheckBattlePassMoveDecorTutorial() {
    if (!progress().HasSeenIntro() || !progress().HasSeenOutro() || !progress().IsOutroRewardsCollected()) co_return;
    const bool is_first_season = EnumBattlePassType(season().id) == EnumBattlePassType::bp_newbie_wedding22;
    if (current->GetHub().FindActive() && !is_first_season) co_return;
    const std::uint32_t tutorial = Configs::ID(MOVE_TO_BACKYARD);
    if (IsOver(tutorial) || !current->GetHub().HaveDecorForMoveToBackyard()) co_return;
    co_yield RunTutorial(tutorial);
    Consider();
    co_yield BHS::RUNNING;
  }

  BattlePass* current = nullptr;
};

// An ending that waits comes before the next season.
BattlePass* BattlePassActivity::FindCurrent() {
  if (std::exchange(hide_outdated_initial_decor, false)) BattlePassExtensions::HideOutdatedInitialDecor();
  const BattlePassHub& hub = *G::self->battle_pass_hub;
  if (BattlePass* ended = hub.FindFinishedWithoutOutro()) return ended;
  BattlePass* active = hub.FindActive();
  return active ? active : hub.FindFinishedWithOutro();
}

bool BattlePassActivity::CheckBPStoryLock(BattlePass& season) {
  if (season.is_story_lock && show_story_lock_wnd && !IsDownloadMissing()) {
    show_story_lock_wnd = false;
    season.GetHub().story_lock.TryShowStoryLockAnnouncement(season.Info.proto_id, season.SecondsLeft(), true);
  }
  return season.is_story_lock;
}

BattlePassActivity::BattlePassActivity() : ScriptGameActivity("BattlePassActivity") {
  hide_outdated_initial_decor = true;  // the game before may have been another player's
  Add(Script::Paral(MakeNode<GameModeIsStoryManagedGuard>(), MakeNode<ActivityRoutine>()));
}

}  // namespace game
