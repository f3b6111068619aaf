// TextureRender shows what stands below its object, a puppet mostly, in the raw image beside it. A camera of its own
// draws that into a texture, on one of the render layers that all of them share.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/camera.h"

namespace game {

// Makes or resizes it, so that it has a pixel for each of the screen's where it is shown at this size.
void FitTextureToScreen(std::unique_ptr<RenderTexture>& texture, Vec2 reference_size);

class TextureRender final : public Component {
 public:
  static constexpr const char* NAME = "texture_render";
  static void Fields(auto& field) {
    field("layers", &TextureRender::layers);
    field("center", &TextureRender::center);
    field("height", &TextureRender::height);
  }

  TextureRender() = default;
  TextureRender(const TextureRender&) = delete;

  void Setup();    // takes a free layer; when there is none, it shares the first
  void Refresh();  // after something was added below it
  void MarkCurrentFree();
  static std::int32_t GetUsedCount();

  void BeforeDraw() override;
  void OnDestroyed() override { MarkCurrentFree(); }

  std::vector<std::string> layers{"avatar_01", "avatar_02"};
  // `center` and `height` are what the picture shows, in the units of what stands there.
  Vec2 center{0, 1};
  float height = 2.3f;

 private:
  std::size_t GetFreeIndex();

  inline static std::map<std::size_t, const TextureRender*> used_index;

  std::size_t current_texture = 0;
  Ref<Camera> render_camera;
  std::unique_ptr<RenderTexture> texture;
};

}  // namespace game
