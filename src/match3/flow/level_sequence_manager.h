// LevelSequenceManager owns the player's level sequences and knows which is the main one: that of the story, or the
// variant that a test gives the player.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "analytics/ab/audience_tagging.h"
#include "analytics/ab_testing.h"
#include "engine/base/event.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence.h"
#include "save/persistent.h"

namespace game {

class IRemoteSwitch;
class M3LevelTestingSystem;

class LevelSequenceManager : public IPersistent, public IABTestAudienceTagSource {
 public:
  using TimeGetter = std::function<std::uint32_t()>;

  LevelSequenceManager(Configs& configs, TimeGetter time_getter, ABTesting& ab_testing, IRemoteSwitch& remote_switch);

  // The levels of the story. After the save was loaded.
  void Setup(std::uint32_t levels_spec_id);
  void Setup(const ProtoM3LevelsSpec& spec);
  void Refresh();
  void SetMainSequenceABTest(std::optional<ABTesting::ABTest> test) { main_sequence_ab_test = std::move(test); }
  void SetTestingSystem(M3LevelTestingSystem* system) { testing_system = system; }
  void SetBonusLevels(std::unique_ptr<BonusLevels> levels) { bonus_levels = std::move(levels); }
  BonusLevels* GetBonusLevels() const { return bonus_levels.get(); }
  void SetSwitch(IRemoteSwitch& remote);
  void ResetSwitch() { switch_sync = {}; }
  void Reset() { ResetSwitch(); }

  LevelSequence* GetMainSequence();  // null before there are levels
  LevelSequence* FindMainSequence() const { return FindById(main_sequence_id); }
  bool HasMainSequence() const { return FindMainSequence() != nullptr; }
  std::uint32_t GetCurrentLevelNumber();  // in the main sequence; 1 without one
  LevelSequence* FindById(std::uint32_t id) const;
  LevelSequence& GetSequenceById(std::uint32_t id);  // made when there is none
  LevelSequence* GetMostRelevantPlaytestSequence() const;
  std::int32_t GetMaxLevelsUnlocked(const ProtoLevelSequence& conf) const;  // -1: all

  EnumM3SeqABTestAudienceTag ABAudienceGetTag() const override { return main_sequence_audience; }
  std::string ABAudienceGetTestId() const override { return main_sequence_ab_test ? main_sequence_ab_test->strid : ""; }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  M3LevelTestingSystem* testing_system = nullptr;
  std::unique_ptr<BonusLevels> bonus_levels;
  std::optional<ABTesting::ABTest> main_sequence_ab_test;

 private:
  LevelSequence& CreateSequence(std::uint32_t id);
  bool IsMainLevelPlayed() const;
  void UpdateMainSequenceFromSpec(const ProtoM3LevelsSpec& spec);
  void OnRemoteSwitchRefreshed();

  std::vector<std::unique_ptr<LevelSequence>> all_sequences;
  Configs& configs;
  const TimeGetter time_getter;
  std::uint32_t main_sequence_id = 0;
  DataLevelState main_place;            // in the last main sequence, whose record may be gone by now
  std::vector<DataLevelState> unknown;  // the places in other sequences that the content lacks; they may come back
  EnumM3SeqABTestAudienceTag main_sequence_audience = EnumM3SeqABTestAudienceTag::None;
  const ProtoM3LevelsSpec* levels_spec = nullptr;
  ABTesting& ab_testing;
  IRemoteSwitch* remote_switch = nullptr;
  Subscription switch_sync;
};

}  // namespace game
