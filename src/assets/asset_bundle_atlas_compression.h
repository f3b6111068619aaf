// In which of the textures' compressions this device takes its bundles.
#pragma once

#include <array>
#include <string>

#include "engine/engine_ns.h"

namespace game {

struct AssetBundleAtlasCompression {
  static constexpr std::array COMPRESSIONS_ALL{"default", "astc8x8", "lowres", "astc_potato"};
  static std::string GetCompressionForDevice() { return "default"; }  // stub: asks the graphics card and the switches
};

}  // namespace game
