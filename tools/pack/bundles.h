// Packs the asset bundles: each folder below content/bundles/ holds one, with files as they would lie in content/
// itself.
#pragma once

#include <filesystem>

namespace game {

struct ConfAssetBundles;
struct PackedContent;

// Adds the bundles and the list of what they hold; throws for a folder without a rule.
void PackBundles(const ConfAssetBundles& conf, const std::filesystem::path& content, PackedContent& packed);

}  // namespace game
