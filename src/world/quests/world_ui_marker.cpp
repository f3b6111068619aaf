/*
 * Places a window over a world object by carrying the object's position through two cameras: the
 * world camera turns it into a viewport point, and the interface's camera turns that point into a
 * place for the window. Init has to run first, since it stores the object, the camera and the
 * depth that LateUpdate relies on. LateUpdate then repeats the placement, or closes the window
 * once the object or the camera is gone.
 */
#include "world/quests/world_ui_marker.h"

#include "common/g.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/camera.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "world/camera/idle_camera_control.h"
#include "world/scene/world_scene.h"
#include "world/scene/world_scene_context.h"

namespace game {

void WorldUIMarker::Init(SceneObject* object, Vec3 offset, bool adjust_scale) {
  poi = object;
  world_offset = offset;
  this->adjust_scale = adjust_scale;
  world_camera = G::self->location_context->world->camera_component;
  // Read before the first Place, which replaces x and y but puts this depth back.
  local_z = Placement().Position().z;
  reference_cam_orth_size = AsComponent<IdleCameraControl>(G::self->Owner()).ZoomOrthSizeMin;
  AsComponent<Canvas>(Owner()).SetMode(CanvasMode::World);
  SetScale(1);
  Place();
}

void WorldUIMarker::PutOver(SceneObject* object, float y_offset, UIWindowBase& mark) {
  constexpr std::int32_t BELOW_ALL_WINDOWS = 999;
  AddComponentOnce<WorldUIMarker>(mark.Owner()).Init(object, y_offset, true);
  AsComponent<Canvas>(mark.Owner()).order = BELOW_ALL_WINDOWS;
  mark.anims->can_block_input = mark.anims->can_block_other_uis = false;
}

std::string WorldUIMarker::PathToInstance(std::string configured_path) {
  constexpr std::string_view PART = "visual/";
  // Replaces the first match alone: "a/visual/b" becomes "a/visual(Clone)/b". A path without the
  // part comes back unchanged, and so does one already converted.
  if (const std::size_t at = configured_path.find(PART); at != configured_path.npos)
    configured_path.replace(at, PART.size(), "visual(Clone)/");
  return configured_path;
}

Vec3 WorldUIMarker::GetWorldPosition() const {
  return poi ? poi->transform.Position() + world_offset : Vec3{};
}

void WorldUIMarker::LateUpdate() {
  if (!poi || !world_camera) {
    SetEnabled(false);
    return AsComponent<UIWindowBase>(Owner()).CloseSelf();
  }
  Place();
  // With a reference size of 4 and a camera size of 8 the zoom is 0.5, so the marker is drawn at
  // half its scale.
  if (adjust_scale) SetScale(reference_cam_orth_size / world_camera->Size());
}

void WorldUIMarker::Place() {
  const Vec3 seen = UI::camera->ViewportToWorld(world_camera->WorldToViewport(GetWorldPosition()));
  Placement().SetLocalPosition({seen.x, seen.y, local_z});
}

void WorldUIMarker::SetScale(float zoom) {
  const float scale = BASE_SCALE * UI::CameraSizeScaleFactor() * zoom;
  Placement().SetLocalScale({scale, scale, scale});
}

}  // namespace game
