// The choreographer on the world's camera: its area is larger than the view, and lies ahead of a camera that moves.
#pragma once

#include "world/camera/spatial.h"

namespace engine {
class Camera;
}

namespace game {

class LocationCameraSpaceChoreographer final : public SpatialChoreographer2D {
 public:
  static LocationCameraSpaceChoreographer& Setup(Camera& camera);  // the camera's, or a new one; it is the shared one
  static LocationCameraSpaceChoreographer& Create(Camera& camera);

  Rect GetCurrentActiveArea() const override;
  void Update() override;

  inline static Ref<LocationCameraSpaceChoreographer> shared;
  float ActiveAreaSizeMult = 1.5f;

 private:
  static float Sign(float step);
  Vec2 CameraCoord() const;

  Ref<Camera> cam;
  Vec2 prev_coord;
};

}  // namespace game
