// RainbowScore is what a level brings in a race for rainbows. It is credited as soon as the level is won, for the
// player may close the game before the victory shows; what the finale adds is credited with the victory.
#pragma once

#include <cstdint>
#include <utility>

#include "records/match3/board_enums.h"

namespace game {

class RainbowScore {
 public:
  // AddRainbow returns the points that a rainbow shows. Unused moves are paid with the win.
  template <class Conf>
  std::uint32_t AddRainbow(const Conf& conf, EnumRainbowActivationType type, std::uint32_t targets) {
    using enum EnumRainbowActivationType;
    if (type == ConvertingUnusedMoveIntoBomb) return targets * conf.score_for_unused_move;
    if (type != SimpleRainbowDestruction && type != ComboTwoRainbow) return 0;
    const std::uint32_t points = targets * conf.score_for_rainbow_target;
    (is_won ? to_credit : total_) += points;
    return points;
  }

  template <class Conf>
  void Win(const Conf& conf, std::uint32_t turns_left, std::uint32_t multiplier) {
    is_won = true;
    multiplier_ = multiplier;
    to_credit = std::exchange(total_, 0) + conf.score_for_completing_level + turns_left * conf.score_for_unused_move;
  }

  std::uint32_t Credit() {
    const std::uint32_t points = std::exchange(to_credit, 0) * multiplier_;
    total_ += points;
    return points;
  }

  std::uint32_t total() const { return total_; }  // of the running level; once it is won, what was credited

 private:
  std::uint32_t total_ = 0, to_credit = 0, multiplier_ = 1;
  bool is_won = false;
};

}  // namespace game
