// Canvas draws the graphics below it as one piece in the draw order that it shares with sprites and
// particles.
//
// A canvas with a camera fills that camera's view, whatever the camera looks at, and follows it at once. One
// in the world stands where its object stands. A canvas below another one is a part of it, with a place of
// its own in the draw order only if it overrides sorting.
#pragma once

#include <vector>

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/canvas/canvas_part.h"
#include "engine/canvas/rect_transform.h"
#include "engine/scene/fields.h"
#include "engine/scene/layers.h"

namespace engine {

class Camera;
class Graphic;
class Painter;
class SceneObject;

enum class CanvasMode { Camera, World };
constexpr auto NamesOf(CanvasMode) {
  return Names("camera", "world");
}

class Canvas : public Component {
 public:
  static constexpr const char* NAME = "canvas";

  bool IsRoot() const;  // no canvas above it
  Canvas& Root() const;
  bool IsSeenBy(const Camera& camera) const;
  bool HasOwnPlace() const { return override_sorting || IsRoot(); }
  // EffectiveLayer and EffectiveOrder are those of the canvas that this one is drawn with.
  SortingLayer EffectiveLayer() const;
  int EffectiveOrder() const;

  Camera* GetCamera() const;  // of its root; the one drawing the screen's interface unless set
  void SetCamera(Camera* camera);
  CanvasMode Mode() const { return mode_; }
  void SetMode(CanvasMode mode);

  float ScaleFactor() const { return scale_factor_; }  // screen pixels for one unit of the canvas
  void Place();                                        // takes its rectangle from the camera and the scaler, now

  void Draw(Painter& painter);

  // CollectHits finds what takes the pointer at a point of the screen, topmost first. It leaves out canvases below that
  // have a place of their own.
  void CollectHits(Vec2 screen, std::vector<Graphic*>& topmost_first) const;

  // ForceUpdate lays out everything that waits for it, now: groups, fitters and texts.
  static void ForceUpdate();

  static void Fields(auto& field) {
    field("sorting_layer", &Canvas::sorting_layer);
    field("order", &Canvas::order);
    field("override_sorting", &Canvas::override_sorting);
    field("mode", &Canvas::Mode, &Canvas::SetMode);
    field("plane_distance", &Canvas::plane_distance);
  }

  SortingLayer sorting_layer{"HUD"};
  int order = 0;
  bool override_sorting = false;
  float plane_distance = 100;

  Canvas() = default;
  Canvas(const Canvas& other);
  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void BeforeDraw() override;

 private:
  std::vector<CanvasPart*> PartsAround() const;
  void DrawBelow(const SceneObject& object, const CanvasPass& pass) const;
  void CollectBelow(const SceneObject& object, Vec3 world, std::vector<Graphic*>& hits) const;

  Ref<Camera> camera_;
  const Camera* placed_by_ = nullptr;
  Subscription camera_resized_;
  CanvasMode mode_ = CanvasMode::Camera;
  float scale_factor_ = 1;
};

// CanvasScaler keeps a canvas at least as large as the reference resolution, whatever the screen's size.
class CanvasScaler : public Component {
 public:
  static constexpr const char* NAME = "canvas_scaler";

  static void Fields(auto& field) { field("reference", &CanvasScaler::reference_resolution); }

  Vec2 reference_resolution{1334, 750};  // a new one holds from the next activation or frame on

  void OnEnabled() override;
};

// CanvasGroup fades and blocks everything below it.
class CanvasGroup : public CanvasPart {
 public:
  static constexpr const char* NAME = "canvas_group";

  static void Fields(auto& field) {
    field("alpha", &CanvasGroup::alpha);
    field("interactable", &CanvasGroup::interactable);
    field("blocks_pointer", &CanvasGroup::blocks_pointer);
    field("ignores_parents", &CanvasGroup::ignores_parents);
  }

  float alpha = 1;
  bool interactable = true;    // or the buttons below it are as if switched off
  bool blocks_pointer = true;  // or the pointer reaches what lies beneath
  bool ignores_parents = false;

  void Enter(CanvasPass& pass) override;
  bool ReachesNestedCanvases() const override { return true; }
};

// RectMask hides what lies outside of its rectangle; so do scroll views.
class RectMask : public CanvasPart {
 public:
  static constexpr const char* NAME = "rect_mask";
  static void Fields(auto&) {}

  void Enter(CanvasPass& pass) override;
  void Leave(CanvasPass& pass) override;
};

}  // namespace engine
