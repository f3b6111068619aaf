/*
 * Runs sprites and tile layers on pictures from a scratch folder or from memory, and checks the
 * pixels and the log that come out. Several cases ask a sprite for a drawing of some size and read
 * the width of the texture it returns, which is two pixels more than the picture because of the
 * clear edge; that width tells which drawing was chosen. A new size is taken up after some calls
 * to BeginFrame or, while redraws_on_workers is set, once FinishWorkers has run. The tile cases
 * draw whole frames and look at single colours in them.
 */
#include "engine/drawing/sprite.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <filesystem>
#include <fstream>

#include "engine/base/task.h"
#include "engine/device/program.h"
#include "engine/drawing/camera.h"
#include "engine/drawing/redrawing.h"
#include "engine/drawing/texture.h"
#include "engine/drawing/tile_map.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"

namespace engine {
namespace {

class SpriteTest : public testing::Test {
 protected:
  // The folder is shared by all sprites, so the destructor has to reset it, or later tests would
  // go on looking in this one's. Both members exist before this body runs, so folder_ already has
  // its path.
  SpriteTest() { Sprite::SetFolder(folder_.path.string()); }
  ~SpriteTest() override { Sprite::SetFolder({}); }
  void Write(const std::string& name, const std::string& text) { std::ofstream(folder_ / name) << text; }

