// CutsceneCameraFocus is what the world's camera looks at: cutscenes move its object, and the camera keeps its
// distance.
#pragma once

#include <optional>

#include "engine/scene/component.h"
#include "world/cutscenes/model/blending_guide.h"

namespace engine {
class Camera;
}

namespace game {

class CutsceneCameraFocus final : public Component {
 public:
  struct Blending {
    Vec3 source;
    BlendingGuide guide;
  };

  void Init(Camera& camera);  // goes to the spot of the ground that the camera looks at
  Camera* target_camera() const { return _camera.Get(); }
  void target_camera(Camera& camera);
  void BlendFrom(Vec3 from_position, BlendingGuide guide) { blending.emplace(from_position, std::move(guide)); }
  bool IsBlending() const { return blending && !blending->guide.IsComplete(); }

  void LateUpdate() override;

 private:
  Ref<Camera> _camera;
  Vec3 offset;
  std::optional<Vec3> prev_position;  // for which the camera stands; none while it is on its way
  std::optional<Blending> blending;
};

}  // namespace game
