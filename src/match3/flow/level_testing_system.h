// Puts new levels in the place of known ones for some players, to learn how hard they are.
#pragma once

#include <cstdint>
#include <functional>

#include "core/owned.h"
#include "engine/base/engine_ns.h"

namespace game {

class Configs;
class LevelSequence;
class M3LevelTestingSystemAPI;
class Limits;
struct DataGame;

class M3LevelTestingSystem {
 public:
  M3LevelTestingSystem(Configs&, Limits&, std::function<std::uint32_t()>, Owned<M3LevelTestingSystemAPI> api)
      : api(std::move(api)) {}
  void RefreshConfigs() {}  // stub: levels that are tested on some players
  void Sync() {}            // stub: asks the servers
  void LoadFromLocal() {}   // stub: kept in the preferences
  void SaveToLocal() {}     // stub: the same

  void Setup(LevelSequence& /*main*/) {}                                     // stub: whose levels may be replaced
  void CheckLevelMechanics() {}                                              // stub: which mechanics the player knows
  void NextLevel(LevelSequence&, std::uint32_t /*level*/) {}                 // stub: chooses a test for the new level
  std::uint32_t FindTestLevel(std::uint32_t /*level*/) const { return 0; }   // stub: what replaces it; 0: nothing
  std::uint32_t GetLevelNumber(std::uint32_t /*level*/) const { return 0; }  // stub: of the test level
  bool SawTutorial(std::uint32_t /*tutorial*/) const { return false; }       // stub: on a test level
  std::uint32_t GetSequenceId() const { return 0; }                          // stub: that the test levels lie in
  void Load(const DataGame&) {}                                              // stub: the replacements
  void Save(DataGame&) const {}                                              // stub: the same

 private:
  Owned<M3LevelTestingSystemAPI> api;
};

}  // namespace game
