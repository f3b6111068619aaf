// Falling, sliding and landing.
#include <gmock/gmock.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

// Plays small drawn boards tick by tick and compares the resulting pictures, and in places exact
// chip values, with the expected ones. Changes to the level's configuration, such as gravity,
// walls and portals, are made before Start; live cells and chips are changed after it. Positions
// are {x, y} with y growing downwards, and an X in a picture is a box that does not fall.
M3ConfLevelCell& CellConf(DrawnBoard& board, std::int32_t x, std::int32_t y) {
  for (M3ConfLevelCell& cell : board.Field().cells)
    if (cell.pos.x == x && cell.pos.y == y) return cell;
  throw Error("no such cell");
}

void Wall(DrawnBoard& board, std::int32_t x, std::int32_t y, M3Dir side) {
  M3ConfLevelWall wall;
  wall.pos.x = x;
  wall.pos.y = y;
  wall.side = side;
  wall.type = M3Walls::generic;
  board.Field().walls.push_back(wall);
}

TEST(Gravity, MovesInTheTickInWhichAFallBegins) {
  DrawnBoard board(R"(
    r
    .
    .)");
  M3Sim& m3 = board.Start();
  int landings = 0;
  m3.OnLanded.Add([&landings](M3Chip*) { ++landings; });
  M3Chip* chip = board.At({0, 0});
  board.Tick();
  // The raw values follow from a start at 8, which is 32768 raw, and a tick of 204 raw: 8 * 204 =
  // 1632 for the way, and 32768 + 17 * 204 = 36236 for the velocity. The way uses the velocity
  // from before the gain.
  EXPECT_EQ(chip->fpos.y.RawValue, 1632);
  EXPECT_EQ(chip->fall_velocity.RawValue, 36236);
  // The picture already shows the chip in the second row, though it has covered only about 0.4 of
  // the way.
  EXPECT_EQ(board.Picture(), Drawn(".\n r\n ."));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(".\n .\n r"));
  EXPECT_EQ(landings, 1);
  EXPECT_EQ(chip->fpos, (FVec2{FInt(0), FInt(2)}));
}

TEST(Gravity, FollowsEachCellsDirectionAndStopsExactlyAtABend) {
  DrawnBoard board(R"(
    r . #
    # . .)");
  CellConf(board, 0, 0).gravity = M3Dir::RIGHT;
  CellConf(board, 1, 1).gravity = M3Dir::RIGHT;
  M3Sim& m3 = board.Start();
  M3Chip* chip = board.At({0, 0});
  while (chip->pos() == M3Pos(0, 0)) m3.Tick();
  // On a straight way the chip would keep what it moved too far; at the bend it must stand exactly
  // on the cell.
  EXPECT_EQ(chip->fpos, (FVec2{FInt(1), FInt(0)}));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . #\n # . r"));
}

TEST(Gravity, DoesNotMoveWhatIsHeld) {
  const struct {
    const char* what;
    void (*hold)(M3Cell&);
  } cases[] = {
      {"no gravity", [](M3Cell& cell) { cell.gravity = M3Dir::NONE; }},
      {"a mark", [](M3Cell& cell) { cell.AddMark(5); }},
      {"a blocked cell", [](M3Cell& cell) { cell.SetBlockForFall(50); }},
  };
  for (const auto& [what, hold] : cases) {
    DrawnBoard board("r\n .");
    // The block of 50 ticks is longer than the 9 ticks played, so it can't run out during the
    // test.
    hold(*board.Start().field->cells.At({0, 0}));
    board.Tick(9);
    EXPECT_EQ(board.Picture(), Drawn("r\n .")) << what;
  }
}

// Two chips want the one gap under a box.
TEST(Gravity, SlidesTakeTurnsBetweenTheTwoSides) {
  DrawnBoard board(R"(
    r X g
    X . X)");
  M3Sim& m3 = board.Start();
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn(". X g\n X r X"));
  board.TickUntilIdle();

  m3.DestroyAt({1, 1});
  // The new chip gives the gap two rivals again. The side of {0, 0} slid last, so now the green
  // chip goes first; without the blue one the result would say nothing about turns.
  m3.SpawnAt({0, 0}, m3.CreateChip(KindOf(M3Chips::blue), {0, 0}, 1), M3SourceSpawn::from_conf);
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn("b X .\n X g X"));
}

