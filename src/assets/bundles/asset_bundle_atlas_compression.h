// AssetBundleAtlasCompression tells in which of the textures' compressions this device takes its bundles. The answers
// may change while the game runs.
#pragma once

#include <array>
#include <functional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

struct ConfAssetBundleRule;

class AssetBundleAtlasCompression {
 public:
  static constexpr std::array COMPRESSIONS_ALL{"default", "astc8x8", "lowres", "astc_potato"};

  static std::string GetCompressionForDevice();
  static bool IsUsingFallbackCompression();
  static std::string GetFallbackCompression();
  static std::string DefaultFallbackCompression();
  static std::string GetCompressionVariant(const ConfAssetBundleRule& rule);

  // `remote_compression_switch` gives the maker's value of a key, empty for none.
  inline static std::function<std::string(std::string_view key)> remote_compression_switch;

 private:
  static std::string FORCE_COMPRESSION();
  static bool FORCE_FALLBACK();
  static constexpr bool SupportsASTC8x8() { return false; }  // textures are drawn from their sources here
};

}  // namespace game
