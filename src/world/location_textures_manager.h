// Makes room for a level: the world's location leaves the memory and comes back afterwards.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/engine_ns.h"

namespace game {

class LocationTexturesManager {
 public:
  void UnloadLocation() {}  // stub: the location's pictures
  void ReloadLocation(std::uint32_t /*location*/, const std::function<void()>& before_loading) {
    before_loading();  // stub: the same
  }
  bool IsReloadingLocation() const { return false; }  // stub: the same
};

}  // namespace game
