/*
 * Keeps a texture as a drawing target with sides between 1 and 8192, and reads its pixels back
 * through the device.
 */
#include "engine/drawing/render_texture.h"

#include <algorithm>

#include "engine/device/device.h"
#include "engine/drawing/texture.h"

namespace engine {

RenderTexture::RenderTexture(int width, int height) {
  Resize(width, height);
}
RenderTexture::~RenderTexture() = default;

void RenderTexture::Resize(int width, int height) {
  constexpr int LONGEST_SIDE = 8192;  // the largest screens are nearly as wide
  width_ = std::clamp(width, 1, LONGEST_SIDE);
  height_ = std::clamp(height, 1, LONGEST_SIDE);
  // The former texture is destroyed here, so a reference from Pixels() doesn't outlast a resize.
  texture_ = Texture::Target(width_, height_);
}

Picture RenderTexture::Read() const {
  return Device::Get().Read(texture_.get());
}

}  // namespace engine
