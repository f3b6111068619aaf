#include "engine/device/stage.h"

#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/raw_image.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/sprite_mask.h"
#include "engine/drawing/sprite_renderer.h"
#include "engine/drawing/texture.h"
#include "testing/harness.h"

namespace engine {
namespace {

constexpr std::uint32_t RED = 0xffff0000, GREEN = 0xff00ff00, BLUE = 0xff0000ff, BLACK = 0xff000000;

Color ColorOf(std::uint32_t pixel) {
  return {float(pixel >> 16 & 255) / 255, float(pixel >> 8 & 255) / 255, float(pixel & 255) / 255, 1};
}

class StageTest : public testing::Test {
 protected:
  // AddSquare adds a plain square of two units.
  SpriteRenderer& AddSquare(std::uint32_t pixel, int order = 0, Vec2 position = {}) {
    SceneObject& object = SceneObject::Create("square");
    object.transform.SetPosition(position);
    auto& square = object.Add<SpriteRenderer>();
    square.sprite = white_.get();
    square.size = {2, 2};
    square.color = ColorOf(pixel);
    square.order = order;
    return square;
  }

  // AddCanvas adds a canvas with one image that fills it.
  Canvas& AddCanvas(std::uint32_t pixel, int order, SortingLayer layer = "Default") {
    SceneObject& object = SceneObject::Create("canvas");
    object.Add<CanvasScaler>();
    auto& canvas = object.Add<Canvas>();
    canvas.order = order;
    canvas.sorting_layer = layer;
    auto& image = SceneObject::Create("image", &object).Add<Image>();
    image.Rectangle().Fill();
    image.color = ColorOf(pixel);
    return canvas;
  }

  std::uint32_t PixelAt(Vec2 world) {
    game_.Step();
    const Picture picture = DrawPicture();
    const Vec3 at = eye_.WorldToScreen(world);
    return picture.At(int(at.x), picture.height - 1 - int(at.y));
  }

