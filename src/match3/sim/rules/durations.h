// Durations on the board are given in whole seconds and thousandths.
#pragma once

#include "match3/sim/board/fint.h"

namespace game {

// The second argument counts thousandths and is not a decimal fraction: 200 means 0.2 s, and 50
// means 0.05 s rather than 0.5 s.
inline constexpr FInt SPAWN_TIME_FROM_GENERATOR = FInt::FromParts(0, 200);
inline constexpr FInt SPAWN_TIME_FROM_PARENT = FInt::FromParts(0, 200);
inline constexpr FInt EXPLODE_TIME = FInt::FromParts(0, 200);
inline constexpr FInt SHORT_EXPLODE_TIME = FInt::FromParts(0, 50);
inline constexpr FInt LONG_EXPLODE_TIME = FInt::FromParts(0, 600);
inline constexpr FInt DAMAGE_COOLDOWN = FInt::FromParts(1, 0);
inline constexpr FInt SHORT_DAMAGE_COOLDOWN = FInt::FromParts(0, 50);
inline constexpr FInt LOCK_BY_DESTROY_DIRECT_WAVE = FInt::FromParts(0, 800);
inline constexpr FInt MATCH_TIME = FInt::FromParts(0, 50);
inline constexpr FInt LOCK_AFTER_MATCH_TIME = FInt::FromParts(0, 200);
inline constexpr FInt REPLACE_TIME = FInt::FromParts(0, 200);
// The shortest duration here, 0.01 s.
inline constexpr FInt LANDING_COOLDOWN = FInt::FromParts(0, 10);
inline constexpr FInt TELEPORT_TIME = FInt::FromParts(0, 100);
inline constexpr FInt SWALLOW_TIME = FInt::FromParts(0, 50);
inline constexpr FInt MOVE_ON_BELT_TIME = FInt::FromParts(0, 600);
// The longest one, three whole seconds with no thousandths.
inline constexpr FInt SHUFFLE_TIME = FInt::FromParts(3, 0);
inline constexpr FInt BARRIER_PROGRESS_TIME = FInt::FromParts(1, 0);
// Both parts add up: 1 s and 800 thousandths make 1.8 s, and the field switch below takes 2.7 s.
inline constexpr FInt BARRIER_DESTROY_TIME = FInt::FromParts(1, 800);
inline constexpr FInt FIELD_SWITCH_TIME = FInt::FromParts(2, 700);

}  // namespace game
