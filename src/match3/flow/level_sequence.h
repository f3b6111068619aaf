// LevelSequence is an ordered list of levels that the player plays one after another, and the player's place in it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/base/event.h"
#include "match3/flow/level_conductor.h"
#include "match3/flow/level_economics.h"
#include "match3/flow/levels_iterator.h"
#include "records/analytics/ab_tests_enums.h"
#include "records/analytics/level_events.h"
#include "records/save/levels.h"

namespace game {

class ABTesting;
class Configs;
class M3GameSession;
class M3LevelTestingSystem;

class LevelSequence {
 public:
  using TimeGetter = std::function<std::uint32_t()>;
  static constexpr std::uint32_t STARTED_AS_MAIN = 2;  // the saved state of the main sequence; 1 is that of others

  LevelSequence(Configs& configs, std::uint32_t sequence_id, const ABTesting* ab_testing = nullptr);
  LevelSequence(Configs& configs, const ProtoLevelSequence& conf, const ABTesting* ab_testing = nullptr);
  LevelSequence(const LevelSequence&) = delete;

  std::string ShortAlias() const;

  // The player's place
  std::int32_t GetCurrentLevelIndex();
  std::int32_t GetCurrentLevelIndexSafe();  // past the end: the last level
  void SetCurrentLevelIndex(std::int32_t i);
  void SetLevel(std::int32_t index);
  void NextLevel();
  std::uint32_t GetLevelNumber() { return std::uint32_t(GetCurrentLevelIndex()) + 1; }
  std::int32_t GetLevelsCount() { return iterator->GetCount(); }
  bool IsComplete() { return GetCurrentLevelIndex() >= GetLevelsCount(); }
  bool IsCycled() const { return conf->cycle_through_levels; }
  bool CanReplaceSeveralLevelsInRow(std::int32_t amount);

  // Levels
  const ConfM3LevelSequenceEntry& GetAt(std::int32_t index) { return iterator->GetAt(index); }
  std::uint32_t GetLevelIdAt(std::int32_t index);
  std::int32_t IndexOfLevelId(std::uint32_t level_id);  // -1 when it is none of them
  const M3ConfLevel* GetCurrentLevel();
  std::uint32_t GetCurrentLevelId();
  std::uint32_t GetOriginalCurrentLevelId() { return GetLevelIdAt(GetCurrentLevelIndexSafe()); }
  std::uint32_t GetCurrentLevelNum() { return GetAt(GetCurrentLevelIndexSafe()).id; }  // as players see it
  ItemAmount GetCurrentLevelLivesCost();

  // Attempts. A level may be revised; those of its present form are counted apart.
  std::uint32_t GetCurrentLevelAttempt() const { return current_level_attempt; }  // losses
  void SetCurrentLevelAttempt(std::uint32_t attempt) { current_level_attempt = attempt; }
  std::uint32_t GetCurrentLevelRevAttempt() const { return current_level_rev_attempt; }
  void SetCurrentLevelRevAttempt(std::uint32_t attempt) { current_level_rev_attempt = attempt; }
  void IncCurrentLevelAttempt() { ++current_level_attempt, ++current_level_rev_attempt; }
  std::uint32_t GetLossStreak() const { return loss_streak; }
  void IncLossStreak() { ++loss_streak; }
  void ResetLossStreak() { loss_streak = 0; }
  std::uint32_t GetCurrentLevelStartStamp() const { return current_level_start_stamp; }  // 0: not yet begun
  void SetCurrentLevelStartStamp(std::uint32_t stamp) { current_level_start_stamp = stamp; }
  std::uint32_t GetCurrentLevelRevStartStamp() const { return current_level_rev_start_stamp; }
  void SetCurrentLevelRevStartStamp(std::uint32_t stamp) { current_level_rev_start_stamp = stamp; }

