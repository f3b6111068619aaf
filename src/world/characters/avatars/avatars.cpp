/*
 * Builds the characters that windows show. The fullest CreateAvatar loads a puppet with a copy of
 * the equipment, and the one that takes a finished character puts it on the pivot, loads its clips
 * and has the TextureRender above draw it. SetAvatar adds the playing of a clip and an idle one. A
 * guard component on the pivot ties the puppet and its equipment to that place.
 */
#include "world/characters/avatars/avatars.h"

#include "assets/assets.h"
#include "common/g.h"
#include "engine/base/log.h"
#include "engine/motion/animator.h"
#include "save/configs.h"
#include "ui/ui_extensions.h"
#include "world/characters/animation_player.h"
#include "world/characters/avatars/texture_render.h"
#include "world/wardrobe/equipment_manager.h"

namespace game::UIExtensions {
namespace {

constexpr std::int32_t AVATAR_SORTING_ORDER = 1000;

// AvatarLifecycleGuard lies on a pivot and keeps what its avatar needs, for as long as that stands there.
class AvatarLifecycleGuard final : public Component {
 public:
  // Setting the same character again must not destroy it, hence the comparison; any other one that
  // stood here goes.
  void Hold(Character& avatar) {
    if (avatar_3d && avatar_3d != &avatar) avatar_3d->Destruct();
    avatar_3d = &avatar;
  }

  // The character has only a plain pointer to this, so the guard has to own it while the avatar
  // stands.
  std::unique_ptr<EquipmentManager> equipment;

 private:
  Ref<Character> avatar_3d;
};

}  // namespace

Character& SetAvatar(SceneObject& pivot, const UIAvatarSpec& spec) {
  Character& avatar = SetAvatar(pivot, spec.character_strid, spec.clip_name, spec.clip_name_idle,
                                spec.override_dress_id, spec.override_skin_id);
  // The item comes after the avatar is made, because CreateAvatar ends by freeing the hands.
  if (spec.HasHandItem()) avatar.EquipToHands(spec.ToCutsceneHands());
  avatar.Placement().SetLocalPosition(spec.local_pos);
  return avatar;
}

Character& SetAvatar(SceneObject& pivot, const std::string& character_strid, const std::string& clip_name,
                     const std::string& clip_name_idle, std::uint32_t force_dress_id, std::uint32_t force_skin_id) {
  Character& avatar = CreateAvatar(pivot, character_strid, force_dress_id, force_skin_id, *G::self->conf,
                                   Character::PrefabKind::Emotion, {clip_name, clip_name_idle});
  auto& clips = AsComponent<ClipPlayer>(avatar.Owner());
  clips.Queue(clip_name, QueueMode::Now);
  if (!clip_name_idle.empty()) clips.Queue(clip_name_idle, QueueMode::AfterOthers);
  return avatar;
}

Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, std::uint32_t force_dress_id,
                        std::uint32_t force_skin_id, Configs& configs, Character::PrefabKind kind,
                        const ClipNames& clip_names) {
  const auto& proto = configs.Get<ProtoCharacter>(character_strid);
  // The forced dress and skin go into a copy, so the player's own equipment stays as it is. An id
  // of 0 leaves what the copy already has.
  std::unique_ptr<EquipmentManager> equipment = G::GetEquipment(configs).Clone();
  if (force_dress_id != 0) equipment->StoreDress(proto.id, force_dress_id, nullptr);
  if (force_skin_id != 0) equipment->StoreSkin(proto.id, force_skin_id);
  Character& avatar = Character::Load(proto, configs, TryGetEmotionalPrefab(proto, kind),
                                      {.suffix = "_avatar", .equipment = equipment.get(), .passive = true});
  if (const std::uint32_t indoors = equipment->GetVariantDressId(proto.id, EnumDressVariant::Default))
    avatar.DressEquip(indoors);
  CreateAvatar(pivot, avatar, clip_names);
  // The guard surely exists now, since the call above adds it. Only after that call has replaced
  // the old avatar is the old equipment let go.
  pivot.Get<AvatarLifecycleGuard>()->equipment = std::move(equipment);
  return avatar;
}

Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, Character::PrefabKind kind,
                        const ClipNames& clip_names) {
  return CreateAvatar(pivot, character_strid, 0, 0, *G::self->conf, kind, clip_names);
}

Character& CreateAvatar(SceneObject& pivot, const std::string& character_strid, const ClipNames& clip_names) {
  return CreateAvatar(pivot, character_strid, Character::PrefabKind::Emotion, clip_names);
}

Character& CreateAvatar(SceneObject& pivot, Character& character, const ClipNames& clip_names) {
  pivot.GetOrAdd<AvatarLifecycleGuard>().Hold(character);
  // Both of these would pose the puppet too, so they are switched off and the clip player alone
  // moves it.
  DisableIfExists<AnimationPlayer>(character);
  DisableIfExists<Animator>(character);
  SceneObject& avatar = character.Owner();
  avatar.SetActive(true);
  avatar.SetParent(&pivot, Keep::Local);
  PreloadClips(avatar, clip_names);
  auto* render = pivot.GetInParents<TextureRender>();
  if (!render) FailMissingComponent(pivot, typeid(TextureRender));
  // Setup gives its layer to all that stands below it, so the avatar must have its parent by now.
  render->Setup();
  SetAvatarRendererSortingOrder(avatar);
  character.FreeHands();
  return character;
}

const std::string& TryGetEmotionalPrefab(const ProtoCharacter& character, Character::PrefabKind kind) {
  // The return type is written out because the lambda would otherwise return a copy, and the
  // function a reference to a string that is gone.
  const auto or_base = [&](const std::string& prefab) -> const std::string& {
    return prefab.empty() ? character.prefab : prefab;
  };
  switch (kind) {
    case Character::PrefabKind::Base: return character.prefab;
    case Character::PrefabKind::Shop: return or_base(character.shop_prefab);
    case Character::PrefabKind::Fact: return or_base(character.fact_prefab);
    default: return or_base(character.emotion_prefab);
  }
}

// A puppet from the pool has the states of its last use, which are set as new ones are.
void PreloadClips(SceneObject& avatar, const ClipNames& clip_names) {
  auto& clips = avatar.GetOrAdd<ClipPlayer>();
  clips.Stop();
  for (const std::string& name : clip_names) {
    if (name.empty()) continue;
    auto clip = RequestClip(name);
    if (!clip) continue;
    ClipState& state = clips.AddClip(std::move(clip), name);
    // The address is compared, not the text, so only the last place in the list counts. With
    // {"bow", ""} the empty name is skipped and "bow" loops only if its clip does. The flag is
    // read through the state, as `clip` was moved from.
    state.loops = state.clip->loops || &name == &clip_names.back();
    state.speed = 1;
  }
}

void SetAvatarRendererSortingOrder(SceneObject& avatar) {
  SetRendererSortingOrderRecursive(avatar, AVATAR_SORTING_ORDER);
}

}  // namespace game::UIExtensions
