#include "match3/session/quest_progress.h"

#include "match3/flow/level_sequence.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"

namespace game {

float M3Extensions::PickCurrentLevelQuestProgressMultiplier(const GameModeM3* m3_meta,
                                                            const ConfGlobalQuestTaskTracker* quest_task_tracker_spec,
                                                            std::int32_t attempt_offset) {
  const M3GameSession* session = m3_meta ? m3_meta->current_game : nullptr;
  const LevelSequence* sequence = session ? session->GetLevelSequence() : nullptr;
  if (!sequence || !quest_task_tracker_spec) return 1;
  const auto& profile = session->active_level_profile;
  const std::uint32_t played = profile ? profile->attempt : sequence->GetCurrentLevelAttempt();
  const std::int64_t attempt = std::int64_t{played} + attempt_offset;
  for (const ConfM3ProgressMultiplier& step : quest_task_tracker_spec->m3_tracker_spec.progress_multiplier)
    if (step.max_attempt < 0 || step.max_attempt >= attempt) return step.multiplier;
  return 1;
}

}  // namespace game
