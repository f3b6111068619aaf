/*
 * Keeps atlas names by window class and turns those of a class that is about to load into sprite
 * atlas requests on the caller's list.
 */
#include "ui/windows/ui_extra_atlas_deps.h"

#include "assets/files/ext_files.h"
#include "ui/windows/window_class.h"

namespace game {

ConfUIAtlasDeps UIExtraAtlasDeps::LoadConf() {
  return ExtFiles::LoadMetaStruct<ConfUIAtlasDeps>(CONF_FILE());
}

UIExtraAtlasDeps::UIExtraAtlasDeps(const ConfUIAtlasDeps& conf) {
  // When a class is listed twice, the later row replaces the earlier names.
  for (const ConfUIAtlasDep& window : conf.uis) atlases[window.ui_type_name] = window.atlases_names;
}

void UIExtraAtlasDeps::AddAssetsToPreload(const WindowClass& ui_type, std::vector<Assets::PreloadRequest>& out_assets) {
  const auto found = atlases.find(ui_type.Name());
  if (found == atlases.end()) return;
  for (const std::string& atlas : found->second)
    out_assets.push_back({.prefab = atlas, .type = AssetType::SpriteAtlas});
}

}  // namespace game
