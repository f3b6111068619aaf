#include "minievents/gameplay/mesa_gameplay_m3_accumulation.h"

#include <algorithm>
#include <iterator>

#include "analytics/game_analytics.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "records/analytics/progress_events.h"
#include "records/events/kinds_enums.h"
#include "records/match3/sequences.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"

namespace game {
namespace {

constexpr std::uint32_t SECOND_HOROSCOPE_SEQUENCE = 221454860;

std::int64_t Bit(std::int32_t number) {
  return std::int64_t{1} << number;
}

bool HasLevels(const ConfM3LevelSequenceWithCondition& choice, Configs& configs) {
  const auto* const sequence = configs.Find<ProtoLevelSequence>(choice.id);
  return sequence && !sequence->levels.empty();
}

}  // namespace

MesaGameplayM3Accumulation::MesaGameplayM3Accumulation(MesaBase& mesa, const ConfMesaGameplayM3Accumulation& conf)
    : MesaGameplayM3(mesa), conf(conf) {
  // Conditions wait until the game is loaded: they may ask about what is made later, such as the other mini-events.
  const auto known = std::ranges::find_if(conf.level_sequences,
                                          [&](const auto& choice) { return HasLevels(choice, mesa.hub.configs); });
  SetLevelSequence(known == conf.level_sequences.end() ? conf.level_sequences.at(0).id : known->id);
}

const ConfM3LevelSequenceWithCondition* MesaGameplayM3Accumulation::FindLevelSequence() const {
  const auto found = std::ranges::find_if(conf.level_sequences, [this](const ConfM3LevelSequenceWithCondition& choice) {
    return HasLevels(choice, mesa.hub.configs) && CheckVEXACondition(choice.condition);
  });
  return found == conf.level_sequences.end() ? nullptr : &*found;
}

// UpdateLevelSequence takes any sequence when there is none for the player: the event doesn't begin then.
void MesaGameplayM3Accumulation::UpdateLevelSequence() {
  const ConfM3LevelSequenceWithCondition* const found = FindLevelSequence();
  SetLevelSequence(found ? found->id : conf.level_sequences.at(0).id);
}

void MesaGameplayM3Accumulation::SetLevelSequence(std::uint32_t id) {
  level_sequence_ = &mesa.hub.levels.GetSequenceById(id);
  level_changes = level_sequence_->OnLevelChange.Subscribe([this](std::int32_t prev, std::int32_t cur) {
    if (mesa.IsActive()) mesa.hub.ui_events.Add<MesaUIEventProgressChanged>(mesa, prev, cur);
  });
}

bool MesaGameplayM3Accumulation::IsLevelSequenceRelevant(std::uint32_t sequence_id) const {
  return level_sequence_->id == sequence_id;
}

std::int32_t MesaGameplayM3Accumulation::GetProgressMax() const {
  return level_sequence_->GetLevelsCount();
}
std::int32_t MesaGameplayM3Accumulation::GetProgressCurrent() const {
  return level_sequence_->GetCurrentLevelIndex();
}

std::int32_t MesaGameplayM3Accumulation::GetDisposableLevelIndex(std::int32_t number) const {
  const auto found = std::ranges::find(conf.disposable_levels, number);
  return found == conf.disposable_levels.end() ? -1 : std::int32_t(found - conf.disposable_levels.begin());
}

bool MesaGameplayM3Accumulation::IsLevelDisposable(const M3ConfLevel& level) const {
  for (std::int32_t i = 0; i < level_sequence_->GetLevelsCount(); ++i)
    if (level_sequence_->GetAt(i).level == level.id) return IsLevelDisposable(i + 1);
  return false;
}

bool MesaGameplayM3Accumulation::IsLevelWon(std::int32_t number) const {
  return !IsLevelDisposable(number) || (won_levels & Bit(number)) != 0;
}

SettledItems MesaGameplayM3Accumulation::GetFirstLevelReward(std::int32_t number) const {
  const auto found = std::ranges::find(conf.level_rewards, number, &ConfMesaM3AccumulationLevelReward::id);
  if (found == conf.level_rewards.end()) return {};
  return Inventory::OpenBoosterBoxIfExists({GetAvailableItem(found->reward)}, mesa.hub.configs);
}

std::int32_t MesaGameplayM3Accumulation::GetCollectedRewardsAmount(std::int32_t progress) const {
  return std::int32_t(std::ranges::count_if(conf.level_rewards, [&](const ConfMesaM3AccumulationLevelReward& row) {
    return row.id <= progress && IsLevelWon(row.id);
  }));
}

SettledItems MesaGameplayM3Accumulation::GetSummaryCollectedRewards() const {
  SettledItems rewards;
  for (const ConfMesaM3AccumulationLevelReward& row : conf.level_rewards)
    if (row.id <= GetProgressCurrent() && IsLevelWon(row.id))
      std::ranges::copy(GetFirstLevelReward(row.id), std::back_inserter(rewards));
  return Collapse(rewards);
}

bool MesaGameplayM3Accumulation::IsFinalRewardAvailable(std::int32_t progress) const {
  return !conf.final_rewards.empty() && std::ranges::all_of(conf.disposable_levels, [&](std::int32_t number) {
    return number > progress || IsLevelWon(number);
  });
}

bool MesaGameplayM3Accumulation::IsWonFinalReward() const {
  return GetProgressCurrent() >= GetProgressMax() && IsFinalRewardAvailable(GetProgressMax());
}

std::int64_t MesaGameplayM3Accumulation::GetLevelSequenceIndex() const {
  return mesa.hub.inventory.GetTotalAmount(conf.level_sequences_index);
}

void MesaGameplayM3Accumulation::IncLevelSequenceIndexIfNeed() {
  if (GetProgressCurrent() <= 0) return;
  GameAnalytics::EventBegin<EventIncLevelSequenceIndex>();
  mesa.hub.inventory.Add(conf.level_sequences_index, 1);
  GameAnalytics::EventCommit();
}

void MesaGameplayM3Accumulation::Reset() {
  level_sequence_->SetCurrentLevelIndex(0);
  won_levels = 0;
  GameAnalytics::Event(GameAnalytics::MakeEventMesa<EventMesaReset>(mesa));
}

void MesaGameplayM3Accumulation::OnSessionStart(const M3GameSession& session) {
  mesa.funnel.Track(EnumMesaFunnelEvent::StageReached, std::int32_t(session.level_number));
}

// The sequence has gone on already: its present index is the number of the level just won.
void MesaGameplayM3Accumulation::TrackVictory() {
  const std::int32_t number = GetProgressCurrent();
  won_levels |= Bit(number);
  mesa.funnel.Track(EnumMesaFunnelEvent::StageComplete, number);
}

// There is no second try, so the run goes on with the next level.
void MesaGameplayM3Accumulation::TrackLoss() {
  const std::int32_t index = GetProgressCurrent();
  if (!IsLevelDisposable(index + 1)) return;
  level_sequence_->SetCurrentLevelIndex(index + 1);
  mesa.funnel.Track(EnumMesaFunnelEvent::StageFailed, index);
}

// Save keeps the levels by their numbers, since an update may change which can be tried only once. Earlier versions
// know these alone, by their places in the list.
void MesaGameplayM3Accumulation::Save(DataMesaState& row) const {
  row.applied_milestones_mask = won_levels;
  for (std::size_t i = 0; i < conf.disposable_levels.size(); ++i)
    if (IsLevelWon(conf.disposable_levels[i])) row.levels_mask |= std::int64_t{1} << i;
  row.level_sequence_id = level_sequence_->id;
}

void MesaGameplayM3Accumulation::Load(const DataMesaState& row) {
  won_levels = row.applied_milestones_mask;
  for (std::size_t i = 0; row.applied_milestones_mask == 0 && i < conf.disposable_levels.size(); ++i)
    if ((row.levels_mask & std::int64_t{1} << i) != 0) won_levels |= Bit(conf.disposable_levels[i]);
  if (mesa.hub.configs.Find<ProtoLevelSequence>(row.level_sequence_id))  // it may have gone with an update
    SetLevelSequence(row.level_sequence_id);
  else
    UpdateLevelSequence();
  Migration();
}

// Players of the first horoscope finished it before runs were counted.
void MesaGameplayM3Accumulation::Migration() {
  const bool is_over = mesa.state == EnumMesaState::FinishedComplete || mesa.state == EnumMesaState::FinishedIgnored;
  if (EnumMesaType(mesa.id) != EnumMesaType::Horoscope01Aries22 || !is_over || GetLevelSequenceIndex() != 0) return;
  IncLevelSequenceIndexIfNeed();
  SetLevelSequence(SECOND_HOROSCOPE_SEQUENCE);
}

void MesaGameplayM3Accumulation::Dispose() {
  level_changes = {};
  MesaGameplayM3::Dispose();
}

}  // namespace game
