// LightBuffer lays light and shade over all that the world's camera shows. It is a child of that camera; a second
// camera draws the render layer "lighting" into a small texture, which is stretched over the view.
#pragma once

#include <memory>
#include <string>

#include "engine/drawing/render_texture.h"
#include "engine/drawing/renderer.h"
#include "ui/windows/entity.h"

namespace engine {
class Camera;
}

namespace game {

// Shows a render texture on a square of one unit.
class LightQuad final : public Renderer {
 public:
  static constexpr const char* NAME = "light_quad";

  void Draw(Painter& painter) override;
  Rect LocalBounds() const override { return {-0.5f, -0.5f, 1, 1}; }

  Ref<RenderTexture> texture;
};

class LightBuffer final : public EntityComponent {
 public:
  static constexpr const char* NAME = "light_buffer";
  static void Fields(auto& field) {
    field("camera_name", &LightBuffer::camera_name);
    field("width", &LightBuffer::width);
    field("height", &LightBuffer::height);
  }

  // The light as the world's camera sees it now; for those who move that camera after the frame's updates.
  void MatchCamera();

  void OnCreated() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnRelease() override { render_target.reset(); }
  void LateUpdate() override { MatchCamera(); }

  std::string camera_name = "camera_light_buffer";  // a child of the world's camera
  int width = 512;
  int height = 384;

 private:
  bool SeesAnyLight() const;

  std::unique_ptr<RenderTexture> render_target;
  Ref<Camera> light_buffer_camera;
  Ref<Camera> main_camera;
  Ref<LightQuad> quad;
};

// Keeps a child of a camera as large as the camera's view, in the proportions that it started with.
class PlacementObjectsLightingScale final : public Component {
 public:
  static constexpr const char* NAME = "lighting_scale";
  static void Fields(auto&) {}

  void Start() override { startScale = Placement().LocalScale(); }
  void OnEnabled() override { BeforeDraw(); }
  void BeforeDraw() override;  // the camera itself may take its size in a late update

 private:
  Vec3 startScale{1.489f, 1.245f, 0.696f};
};

}  // namespace game
