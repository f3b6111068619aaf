// CharacterDress puts dresses on a puppet. A dress is a layout of parts, each of which names the bone that shows it.
#pragma once

#include <cstddef>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/scene/scene_object.h"

namespace game {

class Character;
struct ProtoDress;

// Takes the place of a bone's own picture, and so its place among the puppet's other pictures.
class DressPart final : public Component {
 public:
  static constexpr const char* NAME = "dress_part";
  static void Fields(auto& field) {
    field("bone", &DressPart::bone);
    field("sprite", &DressPart::sprite);
  }

  void Bind(SpriteRenderer* of_bone);  // none: the wearer lacks the bone, and the part is not shown
  void Show(bool worn);

  std::string bone;
  Ref<Sprite> sprite;

 private:
  Ref<SpriteRenderer> renderer;
  Ref<Sprite> bare;
};

class CharacterDress final : public Component {
 public:
  void Init(Character& character);  // throws when the skeleton is missing
  void Equip(const ProtoDress& dress);

  std::function<void()> OnEquip;

 private:
  bool TryEnableDress(const std::string& prefab);  // false: it isn't on the device
  void AttachBonesToDress(SceneObject& dress);

  std::vector<Ref<SceneObject>> equipped_dress;  // every one that it has worn
  std::map<std::string, std::size_t> name2dress_index;
  std::map<std::string, Ref<SceneObject>> name2bone;
  Ref<SceneObject> root_bone;
  const ProtoDress* default_dress = nullptr;
};

}  // namespace game
