// ScoreTimeline says what is shown of opponents. They have played at other times, so of each only that counts which
// they had reached as long after their own start as the player's race has run by now.
#pragma once

#include <algorithm>
#include <cstdint>
#include <vector>

namespace game {

struct ScoreTimeline {
  struct Reached {
    bool operator==(const Reached&) const = default;

    std::uint32_t score = 0;
    std::uint32_t time = 0;  // seconds after the start at which it was reached
  };

  // LastAt reads a history whose steps have the score up to then, the oldest first.
  template <class Step>
  static Reached LastAt(const std::vector<Step>& history, std::uint32_t elapsed) {
    const auto step =
        std::find_if(history.rbegin(), history.rend(), [elapsed](const Step& one) { return one.ctime <= elapsed; });
    return step == history.rend() ? Reached() : Reached{step->score, step->ctime};
  }

  // SumAt reads a history whose steps have what was gained with each, in any order.
  template <class Step>
  static Reached SumAt(const std::vector<Step>& history, std::uint32_t elapsed) {
    Reached sum;
    for (const Step& step : history) {
      if (step.ctime > elapsed) continue;
      sum.score += step.score;
      sum.time = std::max(sum.time, step.ctime);
    }
    return sum;
  }

  // EmulatedAt makes up a history for a player of whom only the present score is known: a point for each step of time,
  // until the whole time has passed.
  static std::uint32_t EmulatedAt(std::uint32_t elapsed, std::uint32_t score, std::uint32_t time_step,
                                  std::uint32_t time_total) {
    if (elapsed > time_total) return score;
    return time_step == 0 ? 0 : std::min(elapsed / time_step, score);
  }
};

}  // namespace game
