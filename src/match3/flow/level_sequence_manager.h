// Owns the player's level sequences.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"

namespace game {

class LevelSequenceManager {
 public:
  virtual ~LevelSequenceManager() = default;

  virtual bool HasMainSequence() const { return false; }               // stub: the story's sequence
  virtual std::uint32_t GetCurrentLevelNumber() const { return 0; }  // stub: the player's place in it
};

}  // namespace game
