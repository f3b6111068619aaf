/*
 * Draws through Painter, AppendShapes and Rasterize into a small picture and checks single pixels.
 * One test turns a grid of half-clear squares to find gaps and overlaps, the other adds light
 * until it must stop.
 */
#include "engine/drawing/rasterizer.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/drawing/painter.h"
#include "engine/drawing/texture.h"

namespace engine {
namespace {

Picture Draw(Painter& painter, PixelBox part = {0, 0, 100, 100}) {
  DrawPass pass{.width = 100, .height = 100};
  painter.HandOver(pass.list);
  std::vector<Shape> shapes;
  AppendShapes(pass, 100, 100, shapes);
  Picture picture(100, 100);
  Rasterize(picture, part, shapes);
  return picture;
}

// Half-clear pieces show every pixel that is drawn twice or not at all.
TEST(Rasterizer, PiecesThatShareASideLeaveNoGapAndNoOverlap) {
  Painter painter;
  for (int turn = 0; turn < 40; ++turn) {
    const float angle = float(turn) * 0.17f;
    Affine view;
    view.x = {std::cos(angle), std::sin(angle), 0};
    view.y = {-std::sin(angle), std::cos(angle), 0};
    view.origin = {50.3f, 49.6f, 0};
    painter.Begin(view, {0, 0, 100, 100});
    // Four squares of 7.3 make a side of 29.2, centred on the origin so that the grid turns about
    // its middle.
    for (int x = 0; x < 4; ++x)
      for (int y = 0; y < 4; ++y)
        painter.DrawTexture(Texture::White(), {0, 0, 1, 1},
                            {float(x) * 7.3f - 14.6f, float(y) * 7.3f - 14.6f, 7.3f, 7.3f}, Color{1, 1, 1, 0.5f});
    const Picture picture = Draw(painter);
    int drawn = 0;
    for (const std::uint32_t pixel : picture.pixels) {
      // Half-clear white is 0x80 in each channel; drawn twice, it would be 128 + 64 = 192, or
      // 0xc0.
      ASSERT_TRUE(pixel == 0 || pixel == 0x80808080) << std::hex << pixel << " at turn " << std::dec << turn;
      drawn += pixel != 0;
    }
    EXPECT_NEAR(drawn, 29.2 * 29.2, 25);
  }
}

TEST(Rasterizer, AddedLightStopsAtWhite) {
  Painter painter;
  painter.Begin({}, {0, 0, 100, 100});
  painter.SetTint({}, Blend::Add);
  for (int i = 0; i < 3; ++i) painter.Fill({0, 0, 100, 100}, {0.5f, 0.2f, 0, 1});
  // Red would reach 1.5 and stops at 0xff; green is 3 * 51 = 153, or 0x99. The mask leaves alpha
  // out.
  EXPECT_EQ(Draw(painter).At(50, 50) & 0xffffff, 0xff9900u);
}

}  // namespace
}  // namespace engine
