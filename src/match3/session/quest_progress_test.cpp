/*
 * Follows one tracker with two steps through the ways a multiplier is picked: without a mode,
 * without a session, by the sequence's attempt, and by the active profile's attempt. The checks
 * build on each other, since mode, session and steps change between them.
 */
#include "match3/session/quest_progress.h"

#include <gtest/gtest.h>

#include "match3/mode/game_mode_m3.h"
#include "match3/session/game_session.h"
#include "testing/board/test_levels.h"

namespace game {
namespace {

TEST(QuestProgress, IsWeighedByTheAttempt) {
  ConfGlobalQuestTaskTracker tracker;
  auto& steps = tracker.m3_tracker_spec.progress_multiplier;
  steps.resize(2);
  steps[0].max_attempt = 1;
  steps[0].multiplier = 3;
  steps[1].max_attempt = 4;
  steps[1].multiplier = 2;
  const auto pick = M3Extensions::PickCurrentLevelQuestProgressMultiplier;

  GameModeM3 mode;
  EXPECT_EQ(pick(nullptr, &tracker, 0), 1);
  // The mode has no current game yet, so the neutral 1 comes back.
  EXPECT_EQ(pick(&mode, &tracker, 0), 1);
  TestLevels levels;
  LevelSequence& sequence = levels.main();
  M3GameSession session(mode, sequence, nullptr, {});
  mode.current_game = &session;
  sequence.SetCurrentLevelAttempt(1);
  EXPECT_EQ(pick(&mode, &tracker, 0), 3);
  // Attempt 1 with offset 1 counts as 2, past the first step's limit and within the second's.
  EXPECT_EQ(pick(&mode, &tracker, 1), 2);
  EXPECT_EQ(pick(&mode, nullptr, 0), 1);
  AnalyticsM3Level profile;
  profile.attempt = 4;
  session.active_level_profile = profile;
  // The profile's 4 now counts instead of the sequence's 1, and just fits the limit of 4.
  EXPECT_EQ(pick(&mode, &tracker, 0), 2);
  EXPECT_EQ(pick(&mode, &tracker, 1), 1);
  // Attempt 5 was beyond both steps a moment ago. A negative limit leaves the last step open, so
  // it fits again.
  steps[1].max_attempt = -1;
  EXPECT_EQ(pick(&mode, &tracker, 1), 2);
}

}  // namespace
}  // namespace game
