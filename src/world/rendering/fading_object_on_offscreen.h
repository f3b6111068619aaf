// FadingObjectOnOffscreen is seen only while a certain point is not: a roof that lifts when the player looks inside.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"

namespace engine {
class Animator;
class Camera;
}  // namespace engine

namespace game {

class FadingObjectOnOffscreen final : public Component {
 public:
  static constexpr const char* NAME = "fading_on_offscreen";
  static void Fields(auto& field) { field("target", &FadingObjectOnOffscreen::_target); }

  void Start() override;
  void Update() override;
  void Rebind(const CloneMap& copy) override { _target = copy(_target); }

 private:
  bool TargetIsInView() const;

  Ref<SceneObject> _target;
  Ref<Camera> _camera;
  Ref<Animator> _thisAnimator;
  bool _visible = true;
};

}  // namespace game
