// Belts, portals, swallowing, and the direct edits of scripts.
#include <gmock/gmock.h>

#include "match3/sim/board/portals_controller.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr std::uint32_t BELT = KindOf(M3Belts::generic);

// Loop draws a belt around the four cells, clockwise.
DrawnBoard Loop(const char* picture) {
  DrawnBoard board(picture);
  // Cells are stored row by row, so the entries belong to {0, 0}, {1, 0}, {0, 1} and {1, 1}. The
  // loop runs {0, 0}, {1, 0}, {1, 1}, {0, 1} and back to {0, 0}.
  const M3Pos next[] = {{1, 0}, {1, 1}, {0, 0}, {0, 1}};
  for (std::size_t i = 0; i < 4; ++i) {
    M3ConfLevelCell& cell = board.Field().cells[i];
    // Without gravity nothing falls into the gap, so any change in the picture is the belt's work.
    cell.gravity = M3Dir::NONE;
    cell.chip_belt = M3Belts::generic;
    cell.chip_belt_next = next[i];
  }
  return board;
}

TEST(Belt, CarriesChipsAndGapsOnceATurn) {
  DrawnBoard board = Loop("r g\n b .");
  M3Sim& m3 = board.Start();
  int moves = 0, shakes = 0;
  m3.OnMoveOnBelt.Add([&moves](M3Chip*, M3Pos, M3Pos) { ++moves; });
  m3.OnBeltsMoved.Add([&shakes] { ++shakes; });
  board.Tick();
  m3.MoveChipsOnBelt(BELT);
  // The first call stamped all four cells with the current turn, so TryFindCycledBelt rejects them
  // now and the second call moves nothing.
  m3.MoveChipsOnBelt(BELT);
  EXPECT_EQ(board.Picture(), Drawn("b r\n . g"));
  // The gap travels too, but MoveChipOnBelt returns before the event when there is no chip: four
  // cells, three moves. OnBeltsMoved comes once per call that moved something.
  EXPECT_EQ(moves, 3);
  EXPECT_EQ(shakes, 1);
  // The ride lasts twelve ticks. After eleven the board is still busy and no match has been
  // queued.
  board.Tick(11);
  EXPECT_TRUE(m3.delayed_match_candidates.empty());
  EXPECT_FALSE(m3.IsIdle({.check_marks = true, .check_tasks = true}));
  board.Tick();
  EXPECT_TRUE(m3.IsIdle({.check_marks = true, .check_tasks = true}));
}

TEST(Belt, ThatNeverComesBackStandsStill) {
  const M3Pos ends[] = {{5, 5}, {1, 1}};  // out of the field, into a loop without the first cell
  for (M3Pos end : ends) {
    DrawnBoard board = Loop("r g\n b .");
    // Index 3 is the cell {1, 1}. With the second end it points to itself: a search from {0, 0}
    // meets it twice and gives up, where it would otherwise circle forever. Taken alone, {1, 1} is
    // a closed loop of one, but it is empty, so the picture stays the same.
    board.Field().cells[3].chip_belt_next = end;
    M3Sim& m3 = board.Start();
    m3.MoveChipsOnBelt(BELT);
    EXPECT_EQ(board.Picture(), Drawn("r g\n b ."));
  }
}

// A belt can't turn a corner with a piece that is larger than a cell.
TEST(Belt, StandsStillUnderALargePiece) {
  DrawnBoard board = Loop("X .\n b g");
  // The box now covers {0, 0} and {1, 0}. Every chain around the loop passes through them, so b
  // and g stay where they are as well.
  board.conf.Chip(M3Chips::box).width = 2;
  M3Sim& m3 = board.Start();
  m3.MoveChipsOnBelt(BELT);
  EXPECT_EQ(board.Picture(), Drawn("X X\n b g"));
}

// A chip that leaves the first column at the bottom comes out on top of the second.
DrawnBoard WithPortals(const char* picture) {
  DrawnBoard board(picture);
  M3ConfLevelPortal entry, exit;
  entry.type = M3Portals::entrance;
  // The entrance sits in the row above the last: y is 1 on a board of three rows and 0 on a board
  // of two.
  entry.pos.y = board.Field().height - 2;
  entry.side = M3Dir::DOWN;
  exit.type = M3Portals::exit;
  exit.pos.x = 1;
  exit.side = M3Dir::UP;
  // Only the entrance carries a link. PortalTeleport reads the exit's position from it and refuses
  // a portal that has none.
  entry.link.resize(1);
  entry.link[0].pos = exit.pos;
  entry.link[0].side = exit.side;
  board.Field().portals = {entry, exit};
  return board;
}

TEST(Portal, TakesAFallingChipToItsExit) {
  DrawnBoard board = WithPortals(R"(
    r .
    . .
    # g)");
  M3Sim& m3 = board.Start();
  // A portal takes nothing until its type has a sink, and a second sink for the same type throws.
  // The sink's result tells whether it took the chip.
  m3.DeclarePortalSink(KindOf(M3Portals::entrance),
                       [&m3](M3Portal& portal, M3Chip& chip) { return m3.PortalTeleport(&portal, chip); });
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". .\n . r\n # g"));
}

