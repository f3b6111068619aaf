// Which picture atlases must be loaded before each window.
#pragma once

#include <memory>
#include <vector>

#include "engine/engine_ns.h"
#include "ui/ui.h"

namespace game {

class UIExtraAtlasDeps final : public IUIExtraAssetDeps {
 public:
  static constexpr const char* CONF_FILE = "ext_config/ui_atlas_deps.bytes";

  static std::unique_ptr<UIExtraAtlasDeps> LoadConf() { return std::make_unique<UIExtraAtlasDeps>(); }  // stub: the file
  void AddAssetsToPreload(const WindowClass&, std::vector<Assets::PreloadRequest>&) override {}          // stub: the same
};

}  // namespace game
