// M3Booster is one booster of a level, with what the player holds of it.
#pragma once

#include <cstdint>

#include "records/match3/boosters.h"

namespace game {

struct M3Booster {
  static const M3Booster None;

  bool is_none() const { return conf == nullptr; }
  bool is_instant() const { return conf && conf->use_type == M3BoosterUseType::Instant; }
  bool is_starting() const { return conf && conf->use_type == M3BoosterUseType::Starting; }
  bool is_additional_moves() const {
    return conf && (conf->type == M3BoosterType::ExtraMoves || conf->type == M3BoosterType::BonusMoves);
  }

  const M3ConfBooster* conf = nullptr;
  std::int64_t amount = 0;
  bool is_burning = false;    // a free copy for this level alone
  bool is_winstreak = false;  // granted by a win streak
};

inline const M3Booster M3Booster::None;

}  // namespace game
