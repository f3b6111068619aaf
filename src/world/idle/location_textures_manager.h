// Makes room for a level: the location's pictures leave the memory, and come back afterwards.
#pragma once

#include <cstdint>
#include <functional>

#include "core/pref.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class LocationTexturesManager {
 public:
  static constexpr const char* PREF_KEY_LOADING_TIME = "LocationLoadingTime";
  inline static PrefInt last_loading_time{PREF_KEY_LOADING_TIME};  // in whole seconds

  ~LocationTexturesManager() { reloading.Stop(); }

  static void UnloadLocation();
  static void ReleaseSprites();
  void ReloadLocation(std::uint32_t location_id, std::function<void()> before_loading);
  bool IsReloadingLocation() const { return reloading.IsRunning(); }

 private:
  static Task<void> Reload(std::uint32_t location_id, std::function<void()> before_loading);

  Routine reloading;
};

}  // namespace game
