// Tutorials: what the player has been shown, and what runs now.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/engine_ns.h"
#include "records/save/world_enums.h"

namespace game {

class InGameEvents;
struct ProtoTutorial;

class Tutorial {
 public:
  void Init(InGameEvents&) {}  // stub: the tutorials of the configuration
  void Tick() {}               // stub: runs the scripts of the current ones
  void Clear() {}              // stub: ends them
  EnumTutorialState GetTutorialState(std::uint32_t /*id*/) const { return EnumTutorialState::Inactive; }  // stub: kept in the save
  bool IsBusy() const { return false; }  // stub: whether one is running
  // Whether it was started. What the player knows already is run again only by force.
  bool RunTutorial(const ProtoTutorial&, const std::function<void()>& /*on_complete*/, bool /*force_run*/) {
    return false;  // stub: their scripts
  }
};

}  // namespace game
