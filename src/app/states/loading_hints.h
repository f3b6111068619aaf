// LoadingScreenHintsManager picks the hint that a loading fan shows: one of those that the level's own tutorials belong
// to, or else the next of all that the player may see.
#pragma once

#include <cstddef>
#include <functional>
#include <utility>
#include <vector>

#include "engine/base/engine_ns.h"
#include "records/settings/loading.h"

namespace game {

struct M3ConfLevel;

class LoadingScreenHintsManager {
 public:
  LoadingScreenHintsManager(const ConfLoadingScreenHints& conf,
                            std::function<bool(std::uint32_t id)> is_tutorial_complete)
      : conf(conf), is_tutorial_complete(std::move(is_tutorial_complete)) {}

  const ConfLoadingScreenHint* GetRelevantHint(const M3ConfLevel* level);  // none when there is none to show

 private:
  void RefreshHints(const M3ConfLevel* level);
  bool IsUnlocked(const ConfLoadingScreenHint& hint) const;

  const ConfLoadingScreenHints& conf;
  const std::function<bool(std::uint32_t id)> is_tutorial_complete;
  std::vector<const ConfLoadingScreenHint*> available_hints;
  std::size_t current_index = 0;
};

}  // namespace game
