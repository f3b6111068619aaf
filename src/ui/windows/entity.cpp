/*
 * Does the entity work that needs no template: removing components, reporting a wrong root type
 * and giving objects back to the asset pool.
 */
#include "ui/windows/entity.h"

#include "core/log.h"
#include "engine/base/error.h"

namespace game {

void EntityComponent::ReleaseAndRemove(const std::type_info& as) {
  try {
    OnRelease();
  } catch (const std::exception& error) {
    // The exception goes no further than the log, so the component is still removed.
    Log::Error("Exception when calling " + BareName(as) + " OnRelease: " + error.what());
  }
  Owner().Remove(*this);
}

void Entity::FailInexact(const std::type_info& type, const std::string& prefab) {
  throw Error("EntityRoot is not exactly of type: " + BareName(type) + ", prefab: " + prefab);
}

void Entity::GiveBack(SceneObject& object) {
  Assets::Release(&object);
  object.SetParent(nullptr);
}

}  // namespace game
