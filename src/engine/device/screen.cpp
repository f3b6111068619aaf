#include "engine/device/screen.h"

#include <algorithm>

namespace engine {

Screen& Screen::Get() {
  static Screen screen;
  return screen;
}

void Screen::Resize(int width, int height) {
  width = std::max(width, 1);
  height = std::max(height, 1);
  if (width == width_ && height == height_) return;
  width_ = width;
  height_ = height;
  safe_area_ = {0, 0, float(width), float(height)};
  changed();
}

void Screen::SetSafeArea(Rect pixels) {
  if (pixels == safe_area_) return;
  safe_area_ = pixels;
  changed();
}

}  // namespace engine
