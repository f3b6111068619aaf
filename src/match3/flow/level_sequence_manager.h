// Owns the player's level sequences.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>

#include "analytics/ab_testing.h"
#include "engine/engine_ns.h"
#include "match3/flow/bonus_levels.h"
#include "match3/flow/level_sequence.h"

namespace game {

class Configs;
class Limits;

class M3LevelTestingSystem {
 public:
  M3LevelTestingSystem(Configs&, Limits&, std::function<std::uint32_t()>) {}
  void RefreshConfigs() {}  // stub: levels that are tested on some players
  void Sync() {}            // stub: asks the servers
  void LoadFromLocal() {}   // stub: kept in the preferences
  void SaveToLocal() {}     // stub: the same
};

class LevelSequenceManager {
 public:
  LevelSequenceManager() = default;
  LevelSequenceManager(Configs&, std::function<std::uint32_t()>, ABTesting&, IRemoteSwitch&) {}
  virtual ~LevelSequenceManager() = default;

  virtual bool HasMainSequence() const { return false; }               // stub: the story's sequence
  virtual LevelSequence* GetMainSequence() const { return nullptr; }   // stub: the same
  virtual std::uint32_t GetCurrentLevelNumber() const { return 0; }  // stub: the player's place in it
  void Reset() {}                                                      // stub: forgets the player's places

  M3LevelTestingSystem* testing_system = nullptr;
  std::unique_ptr<BonusLevels> bonus_levels;
  std::optional<ABTesting::ABTest> main_sequence_ab_test;
};

}  // namespace game
