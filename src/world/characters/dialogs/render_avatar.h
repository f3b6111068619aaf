// RenderAvatar is the dialog panel's photo studio: its camera takes single pictures into named textures.
#pragma once

#include <cstddef>
#include <memory>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/drawing/camera.h"

namespace game {

class RenderAvatar final : public Component {
 public:
  static constexpr const char* NAME = "render_avatar";
  static void Fields(auto& field) {
    field("camera", &RenderAvatar::render_camera);
    field("textures", &RenderAvatar::textures);
    field("size", &RenderAvatar::size);
  }

  RenderAvatar() = default;
  RenderAvatar(const RenderAvatar&) = delete;

  RenderTexture* Shot(std::size_t index);  // the texture that it drew into; none if there is no such one
  void ReleaseTextures() { pictures.clear(); }

  void OnCreated() override;

  Ref<Camera> render_camera;
  std::vector<std::string> textures;  // each is called as the image that shows it
  Vec2 size{400, 400};                // on the screen of reference

 private:
  std::vector<std::unique_ptr<RenderTexture>> pictures;
};

}  // namespace game
