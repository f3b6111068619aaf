// Lets go of a location's pictures while it is not shown, and gives them back.
#pragma once

#include <cstdint>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class SpriteAtlasCellar final : public Component {
 public:
  void AttributeAtlasToLocation(std::uint32_t /*location*/, const std::string& /*atlas*/) {}  // stub: notes it
  void ShelvePrepare(std::uint32_t /*location*/) {}   // stub: begins a list of shelves
  void ShelveSprites(SceneObject&) {}                 // stub: those that came in bundles
  void RestoreSprites(std::uint32_t /*location*/) {}  // stub: the same
};

class MissingSpriteRecovery {
 public:
  void RecoverMissingSprites(SceneObject&) {}  // stub: those whose bundle was unloaded
};

}  // namespace game
