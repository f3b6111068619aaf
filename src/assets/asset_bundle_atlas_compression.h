// In which of the textures' compressions this device takes its bundles.
#pragma once

#include <array>
#include <string>

#include "engine/engine_ns.h"
#include "engine/preferences.h"

namespace game {

struct ConfAssetBundleRule;

struct AssetBundleAtlasCompression {
  static constexpr std::array COMPRESSIONS_ALL{"default", "astc8x8", "lowres", "astc_potato"};

  static std::string FORCE_COMPRESSION() {
    return Preferences::Get().GetString("AssetBundleAtlasCompression_FORCE_COMPRESSION");
  }
  // A desktop takes the textures as they were made, whatever its graphics card could unpack, unless it is told otherwise.
  static std::string GetCompressionForDevice() {
    const std::string forced = FORCE_COMPRESSION();
    return forced.empty() ? "default" : forced;
  }
  static std::string GetCompressionVariant(const ConfAssetBundleRule&) { return GetCompressionForDevice(); }
};

}  // namespace game
