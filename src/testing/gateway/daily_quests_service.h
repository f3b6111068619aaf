// The servers' timetable of daily quests: unless a test says otherwise, a new one every second day, rockets and lemons
// in turn.
#pragma once

#include <cstdint>

#include "records/net/daily_quest_calls.h"

namespace game {

class Gateway;

class DailyQuestsService {
 public:
  static constexpr std::uint32_t DURATION = 2 * 86'400;

  explicit DailyQuestsService(Gateway& gateway);

  DailyQuestsTimetable timetable;  // ids count from 1
};

}  // namespace game