TEST(Portal, LeavesAChipForWhichAMatchIsWaiting) {
  DrawnBoard board = WithPortals(R"(
    g . .
    . r g
    # g X)");
  M3Sim& m3 = board.Start();
  m3.DeclarePortalSink(KindOf(M3Portals::entrance),
                       [&m3](M3Portal& portal, M3Chip& chip) { return m3.PortalTeleport(&portal, chip); });
  while (!board.At({0, 1})) board.Tick();
  // The swap lifts the lower g to {1, 1} and completes g g g in the middle row. The g at {0, 1}
  // stands in front of the portal with its exit free, but must stay for the match, which also
  // clears the box beside it.
  EXPECT_TRUE(m3.TrySwap({1, 1}, {1, 2}));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". . .\n . . .\n # r ."));
}

TEST(Portal, IsNoneWithoutItsExit) {
  DrawnBoard board = WithPortals(R"(
    r .
    # .)");
  // The link now leads to an exit that isn't there, so no portal is made. The red chip then slides
  // diagonally to {1, 1} instead of waiting.
  board.Field().portals.pop_back();
  M3Sim& m3 = board.Start();
  EXPECT_FALSE(m3.field->portals.At(M3Dir::DOWN, {0, 0}));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". .\n # r"));
}

TEST(Portal, KeepsAChipWaitingWhileItsExitIsFree) {
  DrawnBoard board = WithPortals(R"(
    r .
    # .)");
  M3Sim& m3 = board.Start();
  bool open = false;
  // While open is false the sink refuses, but NeedWaitFallToPortal still holds the chip, because a
  // sink is declared and the exit is free.
  m3.DeclarePortalSink(KindOf(M3Portals::entrance),
                       [&](M3Portal& portal, M3Chip& chip) { return open && m3.PortalTeleport(&portal, chip); });
  board.Tick(9);
  EXPECT_EQ(board.Picture(), Drawn("r .\n # ."));  // no slide to the right
  open = true;
  // PortalTeleport also refuses an exit that is blocked for falling, and the chip keeps waiting
  // rather than sliding. It goes through once the block has run out.
  m3.field->cells.At({1, 0})->SetBlockForFall(3);
  board.Tick(2);
  EXPECT_EQ(board.Picture(), Drawn("r .\n # ."));
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". .\n # r"));
}

TEST(Portal, TakesNothingFromUnderACurtain) {
  DrawnBoard board = WithPortals(R"(
    K #
    # #)");
  board.Field().portals.resize(1);
  // An entrance with no link at all remains a portal, unlike one whose link leads nowhere. Its
  // sink swallows the chip, so it needs no exit.
  board.Field().portals[0].link.clear();
  M3ConfLevelCurtain& curtain = board.Field().curtains.emplace_back();
  curtain.curtain = M3Curtains::curtain;
  curtain.health = 1;
  M3Sim& m3 = board.Start();
  m3.DeclarePortalSink(KindOf(M3Portals::entrance), [&m3](M3Portal&, M3Chip& chip) {
    m3.SwallowChip(chip);
    return true;
  });
  // CheckPortalSink returns before it looks for the sink while the cell is locked, so the key
  // survives these ticks.
  board.Tick(5);
  EXPECT_EQ(board.Picture(), Drawn("K% #\n # #"));
  // One hit uses up the curtain's single point of health, and the portal can then take the key.
  m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". #\n # #"));
}

TEST(Portal, RemembersWhoCameThroughInThisTurn) {
  M3ConfPortal portal_conf;
  M3ConfChip chip_conf;
  M3Portal portal(portal_conf);
  M3Chip chip(chip_conf), other(chip_conf);
  M3PortalsController passages;
  // A passage counts as repeated only after two have been saved: the answer is no with none saved,
  // no with one, and yes with two. The history is kept per chip, and the reset empties it.
  for (int i = 0; i < 2; ++i) {
    EXPECT_FALSE(passages.IsRepeatedPassageThroughPortal(portal, chip));
    passages.SavePassageThroughPortal(portal, chip);
  }
  EXPECT_TRUE(passages.IsRepeatedPassageThroughPortal(portal, chip));
  EXPECT_FALSE(passages.IsRepeatedPassageThroughPortal(portal, other));
  passages.ResetHistoryOfPassageThroughPortals();
  EXPECT_FALSE(passages.IsRepeatedPassageThroughPortal(portal, chip));
}

TEST(SwallowChip, CountsItForTheGoalsATickLater) {
  DrawnBoard board("K");
  board.Field().goals[0].id = KindOf(M3Chips::key);
  M3Sim& m3 = board.Start();
  board.Tick();
  m3.SwallowChip(*board.At({0, 0}));
  EXPECT_EQ(board.Picture(), Drawn("."));
  EXPECT_EQ(m3.field->goals.goals[0].collected_num, 0);
  // The key left its cell at once, but the goal counts it only when the chip dies, which happens
  // in this tick.
  board.Tick();
  EXPECT_EQ(m3.field->goals.goals[0].collected_num, 1);
  EXPECT_TRUE(m3.field->chips.empty());
}

