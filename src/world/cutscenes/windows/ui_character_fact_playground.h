// UICharacterFactPlayground is the little stage of a fact card, on which the character idles and now and then acts.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"

namespace engine {
class CanvasGroup;
}

namespace game {

class Character;
class Configs;
struct ProtoCharacter;
struct ProtoCharacterAnimationWithCustomization;

class UICharacterFactPlayground final : public Component {
 public:
  void OnCreated() override;
  Task<void> SetupCharacterAvatar();  // never ends, unless the character has nothing but its idle clip

  const ProtoCharacter* character = nullptr;
  std::uint32_t fact_number = 0;
  Ref<SceneObject> pivot;
  Configs* configs = nullptr;

 private:
  using Animations = std::vector<const ProtoCharacterAnimationWithCustomization*>;

  Animations GetAnimations() const;  // the idle one is the last
  Task<void> FadeIn(double loading_seconds);
  Task<void> PlayAnimations(Ref<Character> avatar, Animations animations);

  Ref<CanvasGroup> playground;
};

}  // namespace game
