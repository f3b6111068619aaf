// Values that travel between the rules: what caused a damage or an explosion, and what a swap would bring.
#pragma once

#include <cstdint>

#include "match3/sim/board/chip.h"
#include "records/match3/script_kinds_enums.h"

namespace game {

struct M3Action {
  static M3Action NewSwapBomb2Reg(M3Chip* bomb, M3Chip* reg, M3Pos pos, M3Pos pos2) {
    return {M3ActionType::SWAP_BOMB2REG, bomb, reg, pos, pos2, 0, {}};
  }
  static M3Action NewSwapReg2Bomb(M3Chip* bomb, M3Chip* reg, M3Pos pos, M3Pos pos2) {
    return {M3ActionType::SWAP_REG2BOMB, bomb, reg, pos, pos2, 0, {}};
  }
  static M3Action NewSwapReg2Reg(M3Chip* chip1, M3Chip* chip2, M3Pos pos, M3Pos pos2) {
    return {M3ActionType::EMPTY, chip1, chip2, pos, pos2, 0, {}};
  }
  static M3Action NewCombo(M3Chip* chip1, M3Chip* chip2, M3Pos pos, M3Pos pos2) {
    return {M3ActionType::SWAP_COMBO, chip1, chip2, pos, pos2, 0, {}};
  }
  static M3Action NewActivate(M3Chip* chip, M3Pos pos, M3Pos pos2) {
    return {M3ActionType::ACTIVATE, chip, nullptr, pos, pos2, 0, {}};
  }
  static M3Action NewDamage(M3Chip* chip, M3Pos pos, M3Pos source_pos, std::uint32_t source_type) {
    return {M3ActionType::DAMAGE, chip, nullptr, pos, {}, source_type, source_pos};
  }

  M3ActionType type = M3ActionType::EMPTY;
  M3Chip* chip = nullptr;
  M3Chip* chip2 = nullptr;
  M3Pos pos, pos2;
  std::uint32_t source_type = 0;  // the kind of the object that caused it
  M3Pos source_pos;
};

// Filled by the swap test.
struct M3SwapResult {
  void Clear() {
    replacement_type = 0;
    chips.clear();
  }
  bool HasReplacement() const { return replacement_type != 0; }
  M3Chip* first_chip() const { return chips.empty() ? nullptr : chips.front(); }

  std::uint32_t replacement_type = 0;  // the special chip that the swap would create
  M3ChipList chips;
};

}  // namespace game
