// Camera shows the part of the world around its object, without perspective. Cameras draw in the order of
// their depth.
//
// Points: screen in pixels from the bottom left, viewport in 0..1 from the bottom left, both with the
// distance from the camera as z.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"
#include "engine/drawing/render_texture.h"
#include "engine/scene/component.h"
#include "engine/scene/layers.h"

namespace engine {

class Camera : public Component {
 public:
  static constexpr const char* NAME = "camera";

  // Size is half of the visible height in world units. Canvases of this camera follow at once.
  float Size() const { return size_; }
  void SetSize(float half_height);
  float Aspect() const;  // of what it draws into, unless set
  void SetAspect(float aspect) { aspect_ = aspect; }
  Vec2 HalfExtents() const { return {size_ * Aspect() / lens_.zoom, size_ / lens_.zoom}; }

  // A lens brings the world closer, whatever the size, and shows the camera's own place at another viewport point.
  // Canvases of this camera look the same through any.
  struct Lens {
    float zoom = 1;
    Vec2 middle{0.5f, 0.5f};
    bool operator==(const Lens&) const = default;
  };
  const Lens& GetLens() const { return lens_; }
  void SetLens(const Lens& lens);
  Rect PixelRect() const;  // on the screen or in its texture

  Vec3 WorldToScreen(Vec3 world) const;
  Vec3 ScreenToWorld(Vec3 screen) const;
  Vec3 WorldToViewport(Vec3 world) const;
  Vec3 ViewportToWorld(Vec3 viewport) const;
  // ViewportToPlane finds where the ray through a viewport point meets a plane; it answers false if they are parallel.
  bool ViewportToPlane(Vec2 viewport, Vec3 plane_point, Vec3 plane_normal, Vec3& hit) const;

  // Render draws once, now, also when the camera is switched off.
  void Render();

  // OfInterface is the topmost camera that draws to the screen; canvases use it unless told otherwise.
  static Camera* OfInterface();
  bool Sees(const SceneObject& object) const;  // by its render layer
  Vec2 TargetSize() const;
  Affine WorldToPixels() const;  // from the top left of what it draws into

  static void Fields(auto& field) {
    field("size", &Camera::Size, &Camera::SetSize);
    field("depth", &Camera::depth);
    field("layer_mask", &Camera::layer_mask);
    field("background", &Camera::background);
    field("clears", &Camera::clears);
    field("viewport", &Camera::viewport);
  }

  float depth = 0;
  unsigned layer_mask = EVERY_LAYER;
  Color background{0, 0, 0, 1};
  bool clears = true;         // or draws over the cameras before it
  Rect viewport{0, 0, 1, 1};  // its part of the target
  Ref<RenderTexture> target;  // none: the screen

  Event<> resized;

  Camera() = default;
  Camera(const Camera& other);
  void OnEnabled() override;
  void OnDisabled() override;

 private:
  Vec3 FromHere(Vec3 world) const;

  float size_ = 5;
  Lens lens_;
  float aspect_ = 0;
};

}  // namespace engine
