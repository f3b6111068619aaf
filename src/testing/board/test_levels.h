// TestLevels gives tests a configuration with a main sequence of plain levels, and the manager that knows it.
#pragma once

#include <functional>
#include <string>

#include "analytics/remote_switch.h"
#include "common/g.h"
#include "match3/flow/level_sequence_manager.h"
#include "records/match3/levels.h"
#include "records/match3/rules.h"
#include "save/config_bundle.h"
#include "script/modules/environment.h"
#include "testing/test_groups.h"

namespace game {

class TestLevels {
 public:
  static constexpr const char* MAIN = "@m3/sequences/main";
  using Change = std::function<void(ProtoLevelSequence&, ConfigBundle&)>;

  explicit TestLevels(std::int32_t count = 3, const Change& change = {}) {
    if (!G::InGame()) ScriptEnvironment::Unload();  // or an earlier test's scripts would be asked for the levels
    ConfigBundle bundle;
    ProtoLevelSequence sequence;
    for (std::int32_t i = 1; i <= count; ++i) {
      const std::string name = "@m3/levels/" + std::to_string(i);
      M3ConfLevel level;
      level.rseeds = {i, i * 10};
      bundle.Add(name, level);
      ConfM3LevelSequenceEntry& entry = sequence.levels.emplace_back();
      entry.id = std::uint32_t(i);
      entry.level = Configs::ID(name);
    }
    if (change) change(sequence, bundle);
    bundle.Add(MAIN, sequence);
    spec.main_sequence = Configs::ID(MAIN);
    configs.Load(std::make_unique<MemoryStream>(bundle.Write(1)));
    manager.Setup(spec);
  }

  LevelSequence& main() { return *manager.FindMainSequence(); }

  std::uint32_t now = 1000;
  Configs configs;
  ProtoM3LevelsSpec spec;
  TestGroups groups;
  MockRemoteSwitch remote;
  LevelSequenceManager manager{configs, [this] { return now; }, groups, remote};
};

}  // namespace game
