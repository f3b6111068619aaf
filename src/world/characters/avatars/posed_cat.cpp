/*
 * At its start it sets a cat's avatar, playing `clip`, on its own object.
 */
#include "world/characters/avatars/posed_cat.h"

#include "engine/scene/scene_object.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void PosedCat::Start() {
  UIExtensions::SetAvatar(Owner(), UIAvatarSpec::Cat(clip));
}

}  // namespace game
