// Rasterizer draws textured triangles into a picture in memory, smoothly and with several threads.
#pragma once

#include "engine/device/device.h"

namespace engine {

// Draws the rows from first_row up to end_row, so that several may share a picture.
void Rasterize(Picture& into, const DrawTarget& target, const DrawList& list, int first_row, int end_row);

}  // namespace engine
