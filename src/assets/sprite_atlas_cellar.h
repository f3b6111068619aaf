// SpriteAtlasCellar lets go of the pictures that a location has from bundles while it is not shown, so that the bundles
// can be unloaded and the location's objects stay. It gives each object its picture back afterwards.
#pragma once

#include <cstdint>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class SpriteShelfBase;  // what one renderer or mask has shown

class SpriteAtlasCellar final : public Component {
 public:
  void AttributeAtlasToLocation(std::uint32_t location, const std::string& atlas_path);
  void ShelvePrepare(std::uint32_t location);  // what is shelved from now on is this location's
  void ShelveSprites(SceneObject& object);
  void RestoreSprites(std::uint32_t location);

 private:
  std::map<std::uint32_t, std::vector<Ref<SpriteShelfBase>>> sprite_shelves_by_location;
  std::uint32_t current_shelve_location_id = 0;
  std::map<std::uint32_t, std::set<std::string>> atlas_tags_by_location;
  bool restoring_in_progress = false;
};

// MissingSpriteRecovery is for objects that return without their location: from a pool, or before it is restored.
class MissingSpriteRecovery {
 public:
  static void RecoverMissingSprites(SceneObject& object);
};

}  // namespace game
