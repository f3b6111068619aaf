// How eagerly assets are loaded.
#pragma once

#include <cstdint>

#include "engine/engine_ns.h"

namespace game {

struct AssetLoadingPerformance {
  static void HintBackground() {}  // stub: the player waits behind a loading window
  static void HintForeground() {}  // stub: the player plays
};

struct AssetLoading {
  enum class AtlasLateBindingApproach : std::int32_t { Async = 0, Sync = 1 };

  static void NotifyGameplayAssetRequirementsChanged() {}  // stub: other pictures are needed now
  static void Reset() {}                                   // stub: forgets its settings

  // stub: how atlases are loaded that a picture turns out to need
  inline static auto preferred_atlas_late_binding_approach = AtlasLateBindingApproach::Async;
};

}  // namespace game
