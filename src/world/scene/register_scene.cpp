/*
 * Registers the component types of the world's scene with ComponentClass and the black-out window
 * with WindowClass. It belongs before the loading of the first layout that names one of these
 * types.
 */
#include "world/scene/register_scene.h"

#include "engine/scene/component_class.h"
#include "ui/loading/ui_loading_blackout.h"
#include "ui/windows/window_class.h"
#include "world/camera/game_camera.h"
#include "world/camera/idle_camera_bounds.h"
#include "world/camera/idle_camera_control.h"
#include "world/camera/spatial.h"
#include "world/camera/ui_intro_location_pan_animation.h"
#include "world/locations/ambient_area.h"
#include "world/locations/animated_location_object.h"
#include "world/locations/location_object.h"
#include "world/locations/lock_part.h"
#include "world/locations/markers.h"
#include "world/locations/object_animation.h"
#include "world/locations/visual_path.h"
#include "world/rendering/constraints.h"
#include "world/rendering/fading_object_on_offscreen.h"
#include "world/rendering/iso.h"
#include "world/rendering/light_buffer.h"
#include "world/rendering/material_helpers.h"
#include "world/rendering/render_queue.h"

namespace game {

void RegisterWorldScene() {
  // The list is in alphabetical order, which makes a missing or a double entry easy to spot. A
  // type added here needs its header among the includes above, too.
  ComponentClass::Register<AmbientArea>();
  ComponentClass::Register<AnimatedLocationObject>();
  ComponentClass::Register<CameraBlindAutoinit>();
  ComponentClass::Register<ColorForMaterial>();
  ComponentClass::Register<EditorSpriteAtlasBinder>();
  ComponentClass::Register<FadingObjectOnOffscreen>();
  ComponentClass::Register<GameCamera>();
  ComponentClass::Register<GroundConstraint>();
  ComponentClass::Register<IdleCameraBounds>();
  // WorldSceneContext looks for this component on the owner of G::self, to save its position
  // before a world goes and to read its FocusTargetSize.
  ComponentClass::Register<IdleCameraControl>();
  ComponentClass::Register<Iso>();
  ComponentClass::Register<IsoDepth>();
  ComponentClass::Register<IsoMask>();
  ComponentClass::Register<LightBuffer>();
  ComponentClass::Register<LightQuad>();
  // WorldScene::PrepareLocationObjects finds these by type below a location, hidden ones included.
  ComponentClass::Register<LocationObject>();
  ComponentClass::Register<LocationVfxOnCameraConstraint>();
  ComponentClass::Register<LockPart>();
  ComponentClass::Register<MaterialPropertyBlockHandler>();
  ComponentClass::Register<ObjectAnimation>();
  ComponentClass::Register<ObjectRenderQueue>();
  ComponentClass::Register<ParticlesSpriteViewer>();
  ComponentClass::Register<PlacementObjectsLightingScale>();
  ComponentClass::Register<PointConstraint>();
  ComponentClass::Register<QuestMarker>();
  ComponentClass::Register<RendererLayer>();
  ComponentClass::Register<RotationConstraint>();
  ComponentClass::Register<SavePlayModeTransform>();
  ComponentClass::Register<SetRenderQueue>();
  ComponentClass::Register<SetSpitePositionInAtlasToShader>();
  ComponentClass::Register<SpatialDataHolder>();
  ComponentClass::Register<UIBezierPointConstraint>();
  ComponentClass::Register<UIIntroLocationPanAnimation>();
  ComponentClass::Register<VisualPath>();
  // SwitchToScene asks for this window with WindowClass::Of when the transition is Blackout, and
  // shows no progress bar on it. The fan, its window for the default transition, is not registered
  // in this function.
  WindowClass::Register<UILoadingBlackout>(
      {.prefab = "ui/black_with_text", .sorting_layer = "Loading", .type = UIType::NONE, .has_tint = false});
}

}  // namespace game
