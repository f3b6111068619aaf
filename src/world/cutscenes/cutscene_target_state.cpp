/*
 * Takes a snapshot of an object's activity, local placement, location state and stored clothes,
 * and writes it back later. Load relies on an earlier Save, and a forced Save replaces the
 * snapshot that Load would restore.
 */
#include "world/cutscenes/cutscene_target_state.h"

#include "world/characters/character.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object.h"

namespace game {

void CutsceneTargetState::Save(bool force) {
  if (init && !force) return;
  init = true;
  is_activate = Owner().IsActiveSelf();
  position = Placement().LocalPosition();
  rotation = Placement().LocalRotation();
  if (const auto* object = Owner().Get<LocationObject>()) state = object->state;
  if (const auto* character = Owner().Get<Character>()) {
    const ProtoDress* dress = character->DressGetStored();
    const ProtoCharacterSkin* skin = character->SkinGetStored();
    // Zero means that nothing was stored. Load turns it back into the default dress, or into a
    // null skin.
    dress_id = dress ? dress->id : 0;
    skin_id = skin ? skin->id : 0;
  }
}

void CutsceneTargetState::Load() {
  if (!init) return;
  Owner().SetActive(is_activate);
  Placement().SetLocalPosition(position);
  Placement().SetLocalRotation(rotation);
  if (auto* object = Owner().Get<LocationObject>()) object->SetState(state, is_activate);
  auto* animated = Owner().GetInChildren<AnimatedLocationObject>(Search::AlsoInactive);
  // An object that goes back to being hidden is not set idling.
  if (animated && is_activate) animated->Idle();  // of the state that it has again
  auto* character = Owner().Get<Character>();
  if (!character) return;
  dress_id != 0 ? character->DressEquip(dress_id) : character->DressEquipDefault();
  skin_id != 0 ? character->SkinEquip(skin_id) : character->SkinEquip(nullptr);
  character->FreeHands();
}

}  // namespace game
