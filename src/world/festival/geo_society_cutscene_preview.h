// GeoSocietyCutscenePreview shows festival zones as a cutscene wants them, and puts them back afterwards.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class WorldScene;
struct ProtoGeoSocietyLocationTheme;

struct CutsceneGeoSocietyPreset {
  const ProtoGeoSocietyLocationTheme* theme = nullptr;
  std::int64_t decor_mask = 0;
};

class GeoSocietyCutscenePreview {
 public:
  Task<void> Preview(std::vector<CutsceneGeoSocietyPreset>, WorldScene&, bool /*wait_theme*/) {
    co_return;  // stub: the zones take the presets' themes
  }
  void Rollback() {}  // stub: and their own again
};

}  // namespace game
