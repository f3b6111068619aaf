#include "match3/view/board_picture.h"

#include <cmath>

#include "engine/canvas/raw_image.h"
#include "engine/scene/scene_object.h"

namespace game {

void BoardPicture::Show(Camera& board_camera, Camera& window_camera) {
  board_camera_ = &board_camera;
  window_camera_ = &window_camera;
  board_camera.layer_mask = LayerMask({"m3"});
  board_camera.background = {0, 0, 0, 0};
  window_camera.layer_mask &= ~LayerMask({"m3", "tutorial_mask"});
  LateUpdate();
}

void BoardPicture::LateUpdate() {
  if (!board_camera_ || !window_camera_) return;
  const Rect pixels = window_camera_->PixelRect();
  const int width = std::max(1, int(std::lround(pixels.width)));
  const int height = std::max(1, int(std::lround(pixels.height)));
  if (!texture)
    texture = std::make_unique<RenderTexture>(width, height);
  else if (texture->Width() != width || texture->Height() != height)
    texture->Resize(width, height);
  board_camera_->target = texture.get();
  if (board_camera_->Size() != window_camera_->Size()) board_camera_->SetSize(window_camera_->Size());
  if (auto* image = Owner().Get<RawImage>()) image->texture = texture.get();
}

void BoardPicture::OnDestroyed() {
  if (board_camera_) board_camera_->target = nullptr;
}

}  // namespace game
