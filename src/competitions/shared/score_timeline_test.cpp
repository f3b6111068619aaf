/*
 * Runs one short history through the three ways of reading a score, at moments on and next to its
 * steps, and then tries an empty history and a time past the end.
 */
#include "competitions/shared/score_timeline.h"

#include <gtest/gtest.h>

#include "records/net/race_calls.h"

namespace game {
namespace {

TEST(ScoreTimeline, ShowsWhatAnOpponentHadReachedAfterTheSameTime) {
  std::vector<RushScoreRecord> history(3);
  const std::uint32_t times[] = {0, 120, 300}, scores[] = {1, 2, 4};
  for (std::size_t i = 0; i < history.size(); ++i) {
    history[i].ctime = times[i];
    history[i].score = scores[i];
  }
  using Reached = ScoreTimeline::Reached;
  // At 299 seconds the last step is the one at 120: LastAt gives its 2, SumAt 1 + 2 = 3, and the
  // emulation 299 / 60 = 4.
  const struct {
    std::uint32_t elapsed;
    Reached last, sum;
    std::uint32_t emulated;  // of 4 points, one every 60 seconds, all after 600
  } cases[] = {
      {0, {1, 0}, {1, 0}, 0},       {119, {1, 0}, {1, 0}, 1},     {120, {2, 120}, {3, 120}, 2},
      {299, {2, 120}, {3, 120}, 4}, {300, {4, 300}, {7, 300}, 4}, {601, {4, 300}, {7, 300}, 4},
  };
  for (const auto& at : cases) {
    SCOPED_TRACE(at.elapsed);
    EXPECT_EQ(ScoreTimeline::LastAt(history, at.elapsed), at.last);
    EXPECT_EQ(ScoreTimeline::SumAt(history, at.elapsed), at.sum);
    EXPECT_EQ(ScoreTimeline::EmulatedAt(at.elapsed, 4, 60, 600), at.emulated);
  }
  EXPECT_EQ(ScoreTimeline::LastAt(std::vector<RushScoreRecord>(), 9), Reached());
  // 30 is past the total of 20, so the full score counts, although 30 / 60 would give 0.
  EXPECT_EQ(ScoreTimeline::EmulatedAt(30, 4, 60, 20), 4u);
}

}  // namespace
}  // namespace game
