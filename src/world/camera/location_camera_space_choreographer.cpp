/*
 * Computes the area in which actors count as near the camera, from the camera's place now and at
 * the last update. The base class's update asks for that area and tells the actors; only
 * afterwards is the place remembered, or the step would be zero and the area would never lie
 * ahead.
 */
#include "world/camera/location_camera_space_choreographer.h"

#include "common/object_tree.h"
#include "engine/drawing/camera.h"

namespace game {

LocationCameraSpaceChoreographer& LocationCameraSpaceChoreographer::Setup(Camera& camera) {
  auto* existing = camera.Owner().Get<LocationCameraSpaceChoreographer>();
  shared = existing ? existing : &Create(camera);
  return *shared;
}

LocationCameraSpaceChoreographer& LocationCameraSpaceChoreographer::Create(Camera& camera) {
  auto& made = camera.Owner().Add<LocationCameraSpaceChoreographer>();
  made.cam = &camera;
  made.space = std::make_unique<SharedCameraSpace>();
  made.db = std::make_unique<NaiveRectList2D>();
  // This needs both the camera and the space set above, and it makes the first step zero.
  made.prev_coord = made.CameraCoord();
  return made;
}

Rect LocationCameraSpaceChoreographer::GetCurrentActiveArea() const {
  if (!cam || !space) return {};
  const Vec2 coord = CameraCoord();
  const Vec2 view = CalcViewportExtents(*cam);
  const Vec2 step = coord - prev_coord;
  // With a view of 5 and a factor of 1.5, half is 7.5 and ahead 2.5: moving right, the area runs
  // from 5 behind the camera to 10 before it.
  const Vec2 ahead = Vec2{Sign(step.x) * view.x, Sign(step.y) * view.y} * (ActiveAreaSizeMult - 1);
  const Vec2 half = view * ActiveAreaSizeMult;
  const Vec2 corner = coord - half + ahead;
  return {corner.x, corner.y, 2 * half.x, 2 * half.y};
}

void LocationCameraSpaceChoreographer::Update() {
  SpatialChoreographer2D::Update();
  prev_coord = CameraCoord();
}

float LocationCameraSpaceChoreographer::Sign(float step) {
  if (std::abs(step) < 0.01f) return 0;
  return step >= 0 ? 1 : -1;
}

Vec2 LocationCameraSpaceChoreographer::CameraCoord() const {
  return space->ToLocal(cam->Placement().Position());
}

}  // namespace game
