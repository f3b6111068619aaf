// Screen is the picture that the player sees, or that a headless run draws in memory. Pixels count from the
// bottom left.
#pragma once

#include "engine/base/event.h"
#include "engine/base/math.h"

namespace engine {

class Screen {
 public:
  static Screen& Get();

  int Width() const { return width_; }
  int Height() const { return height_; }
  Vec2 Size() const { return {float(width_), float(height_)}; }
  float Aspect() const { return float(width_) / float(height_); }
  Rect SafeArea() const { return safe_area_; }
  void Resize(int width, int height);  // the whole becomes the safe area
  void SetSafeArea(Rect pixels);

  Event<> changed;  // size or safe area

 private:
  int width_ = 1334, height_ = 750;
  Rect safe_area_{0, 0, 1334, 750};
};

}  // namespace engine
