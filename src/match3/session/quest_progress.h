// The level being played counts for quests by the number of its attempt: trackers weigh it with these functions.
#pragma once

#include <cstdint>

#include "records/progression/global_quests.h"

namespace game {

class GameModeM3;
class M3GameSession;

namespace M3Extensions {

std::uint32_t GetAttempt(const M3GameSession& session);  // 0 for a level outside of the sequences
float GetM3ProgressMultiplier(const ConfGlobalQuestTaskTracker& tracker, std::int64_t attempt);

// 1 when there is no level, no tracker, or no step for this attempt.
float PickCurrentLevelQuestProgressMultiplier(const GameModeM3* m3_meta,
                                              const ConfGlobalQuestTaskTracker* quest_task_tracker_spec,
                                              std::int32_t attempt_offset);

}  // namespace M3Extensions

}  // namespace game
