// How eagerly assets are loaded.
#pragma once

#include "engine/engine_ns.h"

namespace game {

struct AssetLoadingPerformance {
  static void HintBackground() {}  // stub: the player waits behind a loading window
  static void HintForeground() {}  // stub: the player plays
};

struct AssetLoading {
  static void NotifyGameplayAssetRequirementsChanged() {}  // stub: other pictures are needed now
  static void Reset() {}                                   // stub: forgets its settings
};

}  // namespace game
