#include "app/content/compression_filter.h"

#include <algorithm>

#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "records/content/ext_files.h"

namespace game {

ExtFilesSkipMismatchingCompression::ExtFilesSkipMismatchingCompression() {
  const std::string used = AssetBundleAtlasCompression::GetCompressionForDevice();
  for (const std::string variant : AssetBundleAtlasCompression::COMPRESSIONS_ALL)
    if (variant != used) mismatching_patterns.push_back("_" + variant + ".engine3d");
}

bool ExtFilesSkipMismatchingCompression::ShouldSyncItem(const ConfExtFilesManifestItem& item) const {
  return std::ranges::none_of(mismatching_patterns,
                              [&](const std::string& pattern) { return item.path.find(pattern) != std::string::npos; });
}

}  // namespace game
