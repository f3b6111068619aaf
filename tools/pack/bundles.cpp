/*
 * Turns each folder below content/bundles into one packed file and one entry in a mapping of what
 * the bundles hold. The folder's rule decides whether the packed file goes to the on-demand files
 * or to the program's own. A folder is read into a map by relative path, its tables of layouts are
 * split, and the same map is then both listed and packed. The mapping is saved last, among the
 * program's files, and covers the on-demand bundles too.
 */
#include "bundles.h"

#include <algorithm>

#include "assets/asset_loading.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/content/content.h"
#include "engine/device/files.h"
#include "pack.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"
#include "records/meta_data.h"

namespace game {
namespace {

namespace fs = std::filesystem;

// A table of layouts becomes a file for each. Whole, it would hide a table of the same folder that the program has, and
// nobody would find its layouts before the bundle is open.
void SpellOutVariants(std::map<std::string, std::string>& contents) {
  // The loop runs over a copy, because its body adds to the map and erases from it.
  for (const auto& [table, bytes] : std::map(contents)) {
    if (!table.starts_with("layouts/") || !table.ends_with("/variants.json")) continue;
    const std::string folder = table.substr(0, table.rfind('/') + 1);
    const Data variants = Data::Parse(bytes);
    // A layout that has a file of its own keeps it, as try_emplace leaves what is there.
    for (const auto& [name, layout] : variants.Members()) contents.try_emplace(folder + name + ".json", layout.Print());
    contents.erase(table);
  }
}

ConfAssetsByBundle PackBundle(const fs::path& folder, std::map<std::string, std::string>& files) {
  std::map<std::string, std::string> contents;
  for (const auto& file : fs::recursive_directory_iterator(folder)) {
    if (!file.is_regular_file()) continue;
    auto bytes = ReadFile(file.path());
    if (!bytes) throw Error(file.path().string() + " can't be read");
    contents[file.path().lexically_relative(folder).generic_string()] = *std::move(bytes);
  }
  SpellOutVariants(contents);

  ConfAssetsByBundle assets;
  assets.bundle = folder.filename().string();
  for (const auto& [name, bytes] : contents) {
    const std::size_t kind = name.find('/');
    if (kind == name.npos)
      throw Error("content/bundles/" + assets.bundle + "/" + name + " lies in no folder of a kind");
    // The folder of the kind and the extension go: "art/ui/star.png" is listed as "ui/star".
    const std::string path = fs::path(name.substr(kind + 1)).replace_extension().generic_string();
    if (name.starts_with("atlases/")) {
      assets.atlases.push_back(AssetLoading::ATLASES_ROOT + "/" + path + ".spriteatlas");
      assets.atlas_filenames.push_back(fs::path(path).filename().string());
    } else if (name.starts_with("art/")) {
      assets.atlas_filenames.push_back(path);
    } else {
      assets.assets.push_back(path);
    }
  }
  files[AssetLoading::BundleFullName(assets.bundle, "")] = Package::Pack(contents, Package::Compression::Small);
  return assets;
}

}  // namespace

void PackBundles(const ConfAssetBundles& conf, const fs::path& content, PackedContent& packed) {
  ConfAssetsByBundleDistribution mapping;
  // Without a bundles folder the error code keeps the iterator from throwing. The loop then does
  // nothing, and an empty mapping is saved.
  std::error_code none;
  for (const auto& folder : fs::directory_iterator(content / "bundles", none)) {
    const std::string name = folder.path().filename().string();
    const auto rule = std::ranges::find(conf.bundle_rules, name, &ConfAssetBundleRule::asset_bundle);
    if (rule == conf.bundle_rules.end()) throw Error("has no rule for content/bundles/" + name);
    mapping.bundles.push_back(PackBundle(folder.path(), rule->on_demand ? packed.on_demand : packed.files));
  }
  // A directory is read in no fixed order, so sorting keeps the mapping the same from run to run.
  std::ranges::sort(mapping.bundles, {}, &ConfAssetsByBundle::bundle);
  MetaData::Save(mapping, packed.files[AssetLoading::MAPPING_REPORT_FILE()]);
}

}  // namespace game
