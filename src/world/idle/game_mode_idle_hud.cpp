// The HUD never just opens: it is a step in a sequence of all that greets the player.
#include "analytics/stats_util.h"
#include "assets/asset_loading.h"
#include "assets/assets.h"
#include "common/g.h"
#include "core/log.h"
#include "engine/base/log.h"
#include "engine/drawing/sprite.h"
#include "engine/scene/scene.h"
#include "events/gvnt_hub.h"
#include "match3/flow/level_sequence_manager.h"
#include "net/content/dlc_dependencies.h"
#include "progression/daily_rewards/daily_rewards.h"
#include "progression/mail/pendings_handling.h"
#include "progression/progression_windows.h"
#include "progression/rewards/absence_rewards.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "world/hud/ui_idle_hud.h"
#include "world/idle/cutscenes/window_cutscene_manager.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/feature_reminders.h"
#include "world/idle/tasks/hud_tasks.h"
#include "world/idle/tasks/shop_tasks.h"
#include "world/idle/tasks/tutorial_tasks.h"
#include "world/markers.h"
#include "world/quests/quest_system.h"
#include "world/story/seamless_transition_preloading.h"
#include "world/story/story.h"

namespace game {
namespace {

using SysScript::AwaitAsyncTask;
using SysScript::DelegateCheckOnce;
using SysScript::DelegateExecOnce;
using SysScript::DelegateWaitUntil;
using SysScript::DelegateWaitWhile;
using SysScript::If;
using SysScript::WaitForSec;

constexpr float HUD_DELAY = 0.6f;  // for the window before it to go
constexpr float FORGOTTEN_AFTER = 2;

NodePtr WaitUntilNothingAsks() {
  return MakeNode<DelegateWaitWhile>(UI::RequiresUserInteraction);
}

NodePtr ShowAndWait(const char* name, UI::BaseUIWindowInitializer init = {}) {
  const auto show = [name, init = std::move(init)] {
    UI::NeedSendStats();
    return UI::OpenAsync(name, {.init = init});
  };
  const auto is_there = [name] { return UI::Find(WindowClass::Named(name), UI::Any) != nullptr; };
  return Script::Seq(MakeNode<AwaitAsyncTask>(show), MakeNode<DelegateWaitWhile>(is_there));
}

// The absence ends in the same save as its reward begins: after a kill the old stop time would count once more.
bool TryClaimAbsenceReward(SettledItems& rewards) {
  G& g = *G::self;
  g.absence_rewards->OnPlayerIsHome();
  if (!g.absence_rewards->TryClaimReward(rewards)) return false;
  g.game_stop_time->value = G::GetTimeStamp();
  return !rewards.empty();
}

NodePtr AbsenceRewardsSequence() {
  const auto rewards = std::make_shared<SettledItems>();
  const auto claim = [rewards] { return TryClaimAbsenceReward(*rewards); };
  const auto init = [rewards](UIWindowBase& window) { FillAbsenceReward(window, *rewards); };
  return MakeNode<If>(claim, ShowAndWait("UIAbsenceReward", init));
}

NodePtr DailyRewardsSequence() {
  return MakeNode<If>([] { return G::self->daily_rewards->HaveUnlockedRewards<EnterRewards>(G::GetTimeStamp()); },
                      Script::Seq(ShowAndWait("UIDailyRewards"), MakeNode<DelegateExecOnce>([] {
                                    ClaimDailyRewardsUnseen();
                                    G::self->SaveStateAsync().Forget();
                                  }),
                                  MakeNode<DelegateWaitUntil>(UI::input_enabled)));  // until its rewards have landed
}

// The window picks the coins. Where it couldn't open, the player gets them without it.
NodePtr GoldenTreeRewardsSequence() {
  return MakeNode<If>([] { return G::self->daily_rewards->HaveUnlockedRewards<GoldenTreeRewards>(G::GetTimeStamp()); },
                      Script::Seq(ShowAndWait("UIGoldenTreeDaily"), MakeNode<DelegateExecOnce>([] {
                                    G::self->daily_rewards->ClaimAll<GoldenTreeRewards>(G::GetTimeStamp());
                                  })));
}

// Offers hear of the player only when there is nothing to learn.
NodePtr IdleTutorialSequence() {
  return Script::Prio(MakeNode<DelegateCheckOnce>([] { return G::self->tutorial->IsBusy(); }),
                      MakeNode<RunIdleTutorial>(),
                      MakeNode<DelegateExecOnce>([] { G::self->special_offers->OnEnterIdle(); }));
}

// ReportFailure logs why the HUD didn't open: nobody awaits its opening, and a house without a HUD would give no other
// sign of what went wrong.
Task<void> ReportFailure(Task<void> opening) {
  try {
    co_await opening.ToItsEnd();
  } catch (const Cancelled&) {  // all windows were closed meanwhile
  } catch (const std::exception&) {
    ReportException(std::current_exception(), "the opening of the HUD");
  }
}

// A task that has just begun by itself may have the screen. It calls the HUD when it ends. A lesson needs the HUD to
// point at.
bool ATaskHasTheScreen() {
  const GameModeIdle& idle = *G::self->idle_mode;
  const QuestTask* const task = idle.quests->task_context.current_task;
  return !idle.entered || (task && task->conf->action.kind != EnumQuestActionKind::Tutorial);
}

Task<void> SyncContentInBackground() {
  co_await Assets::loader().OptimizeAssetBundles();
  co_await G::self->dlc_dependencies->TrySyncAllInBackground();
}

}  // namespace

void GameModeIdle::OpenHud() {
  if (!HudMayOpen()) return;
  ui_scripting.Stop();
  if (IsUIModeGvnt() && ui_gvnt) return ui_gvnt->ui_actions.LocationHud(false);
  ScheduleUIScript(
      Script::Prio(AutoQuestSequence(), MakeNode<DelegateCheckOnce>(ATaskHasTheScreen), StandardSequence()));
}

bool GameModeIdle::HudMayOpen() const {
  return entered && !quests->task_context.InProgress() && !M3GameRuns() && !IsEventCutsceneActive();
}

// BringBackForgottenHud is for windows that hide or close the HUD and should bring it back. Where one window leads to
// another that may fail, and without the HUD there is no way on. The screen that had its place may be gone, too: a
// river rumble that is over shows none.
void GameModeIdle::BringBackForgottenHud() {
  // A HUD that was still loading when an event or mini-event took the screen closes: what they show waits for it to go.
  if ((IsUIModeGvnt() || ui_mode == IdleUIMode::Mesa) && UI::Find<UIIdleHud>()) return CloseHud();
  const bool is_there = UI::FindActiveWindowByType(UIType::HUD, UI::Loading | UI::Open) && !UIIdleHudBase::IsHidden();
  const bool is_missed = !is_there && HudMayOpen() && !UIScriptIsRunning() && !window_cutscenes->IsPlaying() &&
                         !UI::HaveOpenWindowOrDialog() && !UI::RequiresUserInteraction() && UI::input_enabled() &&
                         !UI::in_animation() && !G::self->tutorial->IsBusy();
  seconds_without_hud = is_missed ? seconds_without_hud + Scenes::Get().clock.delta : 0;
  if (seconds_without_hud < FORGOTTEN_AFTER) return;
  Log::Info("Nobody has called the HUD back");
  seconds_without_hud = 0;
  if (!IsUIModeGvnt()) SetUIModeDefault();  // a mini-event's own window couldn't be shown
  if (!UIIdleHudBase::IsHidden()) return OpenHud();
  UIIdleHudBase::Show();
  UIMarkersUtil::Show();
}

NodePtr GameModeIdle::AutoQuestSequence() {
  return Script::Seq(MakeNode<DelegateCheckOnce>([this] { return TryAutoStartQuest(); }),
                     MakeNode<RunForcedTutorial>());
}

NodePtr GameModeIdle::StandardSequence() {
  return Script::SeqSkipFailures(MakeNode<RunForcedTutorial>(),                                    //
                                 MakeNode<ShowQuestProgress>(quests->GetCurrentPack()),            //
                                 MakeNode<ShowLetters>(),                                          //
                                 MakeNode<RemindMesaPlay>(MesaUIPlayReminderType::BeforeIdleHUD),  //
                                 RefreshOrOpenHudSequence(),                                       //
                                 AbsenceRewardsSequence(),                                         //
                                 DailyRewardsSequence(),                                           //
                                 GoldenTreeRewardsSequence(),                                      //
                                 MakeNode<RemindNoLives>(),                                        //
                                 IdleTutorialSequence(),                                           //
                                 MakeNode<DelegateExecOnce>(PendingsHandling::ReceiveAutomatic),   //
                                 MakeNode<DelegateExecOnce>(PreloadNextCutsceneAssets),            //
                                 MakeNode<DelegateExecOnce>([this] { TrySyncDLCInBackground(); }));
}

NodePtr GameModeIdle::RefreshOrOpenHudSequence() {
  return Script::Prio(MakeNode<RefreshExistingHUD>(), NewHudSequence());
}

NodePtr GameModeIdle::NewHudSequence() {
  return Script::SeqSkipFailures(MakeNode<SpawnQuestMarkers>(),                                                    //
                                 MakeNode<AwaitAsyncTask>(PreloadQuestIcons),                                      //
                                 WaitUntilNothingAsks(),                                                           //
                                 Script::Seq(MakeNode<GrantOfferwallRewards>(), MakeNode<WaitForSec>(HUD_DELAY)),  //
                                 MakeNode<AwaitAsyncTask>([this] { return PresentIdleHudUI(); }),                  //
                                 MakeNode<HandlePendingPromotedIAP>());
}

bool GameModeIdle::TryAutoStartQuest() {
  if (!current_story_node || !current_story_node->auto_start_quest) return false;
  Quest* const quest = quests->GetById(current_story_node->quest_id);
  return quest && quests->task_context.StartTask(*quest);
}

// A second HUD would wait for the first to close, and keep every other window waiting with it.
Task<void> GameModeIdle::PresentIdleHudUI() {
  if (!IsUIModeDefault() && ui_mode != IdleUIMode::Mesa) co_return;
  if (hud_opening.IsDone() && !UI::Exists<UIIdleHud>(UI::Loading | UI::Open)) {
    hud_opening = ReportFailure(UI::OpenAsync<UIIdleHud>({.init = [this](UIIdleHud& hud) {
      StatsUtil::SetScreen(EnumScreenFunnel::Idle);
      ui = &hud;
      hud.Init(*G::self->m3_levels, G::self->special_offers.Get());
    }}));
  }
  const Ref<GameModeIdle> self = this;
  while (self && !hud_opening.IsDone()) co_await NextFrame{};
}

void GameModeIdle::OpenIdleHud(Action on_open) {
  StartRoutine(PresentIdleHudThen(std::move(on_open)));
}

Task<void> GameModeIdle::PresentIdleHudThen(Action on_open) {
  co_await PresentIdleHudUI();
  if (on_open) on_open();
}

// CloseHud skips the closing animation of a HUD that is off the screen.
void GameModeIdle::CloseHud() {
  UI::Close<UIIdleHud>({.immediately = UIIdleHudBase::IsHidden(), .state_mask = UI::Open});
}

void GameModeIdle::CloseHudForCurLocation() {
  UI::Close<UIIdleHudBase>({.immediately = UIIdleHudBase::IsHidden(), .state_mask = UI::Open});
}

void GameModeIdle::OpenHudForCurLocation() {
  if (UIIdleHudBase::IsHidden())
    UIIdleHudBase::Show();
  else if (!IdleHUDExists())
    OpenHud();
}

void GameModeIdle::IdleHudShowOrOpen() {
  if (UIIdleHudBase::IsHidden())
    UIIdleHudBase::Show();
  else if (!IdleHUDExists())
    OpenIdleHud();
}

bool GameModeIdle::IdleHUDExists() {
  return UI::Exists<UIIdleHudBase>(UI::Loading | UI::Open);
}

bool GameModeIdle::IdleHudIsReady() {
  return UI::Find<UIIdleHud>() != nullptr;
}

void GameModeIdle::OpenHudAfterDelay(Action on_ready) {
  auto script = Script::Seq(MakeNode<WaitForSec>(HUD_DELAY), RefreshOrOpenHudSequence());
  if (on_ready)
    script->addChild(MakeNode<DelegateWaitUntil>(IdleHudIsReady))
        .addChild(MakeNode<DelegateExecOnce>(std::move(on_ready)));
  G::self->script_tasks->Add(std::move(script));
}

void GameModeIdle::ShowHudAfterDelayWithQuestAndGvntMarkers() {
  const auto show = [this] {
    if (!entered) return;  // a task's cutscene has begun meanwhile
    UIIdleHudBase::Show();
    UIMarkersUtil::Show();
  };
  G::self->script_tasks->Add(Script::Seq(MakeNode<WaitForSec>(HUD_DELAY), MakeNode<DelegateExecOnce>(show)));
}

void GameModeIdle::ReturnIdleHud(Action otherwise) {
  ScheduleUIScript(Script::Prio(MakeNode<RefreshExistingHUD>(),
                                MakeNode<AwaitAsyncTask>([this] { return PresentIdleHudUI(); }),
                                MakeNode<DelegateExecOnce>(std::move(otherwise))));
}

// A level takes the tasks' marks away. After one that was played from the screen the house has none yet. They come when
// the screen has gone, or they would stand on it.
void GameModeIdle::ReturnToHouse(bool with_hud) {
  SetUIModeDefault();
  if (with_hud) ReturnIdleHud([] {});
  const auto mark = [this] {
    if (!entered || !IsUIModeDefault()) return;
    UIMarkersUtil::RefreshQuests();
    UIMarkersUtil::Show();
  };
  G::self->script_tasks->Add(Script::Seq(MakeNode<WaitForSec>(HUD_DELAY), MakeNode<DelegateExecOnce>(mark)));
}

void GameModeIdle::TryOpenAllDailyRewards() {
  ScheduleUIScript(Script::SeqSkipFailures(WaitUntilNothingAsks(), RefreshOrOpenHudSequence(), AbsenceRewardsSequence(),
                                           DailyRewardsSequence(), GoldenTreeRewardsSequence()));
}

void GameModeIdle::TryOpenGoldenTreeRewards() {
  ScheduleUIScript(Script::SeqSkipFailures(WaitUntilNothingAsks(), GoldenTreeRewardsSequence()));
}

// PreloadQuestIcons loads one icon a frame, so that none is read when its popup opens.
Task<void> GameModeIdle::PreloadQuestIcons() {
  std::vector<std::string> icons;
  Story& story = *G::self->main_story;
  for (std::int32_t i = 0; i < story.GetActiveQuestsCount(); ++i)
    icons.push_back(story.GetActiveQuestAt(i).conf->preview_image);
  for (const std::string& icon : icons)
    if (Sprite::Find(icon)) co_await NextFrame{};
}

void GameModeIdle::PreloadNextCutsceneAssets() {
  scene_preloading().TryForCurrentQuest();
}

void GameModeIdle::TrySyncDLCInBackground() {
  const ConfQuestStoryNode* const node = current_story_node;
  const bool teaches = node && (node->force_tutorial_id != 0 || node->idle_tutorial_id != 0);
  if (!teaches && dlc_sync.IsDone()) dlc_sync = SyncContentInBackground();
}

}  // namespace game
