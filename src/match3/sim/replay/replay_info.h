// A game as it can be played again: the level, its seed, what the player brought along, and every input.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "match3/sim/board/pos.h"
#include "records/match3/rules.h"

namespace game {

struct M3InputEvent {
  static constexpr std::int32_t SWAP = 1;
  static constexpr std::int32_t ACTIVATE = 2;
  static constexpr std::int32_t BOOSTER_USE = 3;
  static constexpr std::int32_t REQUEST_CONTROL = 5;
  static constexpr std::int32_t RELEASE_CONTROL = 6;

  std::int32_t type = 0;
  M3Pos pos, pos2;
  std::uint32_t arg = 0;        // the booster, or the kind of the controlled chip
  std::uint64_t tick_num = 0;   // of the board, and
  std::uint32_t check_sum = 0;  // its checksum, both before the input
  std::uint8_t error = 0;       // 1 when the board refused it
};

struct M3ReplayInfo {
  M3ReplayInfoData GetData() const;
  // Base64 of the record; empty when it can't be written, which show_err reports.
  std::string SaveToString(bool show_err) const;
  static M3ReplayInfo FromData(const M3ReplayInfoData& data);

  std::int32_t rand_seed = 0;
  std::string level_strid;
  std::uint32_t level_number = 0;
  std::vector<std::uint32_t> start_boosters;
  std::vector<ItemAmount> bonuses;
  std::uint32_t attempt = 0;
  float factor_by_missed_days = 0;
  std::uint32_t level_crc = 0;
  std::uint64_t max_tick_num = 0;
  std::vector<M3InputEvent> events;
};

}  // namespace game
