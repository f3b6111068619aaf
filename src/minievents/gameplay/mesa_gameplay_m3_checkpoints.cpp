/*
 * Moves a player along a track of steps: a victory goes one step forward, a loss takes a life, and
 * when none is left the player drops back to the last checkpoint with full lives. Three bit masks
 * remember which steps were lost first, won, and paid out; they outlive a fallback, so replayed
 * steps pay nothing twice. A victory only queues an event that a hand-out is due, and HandOut
 * later fills the inventory and completes that event. Load fits the saved progress to a track
 * whose length has changed.
 */
#include "minievents/gameplay/mesa_gameplay_m3_checkpoints.h"

#include <algorithm>
#include <iterator>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "common/l.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/progress_events.h"
#include "save/configs.h"

namespace game {

// Each getter here lets the player's test group choose between the variants in ab_params and the
// plain setting. Reading conf directly would pass over the variant.
std::uint32_t MesaGameplayM3CheckpointsProps::lives_max() const {
  return group.Choose(conf.ab_params.lives, conf.lives_max);
}
std::uint32_t MesaGameplayM3CheckpointsProps::level_rewards_proto_id() const {
  return group.Choose(conf.ab_params.level_rewards, conf.level_rewards);
}
const std::vector<std::int32_t>& MesaGameplayM3CheckpointsProps::checkpoints() const {
  return group.Choose(conf.ab_params.checkpoints, conf.checkpoints);
}
EnumMesaCheckpointsLivesRecoveryKind MesaGameplayM3CheckpointsProps::lives_recovery_kind() const {
  return group.Choose(conf.ab_params.lives_recovery_kind, conf.lives_recovery_kind);
}
EnumMesaCheckpointsRewardsClaimPoint MesaGameplayM3CheckpointsProps::rewards_claim_point() const {
  return group.Choose(conf.ab_params.rewards_claim_point, conf.rewards_claim_point);
}
EnumMesaCheckpointsRewardsLossKind MesaGameplayM3CheckpointsProps::rewards_loss_kind() const {
  return group.Choose(conf.ab_params.rewards_loss_kind, conf.rewards_loss_kind);
}
const std::string& MesaGameplayM3CheckpointsProps::background_theme() const {
  return group.Choose(conf.ab_params.background_theme, conf.background_theme);
}
const std::vector<std::string>& MesaGameplayM3CheckpointsProps::checkpoints_prefabs() const {
  return group.Choose(conf.ab_params.checkpoints_prefabs, conf.checkpoints_prefabs);
}

MesaGameplayM3Checkpoints::MesaGameplayM3Checkpoints(MesaBase& mesa, const ConfMesaGameplayM3Checkpoints& conf,
                                                     std::uint32_t ab_test_proto_id)
    : MesaGameplayM3(mesa), gameplay_props(conf, mesa.hub.ab_testing, ab_test_proto_id) {
  related_sequences = FindSequences(conf.level_sequences);
  RequireRewards(conf.level_rewards);
  for (const ConfABParamProtoId& variant : conf.ab_params.level_rewards) RequireRewards(variant.value);
}

// RequireRewards is asked at the start: without steps there is no way to follow.
void MesaGameplayM3Checkpoints::RequireRewards(std::uint32_t id) const {
  if (mesa.hub.configs.Get<ConfMesaM3CheckpointsRewards>(id).rewards.empty())
    throw Error("A journey has no steps: " + std::to_string(id));
}

const std::vector<ConfMesaM3CheckpointsReward>& MesaGameplayM3Checkpoints::GetRewards() const {
  return mesa.hub.configs.Get<ConfMesaM3CheckpointsRewards>(gameplay_props.level_rewards_proto_id()).rewards;
}

std::int64_t MesaGameplayM3Checkpoints::GetLivesAmount() const {
  return mesa.hub.inventory.GetTotalAmount(gameplay_props.conf.lives_currency);
}

bool MesaGameplayM3Checkpoints::IsLevelSequenceRelevant(std::uint32_t sequence_id) const {
  return std::ranges::find(related_sequences, sequence_id, &LevelSequence::id) != related_sequences.end();
}

// The list must be in ascending order, for the search stops at the first checkpoint beyond
// progress and takes the one before it. With checkpoints 3, 6 and 9, progress 3 or 4 finds 6 at
// place 1 and returns {3, 0}, progress 2 returns {0, -1}, and 9 or more returns {9, 2}.
std::pair<std::int32_t, std::int32_t> MesaGameplayM3Checkpoints::GetCheckpointProgress(std::int32_t progress) const {
  const std::vector<std::int32_t>& checkpoints = GetCheckpoints();
  const auto passed = std::int32_t(std::ranges::find_if(checkpoints, [=](std::int32_t at) { return at > progress; }) -
                                   checkpoints.begin());
  return {passed == 0 ? 0 : checkpoints[std::size_t(passed) - 1], passed - 1};
}

bool MesaGameplayM3Checkpoints::GivesAtTheEnd() const {
  return GetCheckpoints().empty() ||
         gameplay_props.rewards_claim_point() == EnumMesaCheckpointsRewardsClaimPoint::MaxProgressReached;
}

// The end gives under both claim settings. With checkpoints 3 and 6 on a track of 10 that gives at
// each station, 3, 6 and 10 are true and 4 is false.
bool MesaGameplayM3Checkpoints::HandsOutAt(std::int32_t progress) const {
  return progress >= GetProgressMax() || (!GivesAtTheEnd() && std::ranges::count(GetCheckpoints(), progress) > 0);
}

std::string MesaGameplayM3Checkpoints::GetM3LevelStartRewardDescription() const {
  return gameplay_props.rewards_loss_kind() == EnumMesaCheckpointsRewardsLossKind::AnyLoss
             ? L::T("Проходите уровни с первого раза, чтобы собирать сувениры")
             : L::T("Проходите уровни, чтобы собирать сувениры");
}

// Clearing the masks lets all steps bring their rewards again. Lives are set directly and not
// through RestoreMaxLives, so the refill is tracked as a reset and queues no
// MesaUIEventM3LivesChanged.
void MesaGameplayM3Checkpoints::Reset() {
  current_progress = 0;
  failed_levels_mask = complete_levels_mask = applied_rewards_mask = 0;
  GameAnalytics::SafeguardTracking(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa), [this] {
    mesa.hub.inventory.SetTotalAmount(gameplay_props.conf.lives_currency, GetLivesMaxAmount());
  });
}

