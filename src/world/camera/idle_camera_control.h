// IdleCameraControl lets the player drag and zoom the world between levels, and flies the camera to what the game
// wants to show. It sits on the game's root; the idle mode gives it the camera and switches it on and off.
//
// The camera's place is kept in relative coordinates: along its own right and up axes, from where it stands when the
// location's bounds are in the middle of the screen.
#pragma once

#include <functional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/input/event_system.h"
#include "engine/scene/scene_object.h"
#include "records/world/presentation_enums.h"
#include "world/camera/camera_focus_data.h"

namespace game {

class IdleCameraBounds;

class IdleCameraControl final : public Component {
 public:
  static constexpr const char* NAME = "idle_camera_control";
  static void Fields(auto& field) {
    field("zoom_min", &IdleCameraControl::ZoomOrthSizeMin);
    field("zoom_max", &IdleCameraControl::ZoomOrthSizeMax);
    field("zoom_extra", &IdleCameraControl::ZoomOrthSizeExtraPercent);
    field("zoom_resistance_time", &IdleCameraControl::ZoomResistanceTime);
    field("pinch_sensitivity", &IdleCameraControl::ZoomPinchSensitivity);
    field("wheel_sensitivity", &IdleCameraControl::ZoomWheelSensitivity);
    field("focus_size", &IdleCameraControl::FocusTargetSize);
    field("focus_max_size", &IdleCameraControl::FocusMaxSize);
    field("pan_inertia_time", &IdleCameraControl::PanInertiaTimeSec);
    field("pan_resistance", &IdleCameraControl::PanResistanceForce);
  }
  static constexpr const char* KEY_STAGE = "IdleCameraControl_CurrentStage";

  static IdleCameraControl& AddOnce(SceneObject& root);  // tuned as the layout "main/idle_camera" says

  // The stage tells which of a location's bounds apply. It is kept on the device.
  static EnumCameraBoundsStage current_stage();
  static void current_stage(EnumCameraBoundsStage stage);
  void SetStage(EnumCameraBoundsStage stage);
  EnumCameraBoundsStage GetStage() const { return current_stage(); }

  // Flights; each answers its duration in seconds, 0 when nothing moves. A size of 0 keeps the zoom.
  // A new one takes over from wherever the one before has got to.
  float FocusCameraOn(const SceneObject& object) { return FocusCameraOn(object.transform.Position(), 0); }
  float FocusCameraOn(Vec3 position, float orth_size);
  float FocusCamera(CameraFocusData spec);
  void FocusCameraNow(const SceneObject& object);
  std::function<void()> WayBack();  // a flight to what the player sees now
  static float CalcFocusDuration(float distance, float source_size, float target_size);

  // Questions; the camera stays as it is.
  bool IsInViewport(const std::vector<Vec3>& points) const;  // clear of the screen's edges and the HUD
  bool TryFindFocusOnManyOjects(const std::vector<Vec3>& points, float max_cam_zoom, Vec3& position, float& size);
  Vec3 GetPositionToFocusOn(Vec3 point) const;
  Vec3 GetPositionToFocusOn(const SceneObject& object, float orth_size) const;
  Vec3 GetPositionToFocusOnRestricted(Vec3 point, float orth_size) const;
  Vec3 GetCameraGroundPosition(Vec3 camera_position) const;
  Vec2 viewport_extents() const { return extents; }

  // The view that the player had, while something else is shown. It serves once.
  void SavePosition();
  void ApplySavedPosition();
  void DeleteSavedPosition();

  void OnEnabled() override;
  void Update() override;

  Ref<Camera> cam;
  Ref<SceneObject> BoundsSearchRoot;  // none: the whole scene

  float ZoomOrthSizeMin = 1.875f;
  float ZoomOrthSizeDefault = 1.875f;
  float ZoomOrthSizeMax = 4;
  float ZoomOrthSizeExtraPercent = 0.1f;  // by which a gesture may overshoot
  float ZoomResistanceTime = 0.06f;
  float ZoomPinchSensitivity = 0.005f;  // size for a pixel
  float ZoomWheelSensitivity = 0.1f;    // size for a step
  float FocusTargetSize = 1.875f;
  float FocusMaxSize = 3.5f;  // to which a flight zooms out on its way
  float PanInertiaTimeSec = 0.08f;
  float PanResistanceForce = 8;  // units a second at the hard edge

 private:
  // The player's hand
  void TryStartPan();
  void StopPan();  // at once, without coasting
  void UpdatePan();
  void UpdatePinchZoom();
  void UpdateMouseWheelZoom();
  void UpdatePanInertia();
  void Zoom(float diff);
  bool IsPointerOverUI();
  Vec2 GetPanPosition() const;

  // Bounds
  void ResolveBounds();
  static const IdleCameraBounds& PickBounds(const std::vector<IdleCameraBounds*>& all);
  Vec3 GetBoundsOriginPos(Vec3 point) const;
  void RestrictWithinBounds();
  Vec3 RestrictWithinBounds(Rect bounds, Vec3 position, float orth_size) const;
  Vec2 RestrictWithinBoundsRel(Rect bounds, Vec2 position) const;
  static Vec2 CalcBoundsExcess(Rect bounds, Vec2 position, Vec2 half_view);
  Vec2 CalcResistanceRel(Vec2 position) const;
  static float CalcResistanceRatio(float v, float min, float max);

  // Flights
  void Fly(Vec3 to, float intermediate_size, float size, float duration);
  void RefreshLight() const;
  bool IsSamePosition(Vec3 camera_position, Vec3 point) const;
  Vec3 CalcCenter(const std::vector<Vec3>& points) const;

  // Coordinates
  Vec3 CamPosRel2Abs(Vec2 rel) const { return cam_bounds_origin + ToWorldAxes(rel); }
  Vec2 CamPosAbs2Rel(Vec3 abs) const { return ToCamAxes(abs - cam_bounds_origin); }
  Vec3 ToWorldAxes(Vec2 rel) const;
  Vec2 ToCamAxes(Vec3 abs) const;
  void UpdateRelPosFromTfm();
  void SetCamOrthSize(float size);

  Rect PanBoundsSoft{-11.5f, -11.5f, 23, 23};
  Rect PanBoundsHard{-12.5f, -12.5f, 25, 25};
  Vec2 extents;  // half the view
  Vec3 cam_bounds_origin;
  bool is_panning = false;
  Vec2 pan_start;  // what the pointer has grabbed
  Vec2 pan_inertia_velocity;
  float zoom_size_clamped = 0;  // where the zoom settles
  Vec2 cam_pos_rel;
  int flights = 0;  // that have begun; only the latest moves the camera
  bool have_saved_pos = false;
  Vec2 saved_pos_rel;
  float saved_size = 0;
  std::vector<PointerHit> pan_start_raycasts;
};

}  // namespace game
