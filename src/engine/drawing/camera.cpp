#include "engine/drawing/camera.h"

#include <cmath>

#include "engine/device/screen.h"
#include "engine/device/stage.h"
#include "engine/scene/scene_object.h"

namespace engine {

Camera::Camera(const Camera& other)
    : Component(other),
      depth(other.depth),
      layer_mask(other.layer_mask),
      background(other.background),
      clears(other.clears),
      viewport(other.viewport),
      target(other.target),
      size_(other.size_),
      lens_(other.lens_),
      aspect_(other.aspect_) {}

void Camera::OnEnabled() {
  Stage::Get().cameras.push_back(this);
}
void Camera::OnDisabled() {
  std::erase(Stage::Get().cameras, this);
}

Camera* Camera::OfInterface() {
  Camera* best = nullptr;
  for (Camera* camera : Stage::Get().cameras)
    if (!camera->target && (!best || camera->depth > best->depth)) best = camera;
  return best;
}

void Camera::SetSize(float half_height) {
  if (half_height == size_) return;
  size_ = half_height;
  resized();
}

void Camera::SetLens(const Lens& lens) {
  if (lens == lens_) return;
  lens_ = lens;
  resized();
}

Vec2 Camera::TargetSize() const {
  return target ? Vec2{float(target->Width()), float(target->Height())} : Screen::Get().Size();
}

Rect Camera::PixelRect() const {
  const Vec2 whole = TargetSize();
  const float left = std::round(viewport.x * whole.x), right = std::round(viewport.Right() * whole.x);
  const float bottom = std::round(viewport.y * whole.y), top = std::round(viewport.Top() * whole.y);
  return {left, bottom, right - left, top - bottom};
}

float Camera::Aspect() const {
  if (aspect_ > 0) return aspect_;
  const Rect pixels = PixelRect();
  return pixels.height > 0 ? pixels.width / pixels.height : 1;
}

bool Camera::Sees(const SceneObject& object) const {
  return layer_mask >> object.Layer() & 1;
}

// FromHere tells where a world point lies from the camera: right, up and away.
Vec3 Camera::FromHere(Vec3 world) const {
  const Transform& here = Placement();
  return here.Rotation().Inverse() * (world - here.Position());
}

Vec3 Camera::WorldToViewport(Vec3 world) const {
  const Vec3 from_here = FromHere(world);
  const Vec2 half = HalfExtents();
  return {lens_.middle.x + from_here.x / (2 * half.x), lens_.middle.y + from_here.y / (2 * half.y), from_here.z};
}

Vec3 Camera::ViewportToWorld(Vec3 point) const {
  const Vec2 half = HalfExtents();
  const Transform& here = Placement();
  return here.Position() + here.Rotation() * Vec3{(point.x - lens_.middle.x) * 2 * half.x,
                                                  (point.y - lens_.middle.y) * 2 * half.y, point.z};
}

Vec3 Camera::WorldToScreen(Vec3 world) const {
  const Rect pixels = PixelRect();
  const Vec3 point = WorldToViewport(world);
  return {pixels.x + point.x * pixels.width, pixels.y + point.y * pixels.height, point.z};
}

Vec3 Camera::ScreenToWorld(Vec3 screen) const {
  const Rect pixels = PixelRect();
  return ViewportToWorld({(screen.x - pixels.x) / pixels.width, (screen.y - pixels.y) / pixels.height, screen.z});
}

bool Camera::ViewportToPlane(Vec2 point, Vec3 plane_point, Vec3 plane_normal, Vec3& hit) const {
  const Vec3 from = ViewportToWorld({point.x, point.y, 0}), along = Placement().Forward();
  const float slope = Dot(along, plane_normal);
  if (std::abs(slope) < 1e-6f) return false;
  hit = from + along * (Dot(plane_point - from, plane_normal) / slope);
  return true;
}

Affine Camera::WorldToPixels() const {
  const Rect pixels = PixelRect();
  const Vec2 half = HalfExtents();
  const float across = pixels.width / (2 * half.x), down = -pixels.height / (2 * half.y);
  const Quat turn = Placement().Rotation().Inverse();
  const auto seen = [&](Vec3 direction) {
    const Vec3 from_here = turn * direction;
    return Vec3{from_here.x * across, from_here.y * down, from_here.z};
  };
  Affine view{seen({1, 0, 0}), seen({0, 1, 0}), seen({0, 0, 1}), {}};
  const Vec3 middle{pixels.x + lens_.middle.x * pixels.width,
                    TargetSize().y - pixels.y - lens_.middle.y * pixels.height, 0};
  view.origin = middle - view.Direction(Placement().Position());
  return view;
}

void Camera::Render() {
  Stage::Get().Draw(*this);
}

}  // namespace engine