TEST(Gravity, SlidesIntoTheDeeperGapAndLeftWhenEqual) {
  DrawnBoard equal(R"(
    X r X
    . X .)");
  equal.Start();
  equal.Tick();
  EXPECT_EQ(equal.Picture(), Drawn("X . X\n r X ."));

  // The left gap is one cell deep and the right one two, so the chip goes right, against the
  // preference for the left.
  DrawnBoard deeper(R"(
    X r X
    . X .
    X X .)");
  deeper.Start();
  deeper.Tick();
  EXPECT_EQ(deeper.Picture(), Drawn("X . X\n . X r\n X X ."));
}

TEST(Gravity, LeavesToTheSpawnerWhatItCanRefill) {
  DrawnBoard board(R"(
    X .+
    r .
    X .)");
  board.spawns = "gb";
  board.Start();
  board.TickUntilIdle();
  // The red chip could slide into the bottom cell but stays. From the bottom up the column reads
  // g, b, g, so the spawns start again after the second.
  EXPECT_EQ(board.Picture(), Drawn("X g+\n r b\n X g"));
}

// The portal refills the cell whatever the direction in which chips fall there.
TEST(Gravity, LeavesToAPortalWhatItCanRefill) {
  DrawnBoard board(R"(
    r X
    X .
    g #)");
  for (M3ConfLevelCell& cell : board.Field().cells) cell.gravity = M3Dir::UP;
  M3ConfLevelPortal entry, exit;
  entry.type = M3Portals::entrance;
  entry.side = M3Dir::UP;
  exit.type = M3Portals::exit;
  exit.pos = M3Pos(1, 1);
  exit.side = M3Dir::DOWN;
  entry.link.resize(1);
  entry.link[0].pos = exit.pos;
  entry.link[0].side = exit.side;
  board.Field().portals = {entry, exit};
  Wall(board, 1, 1, M3Dir::UP);  // or it would slide back
  // A slide back from {1, 1} to {0, 0} has two ways, by {1, 0} and by {0, 1}. Each wall closes one
  // of them, so both are needed.
  Wall(board, 0, 0, M3Dir::DOWN);
  M3Sim& m3 = board.Start();
  m3.DeclarePortalSink(KindOf(M3Portals::entrance),
                       [&m3](M3Portal& portal, M3Chip& chip) { return m3.PortalTeleport(&portal, chip); });
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". X\n X r\n g #"));
}

TEST(Gravity, SlidesAroundAWallButNotAroundACorner) {
  constexpr const char* picture = R"(
    X r X
    X . .)";
  DrawnBoard open(picture), closed(picture);
  Wall(open, 1, 0, M3Dir::DOWN);
  Wall(closed, 1, 0, M3Dir::DOWN);
  // The wall below leaves the way by {2, 0} open, box or not. This second wall closes that one
  // too, so the chip has to stay.
  Wall(closed, 1, 0, M3Dir::RIGHT);
  open.Start();
  closed.Start();
  open.Tick(5);
  closed.Tick(5);
  EXPECT_EQ(open.Picture(), Drawn("X . X\n X . r"));
  EXPECT_EQ(closed.Picture(), Drawn(picture));
}

TEST(Gravity, WaitsForAChipThatIsLeaving) {
  DrawnBoard board(R"(
    r X
    g .
    . X)");
  board.Start();
  board.TickUntilIdle();
  // The red chip waits for the green one to move on and then follows it, instead of sliding into
  // the free cell at {1, 1}.
  EXPECT_EQ(board.Picture(), Drawn(". X\n r .\n g X"));
}

TEST(Gravity, EndsWhenGravitiesPointAtEachOther) {
  DrawnBoard board(R"(
    X r X
    . X X
    . X X)");
  // This cell now points up at {0, 1}, which points down at it, so a walk upstream could go round
  // between the two.
  CellConf(board, 0, 2).gravity = M3Dir::UP;
  board.Start();
  board.Tick(20);
  EXPECT_EQ(board.At({1, 0}), nullptr);  // the loop brings nothing, so the slide is free
}

}  // namespace
}  // namespace game
