// CharacterFocus is something that a character looks at: it tells how head and body would have to turn for that.
#pragma once

#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace game {

class CharacterFocus final : public Component {
 public:
  static constexpr float MAX_HEAD_ANGLE = 60;  // degrees; beyond it the body joins in
  static constexpr float MAX_BODY_ANGLE = 15;

  struct FocusRotation {
    Quat head, body;
  };

  CharacterFocus& Init(Quat head_rotation, Quat body_rotation);  // as they are at rest, in the world
  bool IsEmpty() const { return !target; }
  FocusRotation GetFocusRotation(Quat body, Quat head) const;

  void Start() override { default_rotation = Placement().LocalRotation(); }

  Ref<SceneObject> target;
  Ref<SceneObject> poi;  // a point that cutscenes place and make the target

 private:
  SceneObject& MakeFocus(const std::string& name, Quat rotation);

  Ref<SceneObject> head_focus, body_focus;
  Quat default_rotation;
};

}  // namespace game
