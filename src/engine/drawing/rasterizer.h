// Rasterizer draws shapes into a picture in memory, smoothly.
#pragma once

#include <span>

#include "engine/drawing/picture.h"
#include "engine/drawing/shape.h"

namespace engine {

// Rasterize draws what lies within the part, and touches no other pixel. Parts make up the whole exactly, so that
// several threads may share a picture.
void Rasterize(Picture& into, const PixelBox& part, std::span<const Shape> shapes);

}  // namespace engine
