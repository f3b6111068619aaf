// BoardPicture shows the board in its window: a camera beside the window's own draws it into a texture, point for point
// what lies behind the window, so that the picture can be shaken without the board.
#pragma once

#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/render_texture.h"
#include "engine/scene/component.h"

namespace game {

class BoardPicture : public Component {
 public:
  BoardPicture() = default;
  BoardPicture(const BoardPicture& other) : Component(other) {}

  void Show(Camera& board_camera, Camera& window_camera);
  void LateUpdate() override;
  void OnDestroyed() override;

 private:
  Ref<Camera> board_camera_, window_camera_;
  std::unique_ptr<RenderTexture> texture;
};

}  // namespace game
