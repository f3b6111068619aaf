/*
 * Chooses the name of the texture variant to load. A forced value from the preferences goes first,
 * then the platform, then the fallback, which a remote switch may set. Nothing is cached, so each
 * call reads the preferences and the switch anew. GetCompressionVariant starts from that choice
 * and adjusts it for one bundle rule.
 */
#include "assets/bundles/asset_bundle_atlas_compression.h"

#include "common/platform.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/base/error.h"
#include "engine/device/preferences.h"
#include "records/content/bundles.h"

namespace game {

std::string AssetBundleAtlasCompression::FORCE_COMPRESSION() {
  return Preferences::Get().GetString("AssetBundleAtlasCompression_FORCE_COMPRESSION");
}

bool AssetBundleAtlasCompression::FORCE_FALLBACK() {
  return Preferences::Get().GetInt("AssetBundleAtlasCompression_FORCE_FALLBACK") > 0;
}

std::string AssetBundleAtlasCompression::GetCompressionForDevice() {
  const std::string forced = FORCE_COMPRESSION();
  if (!forced.empty()) return forced;
  if (Platform::IsEditor() || Platform::IsStandalone()) return "default";
  if (Platform::IsIOSSimulator()) return "lowres";
  // SupportsASTC8x8 is false here, so a device that gets this far takes the fallback.
  return IsUsingFallbackCompression() ? GetFallbackCompression() : "astc8x8";
}

bool AssetBundleAtlasCompression::IsUsingFallbackCompression() {
  return FORCE_FALLBACK() || !SupportsASTC8x8();
}

std::string AssetBundleAtlasCompression::GetFallbackCompression() {
  if (!remote_compression_switch) return DefaultFallbackCompression();
  try {
    const std::string value = remote_compression_switch("dlc_fallback_compression");
    if (value.empty()) return DefaultFallbackCompression();
    if (value == "lowres" || value == "default") return value;
    // Caught just below, so a value such as astc8x8 is logged and the default used. A switch that
    // throws ends the same way.
    throw Error(Format("Unexpected compression '{0}'", {value}));
  } catch (const std::exception& failure) {
    Log::Info("Remote fallback compression error: " + std::string(failure.what()));
    return DefaultFallbackCompression();
  }
}

std::string AssetBundleAtlasCompression::DefaultFallbackCompression() {
  return Platform::IsEditor() || Platform::IsStandalone() ? "default" : "lowres";
}

// GetCompressionVariant replaces some variants of bundles that come with the program: those are not made in every
// compression.
std::string AssetBundleAtlasCompression::GetCompressionVariant(const ConfAssetBundleRule& rule) {
  const std::string variant = GetCompressionForDevice();
  // True for the variants that built-in bundles are made in, here astc8x8 and lowres.
  const bool is_delivered = variant != "default" && variant != "astc_potato";
  if (rule.on_demand || is_delivered || Platform::IsEditor() || Platform::IsStandalone()) return variant;
  // On a device, a built-in bundle goes from default to lowres and from astc_potato to astc8x8.
  // On-demand bundles keep their variant, as do all bundles in the editor and on standalone.
  const std::string replacement = variant == "default" ? "lowres" : "astc8x8";
  Log::Info("AssetBundleAtlasCompression replace for " + rule.asset_bundle + ": '" + variant + " -> " + replacement +
            "' (not delivering built-in bundles for " + variant + ")");
  return replacement;
}

}  // namespace game
