// Packs the asset bundles: each folder below content/bundles/ holds one, with files as they would lie in content/
// itself.
#pragma once

#include <filesystem>
#include <map>
#include <string>

namespace game {

struct ConfAssetBundles;

// Adds the bundles and the list of what they hold to the files; throws for a folder without a rule.
void PackBundles(const ConfAssetBundles& conf, const std::filesystem::path& content,
                 std::map<std::string, std::string>& files);

}  // namespace game