// Tick finds no tickets only where an update has put others in their place: who loses the last one gets new ones at
// once.
void MesaGameplayM3Checkpoints::Tick() {
  if (GetLivesAmount() == 0) RestoreMaxLives();
}

// No victory comes before the first step to report it as reached, so the start of a session does;
// TrackVictory reports the later ones.
void MesaGameplayM3Checkpoints::OnSessionStart(const M3GameSession&) {
  if (current_progress == 0) TrackStageReached(0);
}

// A step with a mark in either mask isn't reported again when it is replayed. The number sent
// comes from current_progress, so step must be the present one, as it is for both callers.
void MesaGameplayM3Checkpoints::TrackStageReached(std::int32_t step) {
  if (!IsStepFailed(step) && !IsStepComplete(step))
    mesa.funnel.Track(EnumMesaFunnelEvent::StageReached, current_progress + 1);
}

void MesaGameplayM3Checkpoints::TrackVictory() {
  if (current_progress >= GetProgressMax()) return;
  // From here step is the place just won, and current_progress is both the count of steps made and
  // the next place. A win at place 2 gives progress 3: StageComplete gets 3, StageReached gets 4,
  // and CompleteStep sets bit 2.
  const std::int32_t step = current_progress++;
  TrackStageReached(current_progress);
  mesa.funnel.Track(EnumMesaFunnelEvent::StageComplete, current_progress, true);
  mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, step, current_progress);
  if (!IsStepComplete(step)) CompleteStep(step);

  // A checkpoint is reached when the start of the stretch changes: with checkpoints 3 and 6, going
  // from 2 to 3 moves it from 0 to 3. The end of the track bypasses OnCheckpoint, so rewards are
  // queued there under either claim setting, without a refill of lives.
  const std::int32_t station = GetCheckpointProgress(current_progress).first;
  if (current_progress == GetProgressMax())
    OweRewardsUpTo(current_progress);
  else if (GetCheckpointProgress(step).first < station)
    OnCheckpoint(station);
}

// OweRewardsUpTo begins with the first step: an update may have moved the stations, and what was gained between them is
// still to be handed out.
void MesaGameplayM3Checkpoints::OweRewardsUpTo(std::int32_t step) {
  mesa.hub.ui_events.Add<MesaUIEventApplyCumulativeRewards>(mesa, 1, step);
}

void MesaGameplayM3Checkpoints::CompleteStep(std::int32_t step) {
  Set(complete_levels_mask, step);
  if (IsStepFailed(step)) {
    mesa.funnel.Track(EnumMesaFunnelEvent::StageCompleteWithoutReward, step + 1);
  } else {
    mesa.hub.ui_events.Add<MesaUIEventMilestoneReached>(mesa, step, step);
    mesa.funnel.Track(EnumMesaFunnelEvent::StageCompleteWithReward, step + 1);
  }
}

