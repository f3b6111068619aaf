// The hints that a loading fan shows.
#pragma once

#include "engine/engine_ns.h"
#include "records/settings/loading.h"

namespace game {

class M3ConfLevel;

class LoadingScreenHintsManager {
 public:
  explicit LoadingScreenHintsManager(const ConfLoadingScreenHints&) {}
  const ConfLoadingScreenHint* GetRelevantHint(const M3ConfLevel*) { return nullptr; }  // stub: those that fit the level
};

}  // namespace game