  Harness game_;
  Camera& eye_ = *game_.AddInterface().Get<Camera>();
  std::unique_ptr<Sprite> white_ = Sprite::Make("white", Picture(8, 8, 0xffffffff));
};

TEST_F(StageTest, SpritesAndCanvasesShareOneOrder) {
  AddCanvas(RED, 10);
  auto& sprite = AddSquare(GREEN, 11);
  auto& above = AddCanvas(BLUE, 12);
  EXPECT_EQ(PixelAt({}), BLUE);
  above.order = -5;
  EXPECT_EQ(PixelAt({}), GREEN);
  sprite.order -= 30000;
  EXPECT_EQ(PixelAt({}), RED);
  sprite.order += 30000;
  EXPECT_EQ(PixelAt({}), GREEN);
  above.order = 30000;
  EXPECT_EQ(PixelAt({}), BLUE);
  sprite.order += 30000 + 25000;  // a barrier over a curtain
  EXPECT_EQ(PixelAt({}), GREEN);
  above.sorting_layer = "HUD";  // the layer goes before the order
  EXPECT_EQ(PixelAt({}), BLUE);
}

TEST_F(StageTest, OfTwoThatTieTheYoungerLiesAboveWhateverIsSwitched) {
  auto& older = AddSquare(RED);
  AddSquare(GREEN);
  EXPECT_EQ(PixelAt({}), GREEN);
  older.Owner().SetActive(false);
  older.Owner().SetActive(true);
  EXPECT_EQ(PixelAt({}), GREEN);
}

TEST_F(StageTest, CamerasSeeTheirLayersOnly) {
  auto& square = AddSquare(RED);
  square.Owner().SetLayer(RenderLayer("m3_hidden"));  // what no camera shows
  EXPECT_EQ(PixelAt({}), BLACK);
  square.Owner().SetLayer(RenderLayer("m3"));
  EXPECT_EQ(PixelAt({}), RED);
  eye_.layer_mask = LayerMask({"UI"});
  EXPECT_EQ(PixelAt({}), BLACK);
}

TEST_F(StageTest, MasksCutTheOrdersBetweenBackAndFront) {
  auto& square = AddSquare(RED, 50);
  auto& mask = SceneObject::Create("mask").Add<SpriteMask>();
  mask.Placement().SetPosition({0.5f, 0});
  mask.size = {1, 4};
  mask.back_order = 40;
  mask.front_order = 50;
  const Vec2 covered{0.5f, 0}, open{-0.5f, 0};
  EXPECT_EQ(PixelAt(covered), RED);  // it did not ask to be masked
  square.mask = MaskUse::OutsideMasks;
  EXPECT_EQ(PixelAt(covered), BLACK);
  EXPECT_EQ(PixelAt(open), RED);
  square.mask = MaskUse::InsideMasks;
  EXPECT_EQ(PixelAt(covered), RED);
  EXPECT_EQ(PixelAt(open), BLACK);
  square.order = 51;
  EXPECT_EQ(PixelAt(covered), BLACK);
}

TEST_F(StageTest, MaterialsTintWhoeverSharesThem) {
  auto& one = AddSquare(0xffffffff, 0, {-2, 0});
  auto& other = AddSquare(0xffffffff, 0, {2, 0});
  const auto shared = std::make_shared<Material>("tiles");
  one.SetMaterial(shared);
  other.SetMaterial(shared);
  shared->SetColor("_Color", ColorOf(RED));
  EXPECT_EQ(PixelAt({-2, 0}), RED);
  one.OwnMaterial().SetColor("_Color", ColorOf(GREEN));
  EXPECT_EQ(PixelAt({-2, 0}), GREEN);
  EXPECT_EQ(PixelAt({2, 0}), RED);
  other.LoadMaterial("glow");
  AddSquare(BLUE, -1, {2, 0});
  other.color = ColorOf(RED);
  EXPECT_EQ(PixelAt({2, 0}), RED | BLUE);  // it adds its light
}

// It would flash for a moment before its window, or outlast it.
TEST_F(StageTest, ANestedCanvasFadesWithTheWindowAroundIt) {
  Canvas& window = AddCanvas(BLACK, 0);
  auto& outer = SceneObject::Create("outer", &window.Owner()).Add<CanvasGroup>();
  auto& inner = SceneObject::Create("inner", &outer.Owner()).Add<CanvasGroup>();
  Canvas& nested = AddCanvas(RED, 1);
  nested.override_sorting = true;
  nested.Owner().SetParent(&inner.Owner());
  struct Case {
    float outer, inner;
    bool inner_ignores_parents, outer_ignores_parents;
    std::uint32_t expected;
  };
  for (const Case& now :
       {Case{1, 1, false, false, RED}, Case{0, 1, false, false, BLACK}, Case{1, 0, false, false, BLACK},
        Case{0, 1, true, false, RED}, Case{1, 0, false, true, BLACK}}) {
    outer.alpha = now.outer, outer.ignores_parents = now.outer_ignores_parents;
    inner.alpha = now.inner, inner.ignores_parents = now.inner_ignores_parents;
    EXPECT_EQ(PixelAt({}), now.expected) << now.outer << " around " << now.inner;
  }
}

// The board is drawn into a texture that a window shows. What the player touches must be what the player
// sees.
TEST_F(StageTest, ATextureShowsEachPointWhereTheWindowCameraSeesIt) {
  auto& square = AddSquare(RED, 0, {3, -2});
  square.Owner().SetLayer(RenderLayer("m3"));
  eye_.layer_mask &= ~LayerMask({"m3"});
  RenderTexture texture(1334, 750);
  auto& board_eye = SceneObject::Create("eye", &eye_.Owner()).Add<Camera>();
  board_eye.SetSize(eye_.Size());
  board_eye.layer_mask = LayerMask({"m3"});
  board_eye.background = {0, 0, 0, 0};
  board_eye.target = &texture;
  Canvas& window = AddCanvas(BLACK, 0);
  auto& plate = SceneObject::Create("plate", &window.Owner()).Add<RawImage>();
  plate.Rectangle().Fill();
  plate.texture = &texture;
  EXPECT_EQ(PixelAt({3, -2}), RED);
  EXPECT_EQ(PixelAt({2.03f, -1.03f}), RED);
  EXPECT_EQ(PixelAt({1.97f, -2}), BLACK);
  eye_.Placement().SetPosition({1, 1, -200});
  EXPECT_EQ(PixelAt({2.03f, -1.03f}), RED);
  EXPECT_EQ(PixelAt({1.97f, -2}), BLACK);

  texture.Pixels().may_wait = true;
  square.color = ColorOf(GREEN);
  AddSquare(BLUE, 0, {6, -2}).Owner().SetLayer(RenderLayer("m3"));
  EXPECT_EQ(PixelAt({2.03f, -1.03f}), GREEN);
  EXPECT_EQ(PixelAt({6, -2}), BLUE);
  EXPECT_EQ(texture.Read().At(819, 603), RED) << "nobody needed its pixels";
  plate.Rectangle().SetAnchoredPosition({-76, 0});
  EXPECT_EQ(PixelAt({1.03f, -1.03f}), GREEN);
  EXPECT_EQ(PixelAt({3.03f, -2}), BLACK);
}

class Failing : public Graphic {
 public:
  void Draw(Painter&) override { throw Error("out of paint"); }
};

TEST_F(StageTest, WhatFailsWhileDrawingIsReportedAndTheRestIsSeen) {
  Canvas& canvas = AddCanvas(RED, 0);
  canvas.Owner().Child(0).Add<RectMask>();
  SceneObject::Create("failing", &canvas.Owner().Child(0)).Add<Failing>();
  AddSquare(GREEN, 1, {5, 0});
  EXPECT_EQ(PixelAt({5.9f, 0}), GREEN);
  ASSERT_FALSE(game_.log.empty());
  EXPECT_NE(game_.log[0].text.find("out of paint"), std::string::npos);
}

TEST_F(StageTest, AColourBelowZeroIsKeptAndDrawnAsNothing) {
  auto& canvas = AddCanvas(RED, 0);
  auto& image = *canvas.Owner().GetInChildren<Image>();
  image.color.a = -1;
  EXPECT_EQ(PixelAt({}), BLACK);
  EXPECT_EQ(image.color.a, -1);
}

}  // namespace
}  // namespace engine
