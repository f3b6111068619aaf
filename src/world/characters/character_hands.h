// CharacterHands shows items in a character's hands, and keeps those that it has made for the next time.
#pragma once

#include <map>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class Character;
struct ProtoHandItem;

class HandItem final : public Component {
 public:
  HandItem& Init(const ProtoHandItem& item) {
    proto = &item;
    return *this;
  }

  const ProtoHandItem* proto = nullptr;
};

class CharacterHands final : public Component {
 public:
  struct Hand {
    Ref<SceneObject> hand;
    std::map<std::string, Ref<SceneObject>> items;  // by layout
  };

  void Init(Character& character);
  // Equip and Clear ignore a hand that the character does not have.
  void Equip(const std::string& hand, const std::string& animation, const ProtoHandItem& item);
  void Clear(const std::string& hand);

 private:
  static void Clear(Hand& hand);
  static void AnimationForHandItem(SceneObject& item, const std::string& animation);
  void Show(Hand& hand, const ProtoHandItem& item);

  std::map<std::string, Hand> hands;
};

}  // namespace game
