// AnnouncementPlannedConditions are what a player must have done to take part in something announced. Each describes
// itself in words.
#pragma once

#include <cstdint>
#include <string>
#include <variant>
#include <vector>

#include "records/progression/story_extras.h"

namespace game {

struct AnnouncementPlannedConditionM3LevelComplete {
  std::uint32_t GetValueToCheck(std::uint32_t min_level) const { return conf.value != 0 ? conf.value : min_level; }
  bool IsAllowed(std::uint32_t min_level) const;
  std::string GetDescription(std::uint32_t min_level) const;

  ConfAnnouncementCondition conf;
};

struct AnnouncementPlannedConditionStoryComplete {
  bool IsAllowed(std::int32_t tasks_left) const { return tasks_left == 0; }
  std::string GetDescription(std::int32_t tasks_left) const;

  ConfAnnouncementCondition conf;
};

// AnnouncementPlannedConditionStub stands for a kind that this client doesn't know; it is never described.
struct AnnouncementPlannedConditionStub {};

using AnnouncementPlannedCondition =
    std::variant<AnnouncementPlannedConditionM3LevelComplete, AnnouncementPlannedConditionStoryComplete,
                 AnnouncementPlannedConditionStub>;

struct AnnouncementPlannedConditionBuilder {
  static AnnouncementPlannedCondition Build(const ConfAnnouncementCondition& conf);
};

class AnnouncementPlannedConditions {
 public:
  explicit AnnouncementPlannedConditions(const std::vector<ConfAnnouncementCondition>& confs);

  const std::vector<AnnouncementPlannedCondition>& GetAll() const { return conditions; }

 private:
  std::vector<AnnouncementPlannedCondition> conditions;
};

}  // namespace game