void MesaGameplayM3Checkpoints::OnCheckpoint(std::int32_t station) {
  if (gameplay_props.lives_recovery_kind() == EnumMesaCheckpointsLivesRecoveryKind::EveryCheckpointReached)
    RestoreMaxLives();
  if (gameplay_props.rewards_claim_point() == EnumMesaCheckpointsRewardsClaimPoint::EveryCheckpointReached)
    OweRewardsUpTo(station);
}

void MesaGameplayM3Checkpoints::TrackLoss() {
  const std::int32_t step = current_progress;
  if (step >= GetProgressMax()) return;
  mesa.funnel.Track(EnumMesaFunnelEvent::StageFailed, step + 1, true);
  // Only AnyLoss takes a step's reward, and only before its first win. Once the complete bit is
  // set, losing a replay leaves the reward alone, even if it is still owed.
  if (gameplay_props.rewards_loss_kind() == EnumMesaCheckpointsRewardsLossKind::AnyLoss && !IsStepComplete(step) &&
      !IsStepFailed(step)) {
    Set(failed_levels_mask, step);
    mesa.hub.ui_events.Add<MesaUIEventStepFailed>(mesa, step, step);
  }
  SpendLive();
  if (GetLivesAmount() != 0) return;
  RollbackToCheckpoint();
  RestoreMaxLives();
}

// RollbackToCheckpoint leaves the player what was won; it only has to be played again.
void MesaGameplayM3Checkpoints::RollbackToCheckpoint() {
  // Sent before the progress changes, so that the funnel gets the stage that was lost and not the
  // one to which the player returns.
  mesa.funnel.Track(EnumMesaFunnelEvent::StageFailedWithRollback, current_progress + 1);
  const std::int32_t was = std::exchange(current_progress, GetCheckpointProgress(current_progress).first);
  if (was != current_progress) mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, was, current_progress);
}

void MesaGameplayM3Checkpoints::SpendLive() {
  const std::int64_t was = GetLivesAmount();
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaSpendLive>(mesa));
  mesa.hub.inventory.Spend(gameplay_props.conf.lives_currency, 1);
  GameAnalytics::EventCommit();
  TellOfLives(was);
}

void MesaGameplayM3Checkpoints::RestoreMaxLives() {
  const std::int64_t was = GetLivesAmount();
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaRestoreLives>(mesa));
  mesa.hub.inventory.SetTotalAmount(gameplay_props.conf.lives_currency, GetLivesMaxAmount());
  GameAnalytics::EventCommit();
  TellOfLives(was);
}

void MesaGameplayM3Checkpoints::TellOfLives(std::int64_t was) {
  if (GetLivesAmount() != was) mesa.hub.ui_events.Add<MesaUIEventM3LivesChanged>(mesa, was, GetLivesAmount());
}

SettledItems MesaGameplayM3Checkpoints::GetReward(std::int32_t step) const {
  return Inventory::OpenBoosterBoxIfExists(GetRewards().at(std::size_t(step)).reward, mesa.hub.configs);
}

bool MesaGameplayM3Checkpoints::CanBringSouvenir(std::int32_t step) const {
  return !IsStepComplete(step) && !IsStepFailed(step) && !GetReward(step).empty();
}

SettledItems MesaGameplayM3Checkpoints::GetFinalReward() const {
  return Inventory::OpenBoosterBoxIfExists(gameplay_props.conf.final_rewards, mesa.hub.configs);
}

// FindOwedSteps goes by places in the list: the ids of its rows have a gap where an update has removed one.
std::vector<std::size_t> MesaGameplayM3Checkpoints::FindOwedSteps(std::int32_t first, std::int32_t last) const {
  std::vector<std::size_t> steps;
  for (std::int32_t step = std::max(first, 1) - 1; step < std::min(last, GetProgressMax()); ++step)
    if (IsRewardClaimed(step) && !IsRewardApplied(step)) steps.push_back(std::size_t(step));
  return steps;
}

SettledItems MesaGameplayM3Checkpoints::PickCumulativeRewards(std::int32_t first, std::int32_t last) const {
  SettledItems rewards;
  for (const std::size_t step : FindOwedSteps(first, last)) {
    const SettledItems reward = GetReward(std::int32_t(step));
    rewards.insert(rewards.end(), reward.begin(), reward.end());
  }
  return rewards;
}

// EndsTheWay tells whether this hand-out brings the final reward: it is the last one of a completed way. The step at
// which it ends doesn't tell, for an update may have shortened the way to the end of an earlier hand-out.
bool MesaGameplayM3Checkpoints::EndsTheWay(const MesaUIEventApplyCumulativeRewards& uie) const {
  const bool is_complete = mesa.state == EnumMesaState::FinishedComplete || current_progress >= GetProgressMax();
  const auto owed = mesa.hub.ui_events.SelectAll<MesaUIEventApplyCumulativeRewards>(mesa);
  // Of several waiting hand-outs only the last one brings the final reward, so it doesn't come
  // with each of them.
  return is_complete && !owed.empty() && owed.back()->id == uie.id;
}

