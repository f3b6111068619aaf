// AssetLoadingPerformance says how much of the device background loading may take, as the game's situation changes. A
// desktop's workers have no priorities and its pictures are not uploaded in slices, so there it is only noted.
#pragma once

#include <cstdint>

#include "engine/base/engine_ns.h"

namespace game {

class AssetLoadingPerformance {
 public:
  enum class Priority : std::int32_t { Default = 0, Elevated = 1, Highest = 2 };
  enum class ThreadPriority : std::int32_t { Low = 0, BelowNormal = 1, Normal = 2, High = 4 };
  struct Spec {
    Priority name;
    ThreadPriority async_loading_priority;
    std::int32_t async_upload_time_slice_ms;
  };

  static void HintForeground() { SetPriority(Priority::Default); }              // the player plays
  static void HintElevated() { SetPriority(Priority::Elevated); }               // is about to see what is loading
  static void HintBackground() { SetPriority(background_loading_priority()); }  // waits behind a loading window
  static void SetPriority(Priority priority);
  static const Spec& Current() { return current; }

 private:
  static Priority background_loading_priority();

  static Spec current;
};

}  // namespace game
