// Which variant of each running test the player gets.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "records/match3/sequences.h"

namespace game {

struct ConfABTest;
struct ConfABTestM3Sequence;
class Configs;
class IRemoteSwitch;
class LevelSequenceManager;

class ABTestingRemoteSwitchEnvironment {
 public:
  IRemoteSwitch* remote_switch = nullptr;
  std::function<bool()> is_ready;  // stub: asked before groups are given out
};

class ABTesting {
 public:
  struct ABTest {
    std::string strid;
    const ConfABTest* conf;
  };

  ABTesting() = default;
  ABTesting(Configs&, ABTestingRemoteSwitchEnvironment&, std::function<std::uint32_t()> /*reg_stamp*/,
            std::function<std::string()> /*reg_version*/) {}
  virtual ~ABTesting() = default;
  // -1 when the test is not for this player.
  virtual std::int32_t GetGroupIndex(const ABTest&) const { return -1; }                  // stub: the player's groups
  virtual std::int32_t GetGroupFromConf(std::uint32_t) const { return -1; }               // stub: the same
  virtual std::int32_t GetGroupFromConf(std::string_view /*strid*/) const { return -1; }  // stub: the same
  // The level that stands for this entry of a sequence.
  virtual std::uint32_t ResolveM3LevelId(const ConfM3LevelSequenceEntry& entry) const {
    return entry.level;
  }  // stub: the variants
};

class ABAudienceTagForSequenceTest {
 public:
  ABAudienceTagForSequenceTest(const ABTesting&, const ConfABTestM3Sequence&) {}  // stub: the tag of the player's group
};

class ABTestAudienceTagging {
 public:
  void AddSource(LevelSequenceManager&) {}                          // stub: tags reported with the player's events
  void AddSource(std::unique_ptr<ABAudienceTagForSequenceTest>) {}  // stub: the same
  void Reset() {}                                                   // stub: the same
};

}  // namespace game
