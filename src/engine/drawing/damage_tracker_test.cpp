/*
 * The first test paints each scene for 16 frames on a device that is kept and on one made anew for
 * each frame, and wants the same pixels from both. A new device has no earlier picture to build
 * on, so a part wrongly left undrawn on the kept one shows up as a difference. The second test
 * uses DamageTracker without a device and counts the damaged pixels, which also catches too much
 * damage.
 */
#include "engine/drawing/damage_tracker.h"

#include <gtest/gtest.h>

#include <cmath>

#include "engine/device/device.h"
#include "engine/drawing/painter.h"

namespace engine {
namespace {

// The fixed starting state gives the same pixels in every run. No colour channel exceeds alpha, as
// colours multiplied by alpha require; a least alpha of 255 makes the picture opaque.
Picture Noise(int width, int height, std::uint32_t least_alpha) {
  Picture picture(width, height);
  std::uint32_t state = 7;
  for (std::uint32_t& pixel : picture.pixels) {
    state = state * 1664525 + 1013904223;
    const std::uint32_t alpha = std::max(state >> 24, least_alpha);
    pixel = alpha << 24 | alpha / 2 << 16 | (state >> 16 & 255) * alpha / 255 << 8 | alpha / 3;
  }
  return picture;
}

const Texture& Wall() {
  static const Texture wall(Noise(190, 90, 255));
  return wall;
}
const Texture& Chip() {
  static const Texture chip(Noise(23, 31, 0));
  return chip;
}

struct Frame {
  int number;
  Painter& painter;
  DrawPass& pass;
  const Texture& mirror;  // shows a chip that moves every third frame

