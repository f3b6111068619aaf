// The board as a whole: its ticks, its switches between zones and fields, and what it is built from.
#include "match3/sim/sim.h"

#include <gmock/gmock.h>

#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

// The callback keeps a reference to the vector, so the vector must outlive every event the
// simulation raises. Events raised before this call, for instance during Start, are missing from
// it.
std::vector<M3Event>& Record(M3Sim& m3, std::vector<M3Event>& events) {
  m3.OnEvent.Add([&events](M3Event event) { events.push_back(event); });
  return events;
}

TEST(M3Sim, TellsOfItsFirstTickAndOfTheTurnsEnd) {
  DrawnBoard board("r g b");
  std::vector<M3Event> events;
  M3Sim& m3 = board.Start();
  Record(m3, events);
  // Ticks of a paused simulation don't count: three pass and tick_num stays 0, so FirstTick is
  // still to come after Resume.
  m3.Pause();
  board.Tick(3);
  EXPECT_EQ(m3.tick_num(), 0u);
  m3.Resume();
  board.Tick(1);
  EXPECT_EQ(m3.tick_num(), 1u);
  board.Tick(3);
  EXPECT_EQ(events.front(), M3Event::FirstTick);
  EXPECT_EQ(std::count(events.begin(), events.end(), M3Event::AfterTurn), 1);
}

TEST(M3Sim, StandsStillWhileTheNextFieldComesInAndStartsItsSeedAgain) {
  DrawnBoard board(R"(
    r g
    . b)");
  // The copy is made before the amount is set to 0, so the first field is complete from the start
  // while the second keeps its goal.
  board.level.fields.push_back(board.Field());
  board.Field().goals[0].amount = 0;
  M3Sim& m3 = board.Start();
  std::vector<M3Event> events;
  Record(m3, events);
  M3Field* announced = nullptr;
  m3.OnNextFieldSwitchStart.Add([&announced](M3Field* next) { announced = next; });
  const std::uint32_t fresh_seed = m3.rand->hash_sum();
  // Drawing one number moves the generator off its fresh state. Otherwise the final comparison
  // would hold even if the switch never restarted the seed.
  m3.rand->GetRandomRange(0, 9);

  board.Tick(1);
  EXPECT_EQ(announced, m3.fields[1].get());
  EXPECT_EQ(m3.TryStartSwitchToNextZoneOrField(), 3);
  EXPECT_EQ(m3.TryFinishSwitchToNextZoneOrField(), 2);
  M3Field* before = m3.field;
  // Neither call above completes the switch. The old field stays through these 53 ticks, 54 in
  // all, and the next tick brings the new one.
  board.Tick(53);
  EXPECT_EQ(m3.field, before);
  EXPECT_EQ(m3.rand->hash_sum() == fresh_seed, false);
  board.Tick(1);
  EXPECT_EQ(m3.field, m3.fields[1].get());
  EXPECT_EQ(m3.rand->hash_sum(), fresh_seed);
  EXPECT_TRUE(m3.field->goals.IsTracking());
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(". g\n r b"));
}

TEST(M3Sim, StaysWhereTheLastMoveWinsTheLevel) {
  DrawnBoard board("r g b");
  board.Field().goals[0].amount = 0;
  board.level.fields.push_back(board.Field());
  board.level.fields[1].goals[0].type = M3GoalType::COLLECT;
  M3Sim& m3 = board.Start();
  // AddTurns brings the balance to exactly 0. With a goal that asks for nothing, the level is then
  // won on the first field, and no switch to the second may begin.
  m3.AddTurns(-m3.turns_left());
  board.Tick(10);
  EXPECT_TRUE(m3.is_win);
  EXPECT_FALSE(m3.wait_field_switch);
}

