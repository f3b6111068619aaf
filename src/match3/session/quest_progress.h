// How much the level being played counts for quests: trackers weigh it by the number of the attempt.
#pragma once

#include <cstdint>

#include "records/progression/global_quests.h"

namespace game {

class GameModeM3;

namespace M3Extensions {

// 1 when there is no level, no tracker, or no step for this attempt.
float PickCurrentLevelQuestProgressMultiplier(const GameModeM3* m3_meta,
                                              const ConfGlobalQuestTaskTracker* quest_task_tracker_spec,
                                              std::int32_t attempt_offset);

}  // namespace M3Extensions

}  // namespace game
