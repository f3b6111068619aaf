// TestGroups puts the player into one group, named by the test, in all A/B tests. These need no records.
#pragma once

#include "analytics/ab/environments.h"
#include "save/configs.h"

namespace game {

// A base, so that it is there before ABTesting borrows it.
struct TestGroupsSurroundings {
  Configs no_configs;
  ABTestingDefaultEnvironment environment{nullptr};
};

class TestGroups final : private TestGroupsSurroundings, public ABTesting {
 public:
  explicit TestGroups(std::int32_t group = -1) : ABTesting(no_configs, environment, nullptr, nullptr), group(group) {}

  std::int32_t GetGroupIndex(const ABTest&) const override { return group; }
  std::int32_t GetGroupFromConf(std::uint32_t) const override { return group; }
  std::int32_t GetGroupFromConf(std::string_view) const override { return group; }

  std::int32_t group;
};

}  // namespace game
