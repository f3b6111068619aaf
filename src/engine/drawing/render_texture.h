// RenderTexture is a picture that cameras draw into and that raw images show.
#pragma once

#include <memory>

#include "engine/drawing/picture.h"
#include "engine/scene/object.h"

namespace engine {

class Texture;

class RenderTexture final : public Object {
 public:
  RenderTexture(int width, int height);
  ~RenderTexture() override;

  int Width() const { return width_; }
  int Height() const { return height_; }
  void Resize(int width, int height);  // drops what was drawn
  Picture Read() const;

  Texture& Pixels() const { return *texture_; }

 private:
  int width_, height_;
  std::unique_ptr<Texture> texture_;
};

}  // namespace engine
