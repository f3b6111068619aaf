/*
 * Keeps a second camera and a quad in step with the camera above them, so that the light drawn by
 * the one covers the view when shown by the other. OnCreated finds all three, OnEnabled makes the
 * texture that links them, and OnDisabled frees it. MatchCamera does the work of each frame and
 * can be called again after a late camera move.
 */
#include "world/rendering/light_buffer.h"

#include <algorithm>

#include "engine/device/stage.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/painter.h"

namespace game {

void LightQuad::Draw(Painter& painter) {
  if (!texture) return;
  const Rect texels{0, 0, float(texture->Width()), float(texture->Height())};
  painter.DrawTexture(texture->Pixels(), texels, LocalBounds(), {});
}

void LightBuffer::OnCreated() {
  main_camera = &AsComponent<Camera>(*Owner().Parent());
  light_buffer_camera = &GetChild<Camera>(main_camera->Owner(), camera_name);
  quad = &AsComponent<LightQuad>(Owner());
}

void LightBuffer::OnEnabled() {
  light_buffer_camera->Owner().SetActive(true);
  if (render_target) return;
  render_target = std::make_unique<RenderTexture>(width, height);
  quad->texture = render_target.get();
  light_buffer_camera->target = render_target.get();
}

void LightBuffer::OnDisabled() {
  render_target.reset();
  if (!light_buffer_camera) return;  // it goes with the same parent
  light_buffer_camera->Owner().SetActive(false);
  light_buffer_camera->target = nullptr;
}

void LightBuffer::MatchCamera() {
  const Vec2 pixels = main_camera->TargetSize();
  // The viewport's height is a fraction of the target's: 800 by 600 pixels with a height of 0.5
  // give 800 / 600 / 0.5, about 2.67.
  const float aspect = pixels.x / pixels.y / main_camera->viewport.height;
  const float size = main_camera->Size();
  light_buffer_camera->SetAspect(aspect);
  light_buffer_camera->SetSize(size);
  // Size is half the height of the view and the quad is one unit wide, so size 2 and aspect 1.5
  // need a scale of 6 by 4.
  if (render_target) Placement().SetLocalScale({aspect * 2 * size, 2 * size, 1});

  // Blending a clear picture over the whole screen would cost as much as any other.
  const bool is_lit = render_target && main_camera->IsEnabled() && SeesAnyLight();
  light_buffer_camera->SetEnabled(is_lit);
  quad->SetEnabled(is_lit);
}

bool LightBuffer::SeesAnyLight() const {
  const Camera& camera = *light_buffer_camera;
  return std::ranges::any_of(Stage::Get().renderers, [&](const Renderer* one) { return camera.Sees(one->Owner()); });
}

void PlacementObjectsLightingScale::BeforeDraw() {
  const float orthSize = AsComponent<Camera>(*Owner().Parent()).Size();
  // Sets x to 0.725 times the camera's size and scales y and z by the same factor. A start of (2,
  // 1, 1) at size 4 gives a factor of 1.45, hence (2.9, 1.45, 1.45). The starting x must not be
  // zero.
  Placement().SetLocalScale(startScale * (0.725f * orthSize / startScale.x));
}

}  // namespace game