  // Purpose, testing, time range and levels
  void SetMain(bool main) { is_main = main; }
  void SetupBonus() { is_bonus = true; }
  void SetupPlaytest(bool playtest) { is_playtest = playtest; }
  void SetTestingSystem(M3LevelTestingSystem* system) { testing_system = system; }
  M3LevelTestingSystem* GetTestingSystem() const { return testing_system; }
  void SetTimeGetter(TimeGetter getter) { time_getter = std::move(getter); }
  void SetTimeRange(std::uint32_t from, std::uint32_t to, TimeGetter getter);
  bool TimeIsInRange() const;
  std::uint32_t GetCurrentTime() const { return time_getter ? time_getter() : 0; }
  void SetLevelsIterator(std::unique_ptr<ILevelsIterator> levels);
  ILevelsIterator& levels() const { return *iterator; }

  // Reports: Begin makes a result and Commit sends it, so that what is gained or paid lies between.
  void ReportLevelStart(std::int32_t seed);
  void ReportLevelWonBegin(const M3GameSession& session) { ReportResultBegin(session, true); }
  void ReportLevelWonCommit();
  void ReportLevelLostBegin(const M3GameSession& session) { ReportResultBegin(session, false); }
  void ReportLevelLostCommit();
  AnalyticsM3Level GetCurrentLevelProfile();
  AnalyticsM3Level GetCurrentRealLevelProfile();  // of the level that a test has put there
  // The seed that an attempt must have had: one of the level's own.
  static std::int32_t CheckLevelSeed(const M3ConfLevel* level, std::int32_t seed, std::int32_t session_seed);

  // The CanBeUsed functions tell whether the sequence's levels count for the feature.
  bool CanBeUsedInGvnt() const { return conf->used_in_gvnt; }
  bool CanBeUsedInTmnt() const { return conf->used_in_tmnt; }
  bool CanBeUsedInRainbowRush() const { return conf->used_in_rainbow_rush; }
  bool CanBeUsedInRegatta() const { return conf->used_in_regatta; }
  bool CanBeUsedInBattlePass() const { return conf->used_in_battle_pass; }
  bool CountsForGlobalQuests() const { return CanBeUsedInBattlePass() || CanBeUsedInGvnt(); }
  bool CanBeUsedInDerby() const { return conf->used_in_derby; }
  bool CanBeUsedInWinStreak() const { return conf->used_in_win_streak; }
  bool CanUseStartingBoosters() const { return conf->used_starting_boosters; }
  bool CanUseBurningBoosters() const { return conf->used_burning_boosters; }

  void Load(const DataLevelState& row);  // the streak of losses and all that belongs to a revision begin anew
  DataLevelState Save();

  Configs& configs;
  const ProtoLevelSequence* const conf;
  const std::uint32_t id;
  bool is_playtest = false, is_main = false, is_bonus = false;
  const M3LevelEconomics economics;
  M3LevelConductor conductor;
  std::uint32_t time_range_min = 0, time_range_max = 0;  // when a playtest is offered; without a maximum it never ends
  std::int32_t last_seed = 0;
  bool has_started = false;
  Event<std::int32_t, std::int32_t> OnLevelChange;  // from, to
  EnumM3SeqABTestAudienceTag audience_tag = EnumM3SeqABTestAudienceTag::None;

 private:
  void ReportResultBegin(const M3GameSession& session, bool is_won);

  M3LevelTestingSystem* testing_system = nullptr;
  std::unique_ptr<ILevelsIterator> iterator;
  TimeGetter time_getter;
  std::int32_t current_level_index = 0;
  std::uint32_t current_level_attempt = 0;
  std::uint32_t loss_streak = 0;
  std::uint32_t last_level_rev = 0;
  std::uint32_t current_level_rev_attempt = 0;
  std::uint32_t current_level_rev_start_stamp = 0;
  std::uint32_t current_level_start_stamp = 0;
  const ABTesting* const ab_testing;
};

}  // namespace game
