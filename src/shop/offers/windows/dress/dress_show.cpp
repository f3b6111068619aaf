#include "shop/offers/windows/dress/dress_show.h"

#include "common/g.h"
#include "engine/motion/clip_player.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/animated_dressed_character.h"
#include "world/characters/avatars/avatars.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {

DressShow::DressShow(SceneObject& avatar_pivot, Component& window, const ProtoDress& dress)
    : pivot(&avatar_pivot), window(&window), dress(dress) {}

DressShow::~DressShow() = default;

void DressShow::ShowAsUsual() {
  Configs& configs = *G::self->conf;
  const EquipmentManager& equipment = *G::self->equipment_manager;
  const auto wearer = std::uint32_t(dress.character);
  const auto& poses = equipment.GetWardrobeAnimations(wearer);
  Character& avatar = UIExtensions::CreateAvatar(*pivot, configs.StrID(wearer), equipment.GetDefaultDress(wearer).id, 0,
                                                 configs, Character::PrefabKind::Emotion, poses.all);
  AsComponent<ClipPlayer>(avatar.Owner()).Play(poses.idle);
}

void DressShow::PutOnDress() {
  in_new_dress =
      std::make_unique<AnimatedDressedCharacter>(*pivot, *window, dress, *G::self->conf, *G::self->equipment_manager);
  in_new_dress->SetupCharacterAvatar(in_new_dress->GetDefaultSkinId(dress.character));
}

}  // namespace game
