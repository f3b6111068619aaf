// Copies of bundles that load faster than those which were downloaded.
#pragma once

#include <optional>
#include <string>

#include "engine/base/engine_ns.h"

namespace game {

struct AssetBundleRecompression {
  // None where there is no copy of the bundle as it is now.
  static std::optional<std::string> GetRecompressedPath(const std::string&) {
    return std::nullopt;
  }  // stub: makes none
};

}  // namespace game
