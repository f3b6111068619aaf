// DressShow lets the wearer of a festive dress try it on in a window: as usual first, and then in the new one.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class AnimatedDressedCharacter;
struct ProtoDress;

class DressShow {
 public:
  // The window runs the poses, which end with it or with this.
  DressShow(SceneObject& avatar_pivot, Component& window, const ProtoDress& dress);
  ~DressShow();

  void ShowAsUsual();
  void PutOnDress();  // and they go through their poses in it

 private:
  Ref<SceneObject> pivot;
  Ref<Component> window;
  const ProtoDress& dress;
  std::unique_ptr<AnimatedDressedCharacter> in_new_dress;
};

}  // namespace game
