#include "match3/flow/level_sequence.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "match3/flow/level_testing_system.h"
#include "match3/session/game_session.h"
#include "records/match3/levels.h"
#include "save/configs.h"

namespace game {

LevelSequence::LevelSequence(Configs& configs, std::uint32_t sequence_id, const ABTesting* ab_testing)
    : LevelSequence(configs, configs.Get<ProtoLevelSequence>(sequence_id), ab_testing) {}

LevelSequence::LevelSequence(Configs& configs, const ProtoLevelSequence& conf, const ABTesting* ab_testing)
    : configs(configs),
      conf(&conf),
      id(conf.id),
      economics(conf, ab_testing, configs.Find<ProtoM3ContinueSpec>(conf.continue_offers)),
      conductor(configs, [this] { return GetLevelNumber(); }),
      ab_testing(ab_testing) {
  SetLevelsIterator(std::make_unique<DefaultLevelsIterator>());
}

std::string LevelSequence::ShortAlias() const {
  return conf->strid.substr(conf->strid.rfind('/') + 1);
}

void LevelSequence::SetLevelsIterator(std::unique_ptr<ILevelsIterator> levels) {
  iterator = std::move(levels);
  iterator->Init(*conf);
}

std::int32_t LevelSequence::GetCurrentLevelIndex() {
  if (IsCycled() && current_level_index >= GetLevelsCount()) SetCurrentLevelIndex(0);
  return current_level_index;
}

std::int32_t LevelSequence::GetCurrentLevelIndexSafe() {
  return std::min(GetCurrentLevelIndex(), GetLevelsCount() - 1);
}

void LevelSequence::SetCurrentLevelIndex(std::int32_t i) {
  const std::int32_t previous = std::exchange(current_level_index, i);
  if (previous == i) return;
  current_level_rev_attempt = current_level_rev_start_stamp = current_level_start_stamp = 0;
  current_level_attempt = loss_streak = 0;
  OnLevelChange(previous, i);
}

void LevelSequence::SetLevel(std::int32_t index) {
  SetCurrentLevelIndex(IsCycled() && index >= GetLevelsCount() ? 0 : index);
}

void LevelSequence::NextLevel() {
  SetLevel(GetCurrentLevelIndex() + 1);
  if (testing_system) testing_system->NextLevel(*this, GetOriginalCurrentLevelId());
}

// Levels that teach something stay where they are.
bool LevelSequence::CanReplaceSeveralLevelsInRow(std::int32_t amount) {
  if (IsCycled()) return true;
  const std::int32_t from = GetCurrentLevelIndex(), to = std::min(from + amount, GetLevelsCount());
  for (std::int32_t i = from; i < to; ++i) {
    const auto* level = configs.Find<M3ConfLevel>(GetLevelIdAt(i));
    if (level && !level->tutorial.empty()) return false;
  }
  return true;
}

std::uint32_t LevelSequence::GetLevelIdAt(std::int32_t index) {
  return ab_testing ? ab_testing->ResolveM3LevelId(*this, index) : GetAt(index).level;
}

std::int32_t LevelSequence::IndexOfLevelId(std::uint32_t level_id) {
  for (std::int32_t i = 0; i < GetLevelsCount(); ++i)
    if (GetLevelIdAt(i) == level_id) return i;
  return -1;
}

std::uint32_t LevelSequence::GetCurrentLevelId() {
  const std::uint32_t original = GetOriginalCurrentLevelId();
  return testing_system ? testing_system->GetLevelId(original) : original;
}

const M3ConfLevel* LevelSequence::GetCurrentLevel() {
  return configs.Find<M3ConfLevel>(GetCurrentLevelId());
}

// An iterator may mix in levels that the sequence's own list doesn't have: past its end they say what they cost.
ItemAmount LevelSequence::GetCurrentLevelLivesCost() {
  const std::int32_t index = GetCurrentLevelIndex();
  ItemAmount cost = economics.GetLivesCostByIndex(index);
  if (index >= std::ssize(conf->levels) && !IsComplete()) cost.amount = GetAt(index).lives_cost;
  return cost;
}

void LevelSequence::SetTimeRange(std::uint32_t from, std::uint32_t to, TimeGetter getter) {
  time_range_min = from;
  time_range_max = to;
  SetTimeGetter(std::move(getter));
}

bool LevelSequence::TimeIsInRange() const {
  const std::uint32_t now = GetCurrentTime();
  return (time_range_max == 0 || now <= time_range_max) && now >= time_range_min;
}

void LevelSequence::ReportLevelStart(std::int32_t seed) {
  last_seed = seed;
  if (current_level_start_stamp == 0) current_level_start_stamp = GetCurrentTime();
  const M3ConfLevel* level = GetCurrentLevel();
  const std::uint32_t revision = level ? level->revision : 0;
  if (revision != last_level_rev || current_level_rev_start_stamp == 0) {
    last_level_rev = revision;
    current_level_rev_attempt = 0;
    current_level_rev_start_stamp = GetCurrentTime();
  }
  GameAnalytics::M3LevelStarted(GetCurrentRealLevelProfile(), seed);
  if (!std::exchange(has_started, true) && is_playtest) GameAnalytics::M3PlaytestStarted(id);
}

AnalyticsM3Level LevelSequence::GetCurrentLevelProfile() {
  const M3ConfLevel* level = GetCurrentLevel();
  AnalyticsM3Level profile;
  profile.id = GetCurrentLevelId();
  profile.num = GetCurrentLevelNum();
  profile.seed = last_seed;
  profile.sequence = id;
  profile.attempt = current_level_attempt + 1;
  profile.revision = level ? level->revision : 0;
  profile.rev_attempt = current_level_rev_attempt + 1;
  profile.rev_start = current_level_rev_start_stamp;
  profile.start = current_level_start_stamp;
  return profile;
}

AnalyticsM3Level LevelSequence::GetCurrentRealLevelProfile() {
  AnalyticsM3Level profile = GetCurrentLevelProfile();
  if (testing_system && testing_system->IsReplacedLevel(GetOriginalCurrentLevelId())) {
    profile.num = testing_system->GetLevelNum(profile.id);
    profile.sequence = testing_system->sequence();
  }
  return profile;
}

std::int32_t LevelSequence::CheckLevelSeed(const M3ConfLevel* level, std::int32_t seed, std::int32_t session_seed) {
  if (!level || level->rseeds.empty()) return seed;
  const auto has = [&](std::int32_t s) { return std::ranges::find(level->rseeds, s) != level->rseeds.end(); };
  if (has(seed)) return seed;
  return has(session_seed) ? session_seed : level->rseeds.front();
}

void LevelSequence::ReportResultBegin(const M3GameSession& session, bool is_won) {
  auto event = GameAnalytics::M3LevelFinishedMake(GetCurrentRealLevelProfile(), is_won, last_seed, &session);
  event.seed = CheckLevelSeed(GetCurrentLevel(), event.seed, session.rseed);
  GameAnalytics::EventBegin(std::move(event));
}

void LevelSequence::ReportLevelWonCommit() {
  GameAnalytics::EventCommit();
  if (is_main && !is_playtest && GetCurrentLevelNum() == 2) GameAnalytics::OnboardingComplete();
}

void LevelSequence::ReportLevelLostCommit() {
  GameAnalytics::EventCommit();
}

void LevelSequence::Load(const DataLevelState& row) {
  current_level_attempt = row.current_level_attempt;
  current_level_start_stamp = row.current_level_start_stamp;
  current_level_index = std::int32_t(std::min<std::uint32_t>(row.current_level_index, INT32_MAX));
  has_started = row.state != 0;
  last_seed = row.last_seed;
}

DataLevelState LevelSequence::Save() {
  DataLevelState row;
  row.level_sequence_proto_id = id;
  row.current_level_index = std::uint32_t(GetCurrentLevelIndex());
  row.current_level_attempt = current_level_attempt;
  row.state = !has_started ? 0 : is_main ? STARTED_AS_MAIN : 1;
  row.last_seed = last_seed;
  row.current_level_start_stamp = current_level_start_stamp;
  return row;
}

}  // namespace game
