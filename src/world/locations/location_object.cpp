/*
 * Keeps the state of an object in a location and identifies it by a checksum of its full path.
 * SetState only stores, ShowState brings the look in line without a spawn, and SwitchAnimatedState
 * stores, plays the spawn and saves.
 */
#include "world/locations/location_object.h"

#include "assets/files/hash.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object_manager.h"
#include "world/locations/lock_part.h"

namespace game {

std::uint32_t LocationObject::GetUUID() const {
  // The id hangs on the path, so renaming the object or moving it in the tree gives it another id.
  return GetUUID(GetFullPath(Owner()));
}

std::uint32_t LocationObject::GetUUID(std::string_view full_path) {
  return Hash::CRC32(full_path);
}

void LocationObject::SetState(std::int32_t new_state, bool enabled) {
  state = new_state;
  is_enabled = enabled;
}

void LocationObject::ShowState() {
  // An inactive object shows nothing, so its look is left as it is.
  if (!Owner().IsActive()) return;
  if (auto* animated = Owner().Get<AnimatedLocationObject>()) animated->Idle();
  if (auto* lock = Owner().Get<LockPart>()) lock->Start();
}

void SwitchAnimatedState(LocationObject& object, std::int32_t new_state) {
  // Set before the save, which is given the object itself. Passing true also lets
  // Location::Activate show it again.
  object.SetState(new_state, true);
  if (auto* animated = object.Owner().Get<AnimatedLocationObject>()) animated->Spawn(false);
  if (G::InGame()) G::self->location_objects->SaveLocationObjectState(object);
}

}  // namespace game
