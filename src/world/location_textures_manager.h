// Makes room for a level: the world's location leaves the memory and comes back afterwards.
#pragma once

#include <cstdint>
#include <functional>

#include "core/pref.h"
#include "engine/base/engine_ns.h"

namespace game {

class LocationTexturesManager {
 public:
  inline static PrefInt last_loading_time{"LocationLoadingTime"};  // in seconds; stub: of the last reload

  void UnloadLocation() {}  // stub: the location's pictures
  void ReloadLocation(std::uint32_t /*location*/, const std::function<void()>& before_loading) {
    before_loading();  // stub: the same
  }
  bool IsReloadingLocation() const { return false; }  // stub: the same
};

}  // namespace game