  float Step() const { return float(number); }
  void DrawChip(Rect where, Color color = {}) const { painter.DrawTexture(Chip(), {0, 0, 23, 31}, where, color); }
  void DrawMirror(Rect where) const { painter.DrawTexture(mirror, {0, 0, 120, 80}, where, {}); }
  // Turns about the pixel (130, 80), which becomes the origin, so scenes give their boxes relative
  // to it.
  void Turn(float angle) const {
    Affine turned;
    turned.x = {std::cos(angle), std::sin(angle), 0};
    turned.y = {-std::sin(angle), std::cos(angle), 0};
    turned.origin = {130, 80, 0};
    painter.SetSpace(turned);
  }
};

struct Scene {
  const char* what;
  void (*paint)(const Frame&);
};

// Each name completes the failure message, as in "What moves looks different in frame 3". The
// lambdas capture nothing, so that they convert to plain function pointers.
constexpr Scene SCENES[] = {
    {"moves",
     [](const Frame& f) {
       // Starts partly beyond the left edge, at -20, and mostly lands between whole pixels.
       f.DrawChip({f.Step() * 7.3f - 20, f.Step() * 3.1f, 23, 31});
     }},
    {"grows",
     [](const Frame& f) {
       f.DrawChip({100, 50, 10 + f.Step() * 5, 20 + f.Step()});
     }},
    {"turns",
     [](const Frame& f) {
       f.Turn(f.Step() * 0.2f), f.DrawChip({-40, -20, 80, 40});
     }},
    {"fades",
     [](const Frame& f) {
       // The box stays the same while alpha falls from 1 to 0.25 in frame 15, so only the corners'
       // colours tell of the change.
       f.DrawChip({90, 60, 70, 50}, {1, 0.5f, 1, 1 - f.Step() / 20});
     }},
    {"comes and goes",
     [](const Frame& f) {
       // Absent in frames 0, 3, 6 and so on: the tiles it leaves must be drawn again although no
       // shape is new there.
       if (f.number % 3) f.DrawChip({90, 60, 70, 50});
     }},
    {"shines",
     [](const Frame& f) {
       // Added light would pile up if a tile were drawn again without first restoring what lies
       // below it.
       f.painter.SetTint({}, Blend::Add);
       f.DrawChip({f.Step() * 4, 40, 120, 90});
     }},
    {"is clipped",
     [](const Frame& f) {
       const float left = 30 + f.Step() * 2.3f;
       // The clip moves over a wall that stays where it is.
       f.painter.PushClip({Vec2{left, 20}, {left + 90, 35}, {left + 70, 110}, {left - 15, 100}});
       f.painter.DrawTexture(Wall(), {0, 0, 190, 90}, {0, 0, 200, 150}, {0.5f, 1, 1, 1});
     }},
    {"is masked",
     [](const Frame& f) {
       const Quad mask{Vec2{60, 20}, {90 + f.Step(), 35}, {110, 110}, {20, 100}};
       f.painter.SetMasks({&mask, 1}, f.number % 2);
       f.DrawChip({10, 10, 150, 120});
     }},
    {"changes its pixels",
     [](const Frame& f) {
       // The page outlives the devices and gains one white pixel per frame. Painting a frame for
       // the second device sets the same pixel again, so both show equal pages.
       static Texture page(Picture(50, 50));
       page.Change().At(f.number, 5) = 0xffffffff;
       f.painter.DrawTexture(page, {0, 0, 50, 50}, {100, 50, 50, 50}, {});
     }},
    {"is shaded",
     [](const Frame& f) {
       // Red rises from 0 to 150 in one corner, while the triangle itself stays put.
       const auto red = std::uint8_t(f.number * 10);
       const DrawVertex corners[] = {
           {20, 20, {red, 0, 0, 255}, 0, 0}, {200, 30, {}, 1, 0}, {90, 130, {0, 9, 9, 9}, 1, 1}};
       f.painter.DrawPolygon(Texture::White(), corners);
     }},
    {"is seen through a view that moves", [](const Frame& f) { f.pass.x = f.number; }},
    {"is mirrored",
     [](const Frame& f) {
       // At its own size and on whole pixels, unlike the next scenes, where pixels fall between
       // texels.
       f.DrawMirror({64, 32, 120, 80});
     }},
    {"is mirrored larger",
     [](const Frame& f) {
       f.DrawMirror({10, 10, 250.5f, 130});
     }},
    {"is mirrored at an angle",
     [](const Frame& f) {
       // The angle is fixed, so the only change comes from within the mirror.
       f.Turn(1.1f), f.DrawMirror({-60, -40, 120, 80});
     }},
    {"is mirrored as it turns",
     [](const Frame& f) {
       f.Turn(f.Step() / 9), f.DrawMirror({-60, -40, 120, 80});
     }},
};

DrawPass PaintMirror(int frame) {
  Painter painter;
  painter.Begin({}, {0, 0, 120, 80});
  // The division is between integers: frames 0 to 2 put the chip at 0, frames 3 to 5 at 9. The
  // mirror thus has frames without change too.
  painter.DrawTexture(Chip(), {0, 0, 23, 31}, {float(frame / 3) * 9, 20, 23, 31}, {});
  DrawPass pass{.width = 120, .height = 80};
  painter.HandOver(pass.list);
  return pass;
}

DrawPass Paint(const Scene& scene, int frame, int width, int height, const Texture& mirror) {
  DrawPass pass{.width = width, .height = height, .clears = true, .background = {0.1f, 0.2f, 0.3f, 1}};
  Painter painter;
  painter.Begin({}, {0, 0, float(width), float(height)});
  // The wall ends at 280 by 170, which leaves a strip of background at the right and bottom of the
  // first size.
  painter.DrawTexture(Wall(), {0, 0, 190, 90}, {0, 0, 280, 170}, {});
  // The scene gets the pass itself and may move its view before the list is handed over.
  scene.paint({frame, painter, pass, mirror});
  painter.HandOver(pass.list);
  return pass;
}

TEST(DamageTracker, FramesThatDrawWhatHasChangedEqualThoseThatDrawAll) {
  for (const Scene& scene : SCENES) {
    const auto device = Device::InMemory(300, 180);
    const auto mirror = Texture::Target(120, 80);
    for (int frame = 0; frame < 16; ++frame) {
      // From frame 11 the picture is narrower but higher, so 10 by 6 tiles become 8 by 7 and old
      // numbers no longer fit.
      const int width = frame < 11 ? 300 : 250, height = frame < 11 ? 180 : 200;
      if (frame == 11) device->Resize(width, height);
      const auto draw = [&](Device& on, Texture& into) {
        // The mirror is drawn first, since the pass after it shows what it holds.
        const DrawPass mirrored = PaintMirror(frame);
        on.Draw(&into, {&mirrored, 1});
        const DrawPass pass = Paint(scene, frame, width, height, into);
        on.Draw(nullptr, {&pass, 1});
        return on.Read(nullptr).pixels;
      };
      const auto anew = Device::InMemory(width, height);
      ASSERT_EQ(draw(*device, *mirror), draw(*anew, *Texture::Target(120, 80)))
          << "What " << scene.what << " looks different in frame " << frame;
    }
  }
}

// A level's board is drawn into a texture that fills the screen.
TEST(DamageTracker, WhatMovesInATextureDamagesTheScreenNoFurther) {
  constexpr int WIDTH = 640, HEIGHT = 320;
  const auto compare = [](DamageTracker& tracker, const Texture& texture, Rect texels, Rect where) {
    Affine upright;
    upright.y.y = -1;
    upright.origin.y = HEIGHT;
    Painter painter;
    painter.Begin(upright, {0, 0, WIDTH, HEIGHT});
    painter.DrawTexture(texture, texels, where, {});
    DrawPass pass{.width = WIDTH, .height = HEIGHT};
    painter.HandOver(pass.list);
    std::vector<Shape> shapes;
    AppendShapes(pass, WIDTH, HEIGHT, shapes);
    int pixels = 0;
    // The boxes don't overlap, so their areas add up to the number of damaged pixels.
    for (const PixelBox& box : tracker.Compare(shapes)) pixels += box.Width() * box.Height();
    return pixels;
  };
  const auto board = Texture::Target(WIDTH, HEIGHT);
  board->Change();  // something has been drawn into it
  board->device_copy = std::make_unique<DamageTracker>(WIDTH, HEIGHT);
  DamageTracker screen(WIDTH, HEIGHT);
  const auto damage = [&](float x) {
    // The board's tracker must compare first, because the screen's reads its numbers.
    compare(dynamic_cast<DamageTracker&>(*board->device_copy), Chip(), {0, 0, 23, 31}, {x, 40, 23, 31});
    return compare(screen, *board, {0, 0, WIDTH, HEIGHT}, {0, 0, WIDTH, HEIGHT});
  };
  EXPECT_EQ(damage(100), WIDTH * HEIGHT);
  EXPECT_EQ(damage(100), 0);
  // The chip moves from 100 to 104 and ends at 127, so it stays within the column from 96 to 128.
  // Its height of 31, from 249 to 280, crosses the tile border at 256, which makes two tiles.
  EXPECT_EQ(damage(104), 2 * 32 * 32);
}

}  // namespace
}  // namespace engine
