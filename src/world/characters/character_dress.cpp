/*
 * Keeps the dresses a character has worn as instances below it and shows one at a time. The first
 * time a prefab is worn, its parts are bound to the sprite renderers of the bones they name; later
 * it is only shown again. A worn part lends its sprite to the bone, and a hidden one gives the
 * bare sprite back.
 */
#include "world/characters/character_dress.h"

#include "assets/assets.h"
#include "common/object_tree.h"
#include "save/configs.h"
#include "world/characters/character.h"

namespace game {
namespace {

void CollectBones(SceneObject& bone, std::map<std::string, Ref<SceneObject>>& name2bone) {
  // Of several bones with one name, the last one visited is kept.
  name2bone[bone.Name()] = &bone;
  for (int i = 0; i < bone.ChildCount(); ++i) CollectBones(bone.Child(i), name2bone);
}

void ShowDress(SceneObject& dress, bool worn) {
  dress.SetActive(worn);
  for (DressPart* part : GetComponentsRecursive<DressPart>(dress)) part->Show(worn);
}

}  // namespace

void DressPart::Bind(SpriteRenderer* of_bone) {
  renderer = of_bone;
  bare = of_bone ? of_bone->sprite : nullptr;
}

void DressPart::Show(bool worn) {
  if (renderer) renderer->sprite = worn ? sprite : bare;
}

void CharacterDress::Init(Character& character) {
  root_bone = &GetChild(Owner(), character.proto->dress_root_bone);
  if (name2bone.empty()) CollectBones(*root_bone, name2bone);
  default_dress = character.configs->Find<ProtoDress>(character.proto->default_dress);
}

// While the bundle of a dress is missing, the default one is worn: without any the character has no body.
void CharacterDress::Equip(const ProtoDress& dress) {
  // Has to come before a new dress is bound: Bind records the bone's current sprite as the bare
  // one, and that must not be the sprite of the old dress.
  for (const Ref<SceneObject>& worn : equipped_dress) ShowDress(*worn, false);
  if (!TryEnableDress(dress.prefab) && default_dress) TryEnableDress(default_dress->prefab);
  if (OnEquip) OnEquip();
}

bool CharacterDress::TryEnableDress(const std::string& prefab) {
  // A dress without a prefab counts as put on, so the default one doesn't step in.
  if (prefab.empty()) return true;
  const auto known = name2dress_index.find(prefab);
  if (known != name2dress_index.end()) {
    ShowDress(*equipped_dress[known->second], true);
    return true;
  }
  SceneObject* const instance = Assets::Request(prefab, {.parent = &Owner(), .can_be_null = true});
  if (!instance) return false;
  // Read before the instance is appended, so the size is its index: 0 for the first dress.
  name2dress_index[prefab] = equipped_dress.size();
  equipped_dress.emplace_back(instance);
  AttachBonesToDress(*instance);
  ShowDress(*instance, true);
  return true;
}

void CharacterDress::AttachBonesToDress(SceneObject& dress) {
  for (DressPart* part : GetComponentsRecursive<DressPart>(dress)) {
    const auto bone = name2bone.find(part->bone);
    part->Bind(bone == name2bone.end() ? nullptr : &AsComponent<SpriteRenderer>(*bone->second));
  }
}

}  // namespace game
