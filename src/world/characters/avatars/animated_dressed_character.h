// AnimatedDressedCharacter shows a dress on its wearer, who goes through the wardrobe's poses again and again.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/task.h"
#include "world/characters/character.h"

namespace game {

class AnimatedDressedCharacter {
 public:
  // The host runs the animation, which ends with it or with this.
  AnimatedDressedCharacter(SceneObject& avatar_pivot, Component& mono, const ProtoDress& dress, Configs& configs,
                           EquipmentManager& equipment_manager);
  AnimatedDressedCharacter(const AnimatedDressedCharacter&) = delete;
  ~AnimatedDressedCharacter() { Dispose(); }

  // Without a skin and poses of its own, the character has the usual ones.
  void SetupCharacterAvatar(std::uint32_t force_skin_id = 0, std::vector<std::string> poses = {});
  std::uint32_t GetDefaultSkinId(EnumCharacter character) const;  // 0 for none
  void Dispose() { avatar_character_coroutine.Stop(); }

  Ref<Character> avatar_character;

 private:
  Configs& configs;
  Ref<SceneObject> avatar_pivot;
  Ref<Component> mono;
  const ProtoDress& preview_dress_proto;
  EquipmentManager& equipment_manager;
  Routine avatar_character_coroutine;
};

}  // namespace game
