// What the board tells its listeners, and where its chips come from.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"

namespace game {

enum class M3Event : std::int32_t {
  None = 0,
  FirstTick = 1,
  NewTurn = 2,
  NoMoreTurns = 3,
  Win = 4,
  LoseByShuffle = 5,
  AfterTurn = 6,
  Destroy = 7,
  FieldChange = 8,
  ApplyBooster = 9,
  BeforeNewTurn = 10,
  PrecalcGoals = 11,  // fired by the board's builder
};

enum class M3SourceSpawn : std::int32_t { from_conf, from_replace, from_spawner, from_parent, from_invasion };

enum class EnumRainbowActivationType : std::int32_t {
  SimpleRainbowDestruction = 1,
  ComboTwoRainbow = 2,
  ConvertingUnusedMoveIntoBomb = 3,
};

}  // namespace game
