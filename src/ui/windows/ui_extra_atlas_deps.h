// The picture atlases that must be loaded before each window.
#pragma once

#include <map>
#include <string>
#include <vector>

#include "assets/asset_loading.h"
#include "engine/base/engine_ns.h"
#include "records/content/dependencies.h"
#include "ui/ui.h"

namespace game {

class UIExtraAtlasDeps final : public IUIExtraAssetDeps {
 public:
  static std::string CONF_FILE() { return AssetLoading::SysFileFullName("ui_atlas_deps.bytes"); }
  static ConfUIAtlasDeps LoadConf();  // throws when the file can't be read

  explicit UIExtraAtlasDeps(const ConfUIAtlasDeps& conf);
  void AddAssetsToPreload(const WindowClass& ui_type, std::vector<Assets::PreloadRequest>& out_assets) override;

 private:
  std::map<std::string, std::vector<std::string>, std::less<>> atlases;  // by name of the window's class
};

}  // namespace game