SettledItems MesaGameplayM3Checkpoints::PickHandOut(const MesaUIEventApplyCumulativeRewards& uie) const {
  SettledItems rewards = PickCumulativeRewards(uie.start_reward_index(), uie.end_reward_index());
  if (EndsTheWay(uie)) std::ranges::copy(GetFinalReward(), std::back_inserter(rewards));
  return rewards;
}

// HandOut settles all rewards before it gives the first, as PickHandOut has done for the window.
void MesaGameplayM3Checkpoints::HandOut(const MesaUIEventApplyCumulativeRewards& uie) {
  if (!mesa.hub.ui_events.IsValidEvent(uie)) return;
  // Asked before Complete, because the answer rests on this event being the last one waiting in
  // ui_events.
  const bool ends_the_way = EndsTheWay(uie);
  const SettledItems final_reward = GetFinalReward();
  ApplyCumulativeRewardsToPlayer(uie.start_reward_index(), uie.end_reward_index());
  if (ends_the_way) ApplyFinalRewardToPlayer(final_reward);
  mesa.hub.ui_events.Complete(uie);
}

void MesaGameplayM3Checkpoints::ApplyCumulativeRewardsToPlayer(std::int32_t first, std::int32_t last) {
  std::vector<std::pair<std::int32_t, SettledItems>> rewards;
  for (const std::size_t step : FindOwedSteps(first, last))
    rewards.emplace_back(std::int32_t(step), GetReward(std::int32_t(step)));
  for (const auto& [step, reward] : rewards) {
    auto event = GameAnalytics::MakeEventMesa<EventMesaMilestone>(mesa);
    event.milestone_nubmer = step + 1;
    GameAnalytics::EventBegin(event);
    mesa.hub.inventory.Add(reward);
    // Set next to Add, within the same event, so that a later hand-out whose range overlaps this
    // one passes over the step.
    Set(applied_rewards_mask, step);
    GameAnalytics::EventCommit();
  }
}

// Unlike the rewards of the steps, this one leaves no bit in a mask: HandOut's check of the event
// is what keeps it from being given twice.
void MesaGameplayM3Checkpoints::ApplyFinalRewardToPlayer(const SettledItems& reward) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEventMesa<EventMesaMilestone>(mesa));
  mesa.hub.inventory.Add(reward);
  GameAnalytics::EventCommit();
}

// The names in the row differ from the fields: levels_mask holds the failed steps and
// milestones_mask the completed ones. If Load mixed them up, lost steps would count as won.
void MesaGameplayM3Checkpoints::Save(DataMesaState& row) const {
  row.current_progress = current_progress;
  row.levels_mask = failed_levels_mask;
  row.milestones_mask = complete_levels_mask;
  row.applied_milestones_mask = applied_rewards_mask;
}

void MesaGameplayM3Checkpoints::Load(const DataMesaState& row) {
  // Progress and masks must be in place before the check below, since HasArrived works out from
  // them what is still owed. In an active mesa, a saved progress of 10 on a track that now has 8
  // steps becomes 7, so the next victory reaches 8 and queues the hand-out.
  current_progress = std::int32_t(row.current_progress);
  failed_levels_mask = row.levels_mask;
  complete_levels_mask = row.milestones_mask;
  applied_rewards_mask = row.applied_milestones_mask;
  // An update may have shortened the way. Its last step is still to be made, for that brings what was won.
  if (mesa.IsActive() && current_progress >= GetProgressMax() && !HasArrived())
    current_progress = std::max(GetProgressMax() - 1, 0);
  // The final reward comes with the last hand-out of a way that was completed, however long the way is by now.
  const auto owed = mesa.hub.ui_events.SelectAll<MesaUIEventApplyCumulativeRewards>(mesa);
  if (mesa.state == EnumMesaState::FinishedComplete && !owed.empty()) owed.back()->arg2 = GetProgressMax();
}

// HasArrived goes by the track's own last step: then what was won is handed out, or about to be.
bool MesaGameplayM3Checkpoints::HasArrived() const {
  // At the end with rewards owed but no hand-out waiting this is false, and Load moves an active
  // player back one step so that a victory can queue it.
  return current_progress == GetProgressMax() && (mesa.hub.ui_events.Has<MesaUIEventApplyCumulativeRewards>(mesa) ||
                                                  PickCumulativeRewards(1, current_progress).empty());
}

}  // namespace game
