// Tutorials: what the player has been shown, and what runs now.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"
#include "records/save/world_enums.h"

namespace game {

class InGameEvents;

class Tutorial {
 public:
  void Init(InGameEvents&) {}  // stub: the tutorials of the configuration
  void Tick() {}               // stub: runs the scripts of the current ones
  void Clear() {}              // stub: ends them
  EnumTutorialState GetTutorialState(std::uint32_t /*id*/) const { return EnumTutorialState::Inactive; }  // stub: kept in the save
  bool IsBusy() const { return false; }  // stub: whether one is running
};

}  // namespace game
