/*
 * Weighs quest progress by the attempt at the current level. The picking function goes from the
 * mode to its session, takes the attempt from there, shifts it by the offset and looks it up in
 * the tracker's steps.
 */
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
  // A session without a sequence gives 1, even if its active profile holds an attempt.
  if (!sequence || !quest_task_tracker_spec) return 1;
  // The sum is made in 64 signed bits: attempt 0 with offset -1 gives -1, where unsigned
  // arithmetic would wrap to a huge number.
  return GetM3ProgressMultiplier(*quest_task_tracker_spec, std::int64_t{GetAttempt(*session)} + attempt_offset);
}

std::uint32_t M3Extensions::GetAttempt(const M3GameSession& session) {
  // The active profile goes before the sequence's own count, and the two may differ.
  if (session.active_level_profile) return session.active_level_profile->attempt;
  return session.GetLevelSequence() ? session.GetLevelSequence()->GetCurrentLevelAttempt() : 0;
}

float M3Extensions::GetM3ProgressMultiplier(const ConfGlobalQuestTaskTracker& tracker, std::int64_t attempt) {
  // The first step that fits wins, so limits must rise, and a negative limit, which fits every
  // attempt, belongs last. With limits 1 and 4, attempt 2 takes the second step and attempt 5
  // takes none.
  for (const ConfM3ProgressMultiplier& step : tracker.m3_tracker_spec.progress_multiplier)
    if (step.max_attempt < 0 || step.max_attempt >= attempt) return step.multiplier;
  return 1;
}

}  // namespace game