  Harness game_;
  const ScratchFolder folder_;
};

TEST_F(SpriteTest, BrokenAndAbsentPicturesAreReportedOnceByNameAndStillSeen) {
  Write("torn.svg", "<svg width=\"10\" height=\"10\"><rect");
  Write("torn.png", "\x89PNG and then nothing of use at all");
  Write("huge.svg", "<svg width=\"1e9\" height=\"10\"></svg>");
  // The damaged PNG gets a name of its own, so that "torn" finds just the SVG and "cut" just the
  // PNG.
  std::filesystem::rename(folder_ / "torn.png", folder_ / "cut.png");
  // The second round asks for the same five names again; ten loads may leave no more than five
  // lines in the log.
  for (int i = 0; i < 2; ++i)
    for (const char* name : {"torn", "cut", "huge", "nowhere", "../../etc/passwd"}) {
      const Sprite& sprite = Sprite::Load(name);
      EXPECT_FALSE(sprite.HasTexture());
      EXPECT_NE(sprite.Drawn({20, 20}).Pixels().At(10, 10) >> 24, 0u) << name;
    }
  EXPECT_EQ(game_.log.size(), 5u);
  EXPECT_NE(game_.log[0].text.find("torn.svg"), std::string::npos);
  // Find gives null even though Load has answered for this name twice, and it adds no sixth line
  // to the log.
  EXPECT_EQ(Sprite::Find("nowhere"), nullptr);
  EXPECT_EQ(game_.log.size(), 5u);
}

TEST_F(SpriteTest, ArtSaysHowItIsStretchedAndIsDrawnForTheSizeAtWhichItIsShown) {
  Write("panel.svg",
        "<svg xmlns=\"http://www.w3.org/2000/svg\" width=\"40\" height=\"20\" data-border=\"1 2 3 4\" "
        "data-pivot=\"0.5 0\">"
        "<rect width=\"20\" height=\"20\" fill=\"#ff0000\"/></svg>");
  const Sprite& sprite = Sprite::Load("panel");
  EXPECT_EQ(sprite.Size().x, 40);
  EXPECT_EQ(sprite.Border(), (Insets{1, 2, 3, 4}));
  EXPECT_EQ(sprite.Pivot().y, 0);
  const Picture& large = sprite.Drawn({400, 200}).Pixels();
  EXPECT_EQ(large.width, 402);  // with its clear edge
  // The red half is 200 of 400 pixels wide. The clear edge shifts it by one, so it fills columns 1
  // to 200, and 201 is the first empty one. A small drawing scaled up would blend the two colours
  // here.
  EXPECT_EQ(large.At(200, 100), 0xffff0000u);
  EXPECT_EQ(large.At(201, 100), 0u);  // sharp, not blown up
}

TEST_F(SpriteTest, ASizeThatDoesNotLastGetsNoDrawingOfItsOwn) {
  const auto sprite = Sprite::Make("chip", Picture(100, 100, 0xffffffff));
  sprite->Drawn({100, 100});
  // Thirty frames ask for thirty sizes, 90 down to 61, and each gets the first drawing, 100 + 2
  // wide.
  for (int size = 90; size > 60; --size) {
    Sprite::BeginFrame(1);
    EXPECT_EQ(sprite->Drawn({float(size), float(size)}).Width(), 102);
  }
  // The loop above ended on 61, so these two frames make it three in a row at that size; the next
  // request then gets 61 + 2.
  for (int i = 0; i < 2; ++i) {
    Sprite::BeginFrame(1);
    sprite->Drawn({61, 61});
  }
  EXPECT_EQ(sprite->Drawn({61, 61}).Width(), 63);
}

TEST_F(SpriteTest, AnIntricatePictureIsRedrawnBesideTheFramesAndKeepsOneDrawingForLater) {
  Write("floor.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="500" height="200"><rect width="9" height="9"/></svg>)");
  const Sprite& sprite = Sprite::Load("floor");
  sprite.Drawn({500, 200});
  redraws_on_workers = true;
  // The new size is left to a worker, so this call hands back the old drawing, 500 + 2 wide,
  // instead of waiting.
  EXPECT_EQ(sprite.Drawn({1000, 400}).Width(), 502);
  FinishWorkers();
  Sprite::BeginFrame(1);
  const Texture* sharp = &sprite.Drawn({1000, 400});
  EXPECT_EQ(sharp->Width(), 1002);
  EXPECT_EQ(sharp->Height(), 402);
  // The flag is global and has to be put back for the tests that follow. A failed EXPECT doesn't
  // leave the test, so this line is still reached.
  redraws_on_workers = false;
  // Nobody asks for the sprite during these frames. The large drawing must outlive them, and 900
  // is then served from it.
  for (int i = 0; i < 2000; ++i) Sprite::BeginFrame(1);
  EXPECT_EQ(sprite.Drawn({900, 360}).Width(), 1002);
}

// A spark that grows into a flash would be drawn anew at every few sizes, each time for as long as several frames last.
TEST_F(SpriteTest, ASmallPictureThatIsShownLargeIsRedrawnBesideTheFrames) {
  Write("spark.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="32" height="32"><circle r="9"/></svg>)");
  const Sprite& sprite = Sprite::Load("spark");
  redraws_on_workers = true;
  // There is no earlier drawing to show in the meantime, so the first one is made at once even
  // with the flag set.
  EXPECT_EQ(sprite.Drawn({300, 300}).Width(), 302);
  EXPECT_EQ(sprite.Drawn({600, 600}).Width(), 302);
  FinishWorkers();
  EXPECT_EQ(sprite.Drawn({600, 600}).Width(), 602);
  redraws_on_workers = false;
}

TEST_F(SpriteTest, APictureThatFillsTheScreenMayBeginSmall) {
  Write("view.svg",
        R"(<svg xmlns="http://www.w3.org/2000/svg" width="1600" height="800"><rect width="9" height="9"/></svg>)");
  const Sprite& sprite = Sprite::Load("view");
  redraws_on_workers = true;
  // The first request decides the first drawing: 320 + 2, not the picture's own 1600. The full
  // size follows from the worker.
  EXPECT_EQ(sprite.Drawn({320, 160}).Width(), 322);
  EXPECT_EQ(sprite.Drawn({1600, 800}).Width(), 322);
  FinishWorkers();
  EXPECT_EQ(sprite.Drawn({1600, 800}).Width(), 1602);
  redraws_on_workers = false;
}

// A sheet whose cells are grey by column and row, so that a pixel tells where its quarter came from.
TEST_F(SpriteTest, TilesFollowTheirNeighbours) {
  Picture sheet(40, 60);
  // The lowest byte holds 100 for the column and 30 for each row: column 1, row 2 gives 160, which
  // cell_at below splits into 160 / 100 = 1 and 60 / 30 = 2.
  for (int y = 0; y < 60; ++y)
    for (int x = 0; x < 40; ++x) sheet.At(x, y) = 0xff000000u | std::uint32_t(x / 20 * 100 + y / 20 * 30);
  const auto picture = Sprite::Make("sheet", std::move(sheet));
  // 60 is 1.5 times 40, so the picture counts as a sheet and its icon is one cell, 20 pixels wide.
  const auto set = TileSet::Make("grass", *picture);
  EXPECT_EQ(set->DefaultSprite().Size().x, 20);

  auto& eye = *game_.AddInterface().Get<Camera>();
  auto& layer = SceneObject::Create("tiles").Add<TileLayer>();
  const auto cell_at = [&](Vec2 world) {
    game_.Step();
    const Picture shot = DrawPicture();
    const Vec3 at = eye.WorldToScreen(world);
    // Screen y runs upwards and picture rows run downwards, hence the flipped row.
    const std::uint32_t blue = shot.At(int(at.x), shot.height - 1 - int(at.y)) & 255;
    return std::pair(int(blue / 100), int(blue % 100 / 30));
  };
  // The point lies in the upper right quarter, so the tiles at (1, 0), (0, 1) and (1, 1) are the
  // ones that decide its picture.
  const Vec2 top_right{0.8f, 0.8f};  // quarter of tile (0, 0)
  layer.SetTile(0, 0, set);
  EXPECT_EQ(cell_at(top_right), std::pair(1, 1));  // an outer corner
  layer.SetTile(1, 0, set);
  EXPECT_EQ(cell_at(top_right), std::pair(0, 1));  // a side that goes on to the right
  layer.SetTile(0, 1, set);
  EXPECT_EQ(cell_at(top_right), std::pair(1, 0));  // an inner corner
  layer.SetTile(1, 1, set);
  EXPECT_EQ(cell_at(top_right), std::pair(0, 2));  // the middle
  layer.ClearTile(1, 0);
  // Tile (1, 1) is still there, but a diagonal neighbour counts only when both sides next to it
  // are held too.
  EXPECT_EQ(cell_at(top_right), std::pair(1, 2));  // a side that goes on upwards
  EXPECT_TRUE(layer.HasTile(0, 1) && !layer.HasTile(1, 0));
}

// The sheet's upper row, which no tile here takes, is red.
TEST_F(SpriteTest, TilesOfAnySizeShowNothingOfTheirNeighboursOnTheSheet) {
  Write("sheet.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="152" height="228">
                        <rect width="152" height="76" fill="#ff0000"/></svg>)");
  game_.AddInterface();
  SceneObject& tiles = SceneObject::Create("tiles");
  auto& layer = tiles.Add<TileLayer>();
  // This fills a block of 2 x 2 cells. It has no inner corner, the one case that takes a quarter
  // from the upper row.
  for (int x = 0; x < 4; ++x) layer.SetTile(x % 2, x / 2, TileSet::Load("sheet"));
  for (int percent = 100; percent < 150; ++percent) {
    tiles.transform.SetLocalScale({float(percent) / 100, float(percent) / 100, 1});
    for (int i = 0; i < 2; ++i) DrawPicture();  // then the sheet has a drawing of this size
    const Picture shot = DrawPicture();
    // Red has to exceed blue by more than 8, so slight differences in a grey don't count.
    const auto is_red = [](std::uint32_t pixel) { return (pixel >> 16 & 255) > (pixel & 255) + 8; };
    EXPECT_TRUE(std::ranges::none_of(shot.pixels, is_red)) << percent;
  }
}

}  // namespace
}  // namespace engine
