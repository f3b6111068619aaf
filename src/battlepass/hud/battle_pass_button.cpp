/*
 * Keeps the HUD icon in step with the season it stands for. Check first lets CheckBattlePass keep,
 * drop or find a season, then TryShow makes the icon visible and starts its timer; most other
 * methods rely on the battle_pass and icon set there. News of won points or quest progress is
 * shown by routines that wait until the interface is free. Icons are kept by season and used
 * again.
 */
#include "battlepass/hud/battle_pass_button.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_extensions.h"
#include "battlepass/battle_pass_helper.h"
#include "battlepass/battle_pass_hub.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "progression/global_quests/global_quest_extensions.h"
#include "progression/global_quests/global_quest_system.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/widgets/timer_view.h"
#include "world/hud/hud_elements.h"

namespace game {
namespace {

// A season that has begun stays until the player has seen its ending.
bool IsWanted(const BattlePass& season) {
  const BattlePassProgress& progress = season.GetProgress();
  return season.IsActive() || (progress.HasSeenIntro() && !progress.HasSeenOutro());
}

}  // namespace

bool BattlePassButton::TryGetEventInfo(bool& is_active, std::uint32_t& start_time) {
  // May be asked before the first Check, so the season is looked for here as well.
  if (!battle_pass) CheckBattlePass();
  is_active = battle_pass && battle_pass->IsActive();
  start_time = 0;
  if (!battle_pass) return false;
  // Until the lesson is complete the start is reported 60 days, or 5,184,000 seconds, later than
  // it was.
  start_time = battle_pass->Info.srtime + (battle_pass->IsTutorialComplete() ? 0 : TUTORIAL_TIME_BOOST);
  return true;
}

void BattlePassButton::Check() {
  // The order matters: TryShow does nothing without a season, and the first call may just have
  // found or dropped one.
  CheckBattlePass();
  TryShow(true);
}

void BattlePassButton::CheckBattlePass() {
  const BattlePassHub& hub = *G::self->battle_pass_hub;
  if (battle_pass) {
    // The hub must still hold this very object under the id. Otherwise the season is dropped, the
    // icon hidden, and the search below starts afresh.
    const bool is_known = hub.FindAvailable(battle_pass->Info.id) == battle_pass;
    if (is_known && IsWanted(*battle_pass)) return;
    battle_pass = nullptr;
    Owner().SetActive(false);
  }
  // A finished season whose ending is still unseen goes before the active one.
  BattlePass* season = UI::FEATURE_ATTENTION ? hub.FindFinishedWithoutOutro() : nullptr;
  if (!season) season = hub.FindActive();
  if (!season || !season->IsAllowed()) return;
  const bool is_known =
      season->GetProgress().HasSeenIntro() && (season->IsTutorialComplete() || season->IsTutorialActive());
  // A season under story lock gets its icon even before its intro and lesson.
  if (is_known || season->is_story_lock) InitBattlePass(*season);
}

void BattlePassButton::InitBattlePass(BattlePass& season) {
  battle_pass = &season;
  Owner().SetActive(false);
  // Icons of earlier seasons stay among the children, so all are hidden before this one is shown.
  SetActiveAllChildren(Owner(), false);
  icon = &CreateLeftIcon(season);
  icon.Show();
  const ProtoBattlePass& proto = *season.GetProto();
  IconReminder::Setup(IconPart(proto.rel_image_path), IconReminder::Priority::BATTLE_PASS, *icon_reminders);
  timer = &AddComponentOnce<TimerView>(IconPart(proto.rel_timer_path));
  timer->format = TimerView::Format::Interval;
  timer->end_time_text = L::T("Закончен");
  IconPart(proto.rel_tooltip_path).Hide();
  IconPart(proto.rel_btn_path).OnPress([this] { OnIconClick(); });
}

SceneObject& BattlePassButton::CreateLeftIcon(const BattlePass& season) {
  const ProtoBattlePass& proto = *season.GetProto();
  // A reference into the map: a new season gets an empty entry, which is filled below. An icon
  // destroyed in the meantime is made again the same way.
  Ref<SceneObject>& known = id2icon[proto.id];
  const std::string name = proto.hud_icon + std::to_string(proto.id);
  if (!known) known = UIHudElements::CreateActivityIcon(proto.rel_icon_path, Owner(), name)[name + "_anim"];
  return *known;
}

Place BattlePassButton::IconPart(const std::string& path) const {
  return icon[path];
}

void BattlePassButton::TryShow(bool show) {
  if (!battle_pass) return;
  // The lock has been lifted while the icon was showing, but the lesson has not begun. The season
  // is forgotten, and CheckBattlePass takes it up again once the lesson runs or is complete.
  if (show && is_story_lock && IsVisible() && !battle_pass->is_story_lock && !battle_pass->IsTutorialComplete() &&
      !battle_pass->IsTutorialActive()) {
    Owner().SetActive(false);
    battle_pass = nullptr;
    return;
  }
  // Nothing to change, so a repeated Check restarts neither the timer nor the tooltip.
  if (IsVisible() == show) return;
  is_story_lock = show && battle_pass->is_story_lock;
  if (!show) return Owner().SetActive(false);
  Owner().SetActive(IsWanted(*battle_pass));
  // Reads the season at each call; after it has been dropped the timer gets 0.
  timer->Init([this] { return battle_pass ? battle_pass->SecondsLeft() : 0; });
  timer->on_time_run_out = [this] { OnTimerRunOut(); };
  IconPart(battle_pass->GetProto()->rel_tooltip_path).Hide();  // the icon may have gone while it was open
  ShowRewardTooltipIfNecessary();
}

void BattlePassButton::OnTimerRunOut() {
  // Cleared before Check, since TryShow may set a new handler there, which clearing afterwards
  // would remove.
  timer->on_time_run_out = {};
  Check();
}

void BattlePassButton::OnIconClick() {
  if (battle_pass->is_story_lock) {
    battle_pass->GetHub().story_lock.TryShowStoryLockAnnouncement(battle_pass->Info.proto_id,
                                                                  battle_pass->SecondsLeft(), false);
  } else if (battle_pass->IsActive() && battle_pass->SecondsLeft() != 0) {
    battle_pass->OpenMainUI();
  } else {
    // Not locked and out of time: the click asks for the season's ending instead of its window.
    battle_pass->GetProgress().force_outro = true;
  }
}

// ShowRewardTooltipIfNecessary shows, once in a run of the game, rewards that wait to be claimed.
void BattlePassButton::ShowRewardTooltipIfNecessary() {
  if (UIBattlePassHelper::reward_tooltip_showed) return;
  const BattlePassProgress& progress = battle_pass->GetProgress();
  // Leaves without setting the flag, so a later showing can still bring the tooltip.
  if (progress.rewards.HasRewardsReadyToUnlock(progress.rewards.GetMedalAmount(), G::GetTimeStamp())) return;
  if (!progress.rewards.HasUnclaimedRewards(G::GetTimeStamp()) || !battle_pass->IsTutorialComplete() ||
      !progress.HasSeenIntro())
    return;
  UIBattlePassHelper::reward_tooltip_showed = true;
  StartRoutine(HideRewardTooltip());
}

Task<void> BattlePassButton::HideRewardTooltip() {
  const ProtoBattlePass& proto = *battle_pass->GetProto();
  // A Ref, because the icon may be destroyed during the waits; it is tested again after each of
  // them.
  const Ref tooltip = IconPart(proto.rel_tooltip_path);
  tooltip->SetActive(true);
  IconPart(proto.rel_tooltip_text_path).Write(L::T("Заберите награды!"));
  AsComponent<Animator>(*tooltip).SetTrigger("open");
  co_await Seconds{3};
  if (tooltip) AsComponent<Animator>(*tooltip).SetTrigger("close");
  co_await Seconds{1};
  if (tooltip) tooltip->SetActive(false);
}

// News of the last levels

bool BattlePassButton::TryClaimPendingDisplayedScore() {
  // The news stays pending while there is nowhere to show it.
  if (!battle_pass || !IsVisible() || battle_pass->IsMainUIOpened()) return false;
  if (battle_pass->GetQuests()) {
    if (!battle_pass->GetProgress().rewards.TakesMedals()) return false;
    const auto task = FindTaskWithNews();
    if (task) StartRoutine(ShowTaskProgress(task));
    return task != nullptr;
  }
  // Taken and set to 0 in one go, so the same score is not shown twice.
  const std::uint32_t score = std::exchange(battle_pass->pending_displayed_score, 0);
  if (score != 0) StartRoutine(ShowScore(score));
  return score != 0;
}

// FindTaskWithNews returns the task that has come farthest. If two are equal, the lasting one counts.
std::shared_ptr<GlobalQuestTask> BattlePassButton::FindTaskWithNews() const {
  const auto* slots = battle_pass->GetQuests();
  std::shared_ptr<GlobalQuestTask> best;
  // The lasting quest is looked at first and only a greater number replaces it: 3 against 3 keeps
  // it, 4 in the daily one wins. Tasks at 0 have no news.
  for (const ConfBattlePassQuestSlot* slot : {&slots->quest_permanent, &slots->quest_daily}) {
    const GlobalQuest* quest = BattlePassExtensions::GetQuest(*slot, *G::self->global_quests, false);
    if (!quest || quest->IsInactive()) continue;
    for (const auto& task : quest->tasks)
      if (!task->IsComplete() && task->GetNotifyProgress() > (best ? best->GetNotifyProgress() : 0)) best = task;
  }
  return best;
}

Task<void> BattlePassButton::ShowScore(std::int64_t score) {
  co_await Seconds{score_anim_delay};
  co_await Until{[] { return !UI::RequiresUserInteraction(); }};
  co_await ShowNote(score);
}

// Takes the pointer by value, so the task lives on through the waits. The number is read before
// SetNotify and carried along to the note.
Task<void> BattlePassButton::ShowTaskProgress(std::shared_ptr<GlobalQuestTask> task) {
  const std::int64_t progress = task->GetNotifyProgress();
  task->SetNotify();
  G::self->SaveStateAsync().Forget();
  co_await Seconds{score_anim_delay};
  co_await Until{[] { return !UI::RequiresUserInteraction(); }};
  // Without such a picture the note still appears, just with its usual image.
  if (const Place picture = IconPart(battle_pass->GetProto()->rel_reward_path).Find("help_reward_anim/icon"))
    picture.Draw(GlobalQuestExtensions::GetTaskTargetIcon(*task), SpriteFit::PreserveHeight);
  co_await ShowNote(progress);
}

Task<void> BattlePassButton::ShowNote(std::int64_t number) {
  const ProtoBattlePass& proto = *battle_pass->GetProto();
  const Place note = IconPart(proto.rel_reward_path);
  note.Show();
  // A score of 12 reads "+12"; seasons without a path for the text show the note alone.
  if (!proto.rel_score_text_path.empty()) note[proto.rel_score_text_path].Write(Format("+{0}", {number}));
  note.As<Animator>().SetTrigger("open");
  // There is nothing to wait for, but this makes the function a coroutine, as its Task type needs.
  co_return;
}

}  // namespace game