TEST(M3Sim, HoldsAChipAsOftenAsItWasAsked) {
  DrawnBoard board(R"(
    r
    .)");
  M3Sim& m3 = board.Start();
  board.Tick(0);
  m3.immediate_match_candidates.clear();
  M3Chip* chip = board.At({0, 0});
  EXPECT_TRUE(m3.RequestControl(chip));
  EXPECT_FALSE(m3.RequestControl(chip));  // it is not idle now
  // The second request was refused, so the count is set by hand. The first release takes it from 2
  // to 1 and the chip stays up for five ticks; the second takes it to 0 and the chip falls.
  chip->external_control = 2;
  m3.ReleaseControl(chip);
  board.Tick(5);
  EXPECT_EQ(board.Picture(), Drawn("r\n ."));
  m3.ReleaseControl(chip);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn(".\n r"));
}

TEST(M3Sim, PlacesABigObjectWhereThereAreCellsAndCountsItOnce) {
  DrawnBoard board(R"(
    . .
    . #
    . .)");
  board.conf.Chip(M3Chips::box).width = board.conf.Chip(M3Chips::box).height = 2;
  M3Sim& m3 = board.Start();
  M3Chip* box = m3.CreateChip(KindOf(M3Chips::box), {0, 0}, 1);
  // The box would cover {1, 1}, where there is no cell, so SpawnAt refuses. CellPlace makes no
  // such demand and fills the three cells that exist.
  EXPECT_FALSE(m3.SpawnAt({0, 0}, box, M3SourceSpawn::from_conf));
  m3.CellPlace(M3Cell::LAYER_CHIP, {0, 0}, box);
  EXPECT_EQ(board.Picture(), Drawn("X X\n X #\n . ."));
  // Three cells point to the same box, yet it counts as one object, and its host is the cell at
  // its own position.
  EXPECT_EQ(m3.CountCellObjects({KindOf(M3Chips::box), M3GoalTags::none, false, true}), 1);
  EXPECT_EQ(m3.FindHostCell(box)->pos, M3Pos(0, 0));
}

TEST(M3Sim, ChecksumFollowsTheGeneratorAndTheCells) {
  DrawnBoard one("r g b"), other("r g b");
  M3Sim& m3 = one.Start();
  EXPECT_EQ(m3.crc(), other.Start().crc());
  // The drawn number is thrown away, but the draw changes the generator's state, which is part of
  // the checksum. The same draw on the other board makes the two equal again.
  m3.rand->GetRandomRange(0, 9);
  EXPECT_NE(m3.crc(), other.m3->crc());
  other.m3->rand->GetRandomRange(0, 9);
  EXPECT_EQ(m3.crc(), other.m3->crc());
  one.At({1, 0})->life = 2;
  EXPECT_NE(m3.crc(), other.m3->crc());
}

TEST(M3Sim, EmptiesItselfAtTheEnd) {
  DrawnBoard board("r~ g' X2");
  M3Sim& m3 = board.Start();
  board.Tick(3);
  m3.Destroy();
  EXPECT_EQ(board.Picture(), Drawn(". . ."));
  EXPECT_EQ(m3.tick_num(), 0u);
}

TEST(M3Sim, RefusesALevelThatContradictsItself) {
  // Each case pairs a fragment of the expected message with the edit that spoils a valid level.
  // The first, for example, moves the second cell of a board three cells wide to x 9.
  const struct {
    const char* place;
    void (*spoil)(M3ConfLevel&);
  } cases[] = {
      {"field 0: cell x:9,y:0 lies outside", [](M3ConfLevel& level) { level.fields[0].cells[1].pos.x = 9; }},
      {"field 0: the field has no zone 0", [](M3ConfLevel& level) { level.fields[0].zones.clear(); }},
      {"field 0: zone 0 lies outside", [](M3ConfLevel& level) { level.fields[0].zones[0].width = 1 << 30; }},
      {"no record for the board element coin",
       [](M3ConfLevel& level) { level.fields[0].cells[0].chip = M3Chips::coin; }},
  };
  for (const auto& [place, spoil] : cases) {
    // A new board for each case keeps one edit from leaking into the next.
    DrawnBoard board("r g b");
    spoil(board.level);
    try {
      board.Start();
      // Reached only if Start accepts the spoiled level. The failure isn't fatal, so the remaining
      // cases still run.
      ADD_FAILURE() << place;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), HasSubstr("@m3/levels/drawn")) << place;
      EXPECT_THAT(error.what(), HasSubstr(place));
    }
  }
}

}  // namespace
}  // namespace game
