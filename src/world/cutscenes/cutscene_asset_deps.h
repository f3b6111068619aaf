// The assets that a cutscene needs, so that they can be loaded while the player still looks at the scene before.
#pragma once

#include <vector>

#include "assets/assets.h"

namespace game {

struct CutsceneProtoScene;

namespace AssetDepsExtension {

void BuildAssetDeps(const CutsceneProtoScene& scene, std::vector<Assets::PreloadRequest>& resources);  // replaces them

}  // namespace AssetDepsExtension
}  // namespace game
