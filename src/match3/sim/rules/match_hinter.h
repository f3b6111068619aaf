// Finds the best move that starts at a cell: a swap with a neighbour or a bomb set off in place. Moves that make
// special chips or serve an open goal weigh more. Reads the board only.
#pragma once

#include <cstdint>

#include "match3/sim/board/action.h"

namespace game {

class M3Sim;

struct M3Hint {
  M3Pos dest_pos() const;
  void Clear();
  void CopyTo(M3Hint& h) const;
  bool IsValid() const { return !chips.empty(); }

  M3Pos start_pos = M3Pos::None;
  M3HintDirection direction = M3HintDirection::SELF;
  M3ChipList chips;  // what the move would match, or the bomb
  std::uint32_t booster = 0;
  std::int32_t weight = 0;
};

class M3MatchHinter {
 public:
  static constexpr std::int32_t TARGET_CHIP_WEIGHT = 10;
  static constexpr std::int32_t BOMB_WEIGHT = 100;
  static constexpr std::int32_t FLOWER_CHIP_WEIGHT = 50;
  static constexpr std::int32_t MAT_CHIP_WEIGHT = 25;
  static constexpr std::int32_t LETTER_CELL_WEIGHT = 45;
  static constexpr std::int32_t KEY_CHIP_WEIGHT = 90;
  static constexpr std::int32_t PLATE_CHIP_WEIGHT = 25;
  static constexpr std::int32_t BOX_CHIP_WEIGHT = 50;

  bool MatchHint(M3Sim& m3, M3Pos check_pos, M3Hint& hint);

 private:
  bool TryDirection(M3Sim& m3, M3Hint& hint, M3HintDirection dir);
  bool TryPos(M3Sim& m3, M3Pos check_pos, M3Pos next_pos);
  static bool HasHideHintChips(const M3Sim& m3, const M3ChipList& list);
  static std::int32_t CalculateMatchWeight(const M3Sim& m3, const M3SwapResult& swap_result);
  static std::int32_t CalculateGoalsWeight(const M3Sim& m3, const M3SwapResult& swap_result);
  static std::int32_t CalculateKeysWeight(const M3Sim& m3, const M3SwapResult& swap_result);
  static std::int32_t CalculateCollectChipWeight(const M3Sim& m3, const M3SwapResult& swap_result, std::uint32_t type,
                                                 std::int32_t chip_weight);

  M3Hint temp_hint;  // the move being tried
  M3SwapResult swap_result;
};

}  // namespace game
