// Small components that put a character, or what belongs to it, in its place.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

// Brings a character from the pool back to where it stood the first time.
class CharacterInitialTransform final : public Component {
 public:
  void Init();

 private:
  bool is_init = false;
  Vec3 position;
  Quat rotation;
  Vec3 scale;
};

// A shadow that follows its target over the ground, at a height of its own.
class CharacterShadowConstraint final : public Component {
 public:
  static constexpr const char* NAME = "character_shadow";
  static void Fields(auto& field) {
    field("target", &CharacterShadowConstraint::target);
    field("offset", &CharacterShadowConstraint::offset);
  }

  void OnEnabled() override { CharacterShadowConstraintFunc(); }
  void LateUpdate() override { CharacterShadowConstraintFunc(); }
  void Rebind(const CloneMap& map) override { target = map(target); }

  Ref<SceneObject> target;
  Vec3 offset;

 private:
  void CharacterShadowConstraintFunc();
};

// A character that is part of a location's layout and plays its idle cutscene there.
class PrefabCharacter final : public Component {
 public:
  static constexpr const char* NAME = "prefab_character";
  static void Fields(auto& field) {
    field("character", &PrefabCharacter::CharacterStrid);
    field("idle_cutscene", &PrefabCharacter::CharacterIdleCutsceneOverride);
    field("point", &PrefabCharacter::Point);
  }

  void OnCreated() override;

  std::string CharacterStrid;
  std::string CharacterIdleCutsceneOverride;  // empty: the prototype's
  int Point = 0;                              // a CutscenePoint
};

}  // namespace game
