// M3LevelTestingSystem puts new levels in the place of main ones for some players, to learn how hard they are.
//
// A test is a chunk of levels, of which one is drawn or all come in a row. A replaced level stays replaced for good.
// The server counts how often each level has been handed out; the device remembers what it last said.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/local/test_levels.h"
#include "records/match3/sequences.h"
#include "records/save/levels.h"
#include "save/local_persistent.h"

namespace game {

class Configs;
class LevelSequence;
class Limits;
struct DataGame;

using M3LevelTestingSystemAPI = FeatureAPI<Settings::LEVEL_TESTING_SYSTEM_GATEWAY>;

class M3LevelTestingSystem : public ILocalPersistent<LevelTestingSystemLocalData> {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "level_testing_system";

  M3LevelTestingSystem(Configs& configs, Limits& limits, std::function<std::uint32_t()> time_getter,
                       std::unique_ptr<ISimpleServerAPI> api);
  ~M3LevelTestingSystem() override;

  void RefreshConfigs();
  void SetupMainLevelSequence(const LevelSequence& main) { SetupM3Mechanics2lvl(main); }
  void SetupM3Mechanics2lvl(const LevelSequence& main);

  // The main sequence has moved on to this level, which may be replaced now.
  void NextLevel(LevelSequence& main, std::uint32_t main_level_id);

  std::uint32_t FindTestLevel(std::uint32_t main_level_id) const;  // 0: it is not replaced
  std::uint32_t GetLevelId(std::uint32_t main_level_id) const;     // the one to play
  bool IsReplacedLevel(std::uint32_t main_level_id) const { return FindTestLevel(main_level_id) != 0; }
  bool SawTutorial(std::uint32_t tutorial_id) const;  // on a test level

  // GetLevelNum gives the number under which a test level is reported.
  std::uint32_t GetLevelNum(std::uint32_t level_id) const;
  std::uint32_t sequence() const { return level_sequence->id; }

  Task<bool> Sync();

  void Load(const DataGame& state);
  void Save(DataGame& state) const;
  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  LevelTestingSystemLocalData GetDataToSave() override;
  void OnLoad(LevelTestingSystemLocalData& data) override { levels = std::move(data.levels); }

  // The levels of `forced_test` come next, whatever the rules say.
  const ConfM3TestingChunk* forced_test = nullptr;
  std::int32_t forced_test_index = -1;  // of the last one placed

 private:
  struct Candidate {
    std::uint32_t test_id, level_id;
  };

  std::optional<Candidate> TakeForcedLevel();
  std::optional<Candidate> TryFindActiveTestMechanic() const;
  std::optional<Candidate> TryFindNewTestLevel(LevelSequence& main);
  std::uint32_t FindNewTestLevel(LevelSequence& main, const ConfM3TestingChunk& chunk, std::uint32_t level_number);
  bool CanBeReplaced(std::uint32_t main_level_id) const;
  bool CheckLevelUsageLimit(std::uint32_t test_id, std::uint32_t level_id) const;
  bool UsedTestLevel(std::uint32_t test_id, std::uint32_t level_id) const;
  bool HasTestLevel(std::uint32_t test_id, std::uint32_t level_id) const;
  std::uint32_t GetMinLevelByMechanics(std::uint32_t level_id);
  static std::uint32_t GetCurLevelNum();
  void SaveTestLevel(std::uint32_t main_level_id, Candidate test);
  Task<void> ReportUse(Candidate test);

  Configs& configs;
  Limits& limits;
  const std::function<std::uint32_t()> time_getter;
  const ConfM3TestingSystem* conf = nullptr;
  const ProtoLevelSequence* level_sequence = nullptr;
  std::vector<DataTestLevel> datas;   // this player's replacements
  std::vector<TestLevelInfo> levels;  // all players' uses
  const std::unique_ptr<ISimpleServerAPI> api;
  std::map<M3Mechanics, std::uint32_t> m3_mechanic2lvl;        // the level number from which it is known
  std::map<std::uint32_t, std::uint32_t> level2level_by_mech;  // the same for all that a level uses
};

struct SideActivity MakeSideActivity(M3LevelTestingSystem& system);  // side_activity.cpp

}  // namespace game
