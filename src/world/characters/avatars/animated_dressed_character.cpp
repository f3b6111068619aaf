/*
 * Puts an avatar on a pivot, dresses it in the preview variant of a dress and starts a routine
 * that shows one pose after another. The routine runs on the host component, and each new setup
 * replaces the one before it.
 */
#include "world/characters/avatars/animated_dressed_character.h"

#include "common/object_tree.h"
#include "engine/motion/clip_player.h"
#include "events/ui/gvnt_helper.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"
#include "world/characters/avatars/texture_render.h"
#include "world/characters/character_dress.h"
#include "world/wardrobe/equipment_manager.h"

namespace game {
namespace {

constexpr float DRESS_PREVIEW_FADE_TIME = 0.25f;

Task<void> PlayDressPreview(Ref<ClipPlayer> clips, std::vector<std::string> names) {
  // Names without a clip go first, as the loop looks up the clip's length unchecked. With no names
  // left it ends at once, which also keeps the modulo from dividing by zero.
  std::erase_if(names, [&](const std::string& name) { return !clips || !clips->Find(name); });
  for (std::size_t turn = 0; clips && !names.empty(); ++turn) {
    const std::string& name = names[turn % names.size()];
    clips->CrossFade(name, DRESS_PREVIEW_FADE_TIME);
    // The same pose is queued behind itself, so that there is something to play should the wait
    // end a little late.
    clips->Queue(name, QueueMode::AfterOthers);
    co_await Seconds{clips->Find(name)->clip->length};
  }
}

}  // namespace

AnimatedDressedCharacter::AnimatedDressedCharacter(SceneObject& avatar_pivot, Component& mono, const ProtoDress& dress,
                                                   Configs& configs, EquipmentManager& equipment_manager)
    : configs(configs),
      avatar_pivot(&avatar_pivot),
      mono(&mono),
      preview_dress_proto(UIGvntHelper::GetPreviewVariant(dress, configs)),
      equipment_manager(equipment_manager) {}

void AnimatedDressedCharacter::SetupCharacterAvatar(std::uint32_t force_skin_id, std::vector<std::string> poses) {
  const EnumCharacter own = preview_dress_proto.character;
  // A dress for anyone needs some wearer to be shown on, and that is Rire.
  const EnumCharacter wearer = own == EnumCharacter::Any ? EnumCharacter::Rire : own;
  const auto& proto = configs.Get<ProtoCharacter>(std::uint32_t(wearer));
  if (poses.empty()) poses = equipment_manager.GetWardrobeAnimations(proto.id).all;
  const std::uint32_t skin_id = force_skin_id != 0 ? force_skin_id : GetDefaultSkinId(wearer);
  const auto kind = wearer == EnumCharacter::Ferret ? Character::PrefabKind::Fact : Character::PrefabKind::Emotion;
  avatar_character = &UIExtensions::CreateAvatar(*avatar_pivot, proto.strid, 0, skin_id, configs, kind, poses);

  SceneObject& avatar = avatar_character->Owner();
  AsComponent<CharacterDress>(avatar).Equip(preview_dress_proto);
  // The dress came after CreateAvatar had set the render layers, so what it added needs them too.
  avatar_pivot->GetInParents<TextureRender>()->Refresh();
  // The old routine must stop first, or two would go on side by side.
  Dispose();
  avatar_character_coroutine = mono->StartRoutine(PlayDressPreview(&AsComponent<ClipPlayer>(avatar), std::move(poses)));
}

std::uint32_t AnimatedDressedCharacter::GetDefaultSkinId(EnumCharacter character) const {
  return character == EnumCharacter::Rire ? configs.ValidID(UIAvatarSpec::RIRE_DEFAULT_SKIN) : 0;
}

}  // namespace game
