#include "world/locations/lock_part.h"

#include "common/object_tree.h"
#include "world/locations/location_object.h"

namespace game {

void LockPart::Lock() {
  ChangeSpriteMaterial(Owner(), lock_material);
}

void LockPart::Unlock() {
  ChangeSpriteMaterial(Owner(), unlock_material);
}

void LockPart::Start() {
  if (AsComponent<LocationObject>(Owner()).state == 1)
    Unlock();
  else
    Lock();
}

}  // namespace game