TEST(Invasion, TakesTheOldChipInside) {
  DrawnBoard board("r X2 . r");
  M3ConfLevelField& field = board.Field();
  field.zones.push_back(field.zones.front());
  // The first zone covers x 0 to 2 and the second only x 3, which leaves the last red chip outside
  // the active zone.
  field.zones.front().width = 3;
  field.zones.back().pos.x = 3;
  field.zones.back().width = 1;
  M3Sim& m3 = board.Start();
  board.Tick(2);
  const std::uint32_t ice = KindOf(M3Chips::ice);
  // The flag tells whether an empty cell will do: {2, 0} is refused without it and accepted with
  // it.
  const auto can_invade = [&](std::int32_t x, bool empty) {
    return m3.CanInvade(m3.field->cells.At({x, 0}), ice, empty);
  };
  EXPECT_TRUE(can_invade(0, false));
  EXPECT_FALSE(can_invade(1, false));
  EXPECT_FALSE(can_invade(2, false));
  EXPECT_TRUE(can_invade(2, true));
  EXPECT_FALSE(can_invade(3, false)) << "in another zone";
  EXPECT_TRUE(m3.InvadeAt({0, 0}, m3.CreateChip(ice, {0, 0}, 1), false));
  EXPECT_EQ(board.Picture(), Drawn("r' X2 . r"));
  EXPECT_FALSE(m3.InvadeAt({2, 0}, m3.CreateChip(ice, {2, 0}, 1), false));
  board.Tick(5);
  // The invading ice holds the red chip as its child, so removing the ice brings the red chip
  // back.
  m3.DamageAt({0, 0}, M3DamageType::SYSTEM);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn("r X2 . r"));
}

// A rainbow turns the chips of a colour into bombs, also those in ice.
TEST(Edits, CountWhatAReplacedChipHolds) {
  DrawnBoard board("r'");
  board.Field().goals[0].id = KindOf(M3Chips::red);
  M3Sim& m3 = board.Start();
  board.Tick();
  EXPECT_TRUE(m3.ReplaceAt({0, 0}, m3.CreateChip(KindOf(M3Chips::hbomb), {0, 0}, 1)));
  // The field's chip was the ice, while the goal asks for red: the child inside has to be counted
  // too.
  EXPECT_EQ(m3.field->goals.goals[0].collected_num, 1);
}

TEST(Rider, IsCollectedWithAChipThatIsReplacedOrSwallowed) {
  DrawnBoard board("r K");
  constexpr std::uint32_t stamp = 77;
  // The rider's id needs a conf record before Start. The same number serves as the goal's id.
  board.conf.Add<M3ConfRider>(stamp);
  for (M3ConfLevelCell& cell : board.Field().cells) cell.chip_marker = M3ChipsRider(stamp);
  board.Field().goals[0].id = stamp;
  board.Field().goals[0].amount = 2;
  M3Sim& m3 = board.Start();
  board.Tick();
  EXPECT_TRUE(m3.ReplaceAt({0, 0}, m3.CreateChip(KindOf(M3Chips::hbomb), {0, 0}, 1)));
  EXPECT_EQ(m3.field->goals.goals[0].collected_num, 1);
  m3.SwallowChip(*board.At({1, 0}));
  // A replaced chip gives up its rider at once, but a swallowed one only when it dies a tick
  // later.
  board.Tick();
  EXPECT_EQ(m3.field->goals.goals[0].collected_num, 2);
}

TEST(Edits, RefuseWhatIsBusy) {
  DrawnBoard board("r .\n . gs2");
  M3Sim& m3 = board.Start();
  board.TickUntilIdle();
  // By now the red chip has fallen to {0, 1}. A running damage cooldown makes DestroyAt refuse it,
  // and the later TickUntilIdle lets the cooldown run out before ReplaceAt.
  board.At({0, 1})->damage_cooldown_sequence_ticks = 2;
  EXPECT_FALSE(m3.DestroyAt({0, 1}));
  EXPECT_TRUE(m3.DestroyAt({1, 0}));  // nothing there
  EXPECT_FALSE(m3.DestroyAt({7, 0}));
  board.TickUntilIdle();
  EXPECT_TRUE(m3.ReplaceAt({0, 1}, m3.CreateChip(KindOf(M3Chips::hbomb), {0, 1}, 1)));
  int removed = 0;
  // Adding the flag counts only forced removals, so the 1 below shows that the old blocker was
  // removed by force.
  m3.OnDestroyBlocker.Add([&removed](M3Blocker*, bool force) { removed += force; });
  EXPECT_TRUE(m3.ReplaceBlockerAt({1, 1}, m3.assets->NewBlocker(KindOf(M3ChipsBlocker::stone_tiles), 3),
                                  M3HintDirection::LEFT));
  EXPECT_EQ(removed, 1);
  EXPECT_EQ(board.Picture(), Drawn(". .\n H gs3"));
}

}  // namespace
}  // namespace game
