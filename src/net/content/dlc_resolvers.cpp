/*
 * Merges lists of bundle names and keeps the table from record ids to needed bundles, which is
 * filled from a configuration and then widened by hotfixes.
 */
#include "net/content/dlc_resolvers.h"

#include <algorithm>

#include "assets/asset_loading.h"
#include "assets/files/ext_files.h"
#include "records/content/bundles.h"
#include "records/content/dependencies.h"

namespace game {

// Names keep the order in which they first came; repeated ones are dropped.
void AppendNames(BundleNames& names, const BundleNames& more) {
  for (const std::string& name : more)
    if (std::ranges::find(names, name) == names.end()) names.push_back(name);
}

ConfGlobalDLCDeps GlobalDLCDeps::LoadConf() {
  return ExtFiles::LoadMetaStruct<ConfGlobalDLCDeps>(AssetLoading::SysFileFullName("dlc_deps.bytes"));
}

GlobalDLCDeps::GlobalDLCDeps(const ConfGlobalDLCDeps& conf) {
  // If an id occurs twice, the later record replaces the earlier one.
  for (const ConfEntityDLCDeps& entity : conf.entities) (*this)[entity.entity_id] = entity.asset_bundles;
}

void GlobalDLCDeps::AddHotfixConfig(const ConfDLCHotfix& hotfix) {
  for (const ConfDLCHotfixForEntity& added : hotfix.require_for_particular_activity)
    if (const auto found = find(added.entity_id); found != end()) AppendNames(found->second, added.dlc_bundles);
}

void GlobalDLCDeps::Resolve(std::uint32_t entity_id, BundleNames& out_list) const {
  // An unknown id adds nothing, so it counts as needing no bundles.
  if (const auto found = find(entity_id); found != end()) AppendNames(out_list, found->second);
}

}  // namespace game
