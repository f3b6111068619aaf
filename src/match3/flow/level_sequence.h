// An ordered list of levels and the player's place in it.
#pragma once

#include <cstdint>

#include "match3/flow/level_economics.h"

namespace game {

class M3ConfLevel;

class LevelSequence {
 public:
  virtual ~LevelSequence() = default;

  virtual const M3ConfLevel* GetCurrentLevel() const { return nullptr; }  // stub: the level at the player's place
  virtual std::uint32_t GetLevelNumber() const { return 0; }              // stub: the player's place
  void ResetLossStreak() {}                                               // stub: losses in a row

  // Whether its levels count for the feature.
  virtual bool CanBeUsedInTmnt() const { return false; }         // stub: read from the sequence's record
  virtual bool CanBeUsedInRainbowRush() const { return false; }  // stub: the same
  virtual bool CanBeUsedInRegatta() const { return false; }      // stub: the same
  virtual bool CanBeUsedInWinStreak() const { return false; }    // stub: the same
  virtual bool CanBeUsedInDerby() const { return false; }        // stub: the same
  virtual bool CanBeUsedInBattlePass() const { return false; }   // stub: the same

  std::uint32_t id = 0;
  bool is_bonus = false;
  std::uint32_t current_level_attempt = 0;
  M3LevelEconomics economics;
};

}  // namespace game
