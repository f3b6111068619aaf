// Damage of chips, blockers, covers, curtains, barriers, walls and letters, and the trace of bombs.
#include <gmock/gmock.h>

#include "match3/sim/extensions.h"
#include "match3/sim/rules/damage_channel.h"
#include "testing/board/drawn_board.h"

namespace game {
namespace {

using testing::ElementsAre;

// Strikes small boards drawn as text and compares what is left, either as a picture or through the
// events heard. Settings of chips and records of the field are changed before Start, and listeners
// are added after it. Where a timer decides the outcome, the ticks are counted out, so a changed
// duration shows up here as a failed picture. The groups go from chips and their blockers through
// curtains, barriers, walls and letters to the tracker of bombs. The last test checks a damage
// channel without a board.
std::vector<M3Damage> Takes(M3DamageType types) {
  M3Damage damage;
  damage.type = types;
  return {damage};
}

TEST(Damage, TouchesOnlyWhatReactsToIt) {
  // The box X2 has two lives. It ignores a match on its own cell but reacts to one beside it. K
  // does not react even to SYSTEM, and x 5 lies off the board.
  DrawnBoard board("X2 r K");
  M3Sim& m3 = board.Start();
  const struct {
    M3Pos pos;
    M3DamageType type;
    M3DamageResponse response;
  } cases[] = {
      {{0, 0}, M3DamageType::MATCH, M3DamageResponse::NONE},
      {{0, 0}, M3DamageType::COLLATERAL_MATCH, M3DamageResponse::HIT},
      {{0, 0}, M3DamageType::COLLATERAL_MATCH, M3DamageResponse::NONE},  // cooling down
      {{2, 0}, M3DamageType::SYSTEM, M3DamageResponse::NONE},
      {{5, 0}, M3DamageType::SYSTEM, M3DamageResponse::NONE},
  };
  for (const auto& [pos, type, response] : cases) EXPECT_EQ(m3.DamageAt(pos, type), response) << pos.ToString();
  EXPECT_EQ(board.Picture(), Drawn("X r K"));
  board.Tick(20);
  // Twenty ticks are enough for the cooldown to pass, so the same hit that was refused before now
  // takes the last life.
  EXPECT_EQ(m3.DamageAt({0, 0}, M3DamageType::COLLATERAL_MATCH), M3DamageResponse::HIT);
  board.Tick(4);
  EXPECT_EQ(board.Picture(), Drawn(". r K"));
}

TEST(Damage, AnswersByTheLifeThatIsLeft) {
  DrawnBoard board("X2");
  // The list is read by the life left: the first hit leaves 1 and answers HIT, the second leaves 0
  // and answers ABSORB.
  board.conf.Chip(M3Chips::box).damage_responses = {M3DamageResponse::ABSORB, M3DamageResponse::HIT};
  // Without this the second hit, struck in the same tick, would be refused.
  board.conf.Chip(M3Chips::box).with_damage_cooldown = false;
  M3Sim& m3 = board.Start();
  EXPECT_EQ(m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT), M3DamageResponse::HIT);
  EXPECT_EQ(m3.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT), M3DamageResponse::ABSORB);
}

TEST(Damage, OfAMatchHitsTheFourNeighbours) {
  DrawnBoard board(R"(
    # X2 #
    r r  r
    # Xw #)");
  M3Sim& m3 = board.Start();
  std::vector<std::string> hits;
  m3.OnDamage.Add([&hits](M3Chip* chip, M3DamageType type, std::uint32_t) {
    // A hit taken by a cover does not come through OnDamage, so the covered box below the match is
    // missing from the list.
    if (type == M3DamageType::COLLATERAL_MATCH) hits.push_back(chip->pos().ToString());
  });
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn("# X #\n . . .\n # X #"));
  EXPECT_THAT(hits, ElementsAre("x:1,y:0"));  // the cover took the other one
}

TEST(Damage, EmptiesAChipAtOnceWhenItIsDestroyedDirectly) {
  for (const bool full : {true, false}) {
    DrawnBoard board("X4");
    board.conf.Chip(M3Chips::box).full_destroy_direct = full;
    // The box must react to DESTROY_DIRECT, or CanDamageChip would refuse the hit in both cases.
    board.conf.Chip(M3Chips::box).handled_damage = Takes(M3DamageType::DESTROY_DIRECT);
    M3Sim& m3 = board.Start();
    EXPECT_EQ(m3.DamageAllLayersAt({0, 0}, M3DamageType::DESTROY_DIRECT, {0, 0}, M3Pos::None), M3DamageResponse::HIT);
    // In the full case all 4 lives go at once and are counted. In the other, one goes and the
    // count stays 0.
    EXPECT_EQ(board.At({0, 0})->life, full ? 0 : 3);
    EXPECT_EQ(board.At({0, 0})->fire_goal_count, full ? 4 : 0);
  }
}

TEST(Damage, OfIceInMidFallLeavesTheChipInIt) {
  // Strikes at a different tick of the fall each time, because the way out for the chip inside
  // depends on whether another has already followed into the cell behind.
  for (int when = 1; when < 15; ++when) {
    DrawnBoard board("g\n r\n b\n y'\n .\n .\n .\n .\n .\n X");
    board.conf.Chip(M3Chips::ice).is_still = false;
    board.conf.Chip(M3Chips::ice).handled_damage = Takes(M3DamageType::BOMB_DIRECT);
    M3Sim& m3 = board.Start();
    const M3Chip* ice = board.At({0, 3});
    board.Tick(when);
    // A falling chip is hit through the cell it is moving to. Without a target it stands still and
    // is hit where it is.
    m3.DamageAt(ice->fall_target.is_none() ? ice->pos() : ice->fall_target, M3DamageType::BOMB_DIRECT);
    board.TickUntilIdle();
    EXPECT_EQ(board.Picture(), Drawn(".\n .\n .\n .\n .\n g\n r\n b\n y\n X")) << when;
  }
}

TEST(Damage, BreaksTheBlockerUnderADyingChipOnce) {
  DrawnBoard board("rs3 rs rs");
  M3Sim& m3 = board.Start();
  int broken = 0;
  m3.OnDestroyBlocker.Add([&broken](M3Blocker*, bool) { ++broken; });
  board.TickUntilIdle();
  // Each blocker loses one life to the match: the one with 3 keeps 2, and the two others break and
  // are reported once each.
  EXPECT_EQ(board.Picture(), Drawn(".s2 . ."));
  EXPECT_EQ(broken, 2);
}

TEST(Damage, AsksTheChipsOwnHandlers) {
  DrawnBoard board("r g");
  M3Sim& m3 = board.Start();
  std::vector<std::string> calls;
  m3.DeclareCanDamageHandler(KindOf(M3Chips::red), [](const M3Action&, M3DamageType) { return false; });
  m3.DeclareDamageHandler(KindOf(M3Chips::green),
                          [&calls](const M3Action& action, M3DamageType) { calls.push_back(action.chip->ToString()); });
  // The red chip would react to SYSTEM as the green one does, and only its handler forbids the
  // hit.
  EXPECT_EQ(m3.DamageAt({0, 0}, M3DamageType::SYSTEM), M3DamageResponse::NONE);
  EXPECT_EQ(m3.DamageAt({1, 0}, M3DamageType::SYSTEM), M3DamageResponse::HIT);
  EXPECT_EQ(calls.size(), 1u);
  // The kind alone decides: it is taken already, so even an empty handler throws.
  EXPECT_THROW(m3.DeclareDamageHandler(KindOf(M3Chips::green), nullptr), Error);
}

TEST(Damage, GivesAChildBackToTheCell) {
  DrawnBoard board("r'");
  M3Sim& m3 = board.Start();
  std::vector<bool> releases;
  m3.OnDestroy.Add([&releases](M3Chip*, bool release_child, bool) { releases.push_back(release_child); });
  m3.DamageAt({0, 0}, M3DamageType::SYSTEM);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn("r"));
  // A single destruction is heard, that of the ice, with its flag for releasing the child set. The
  // red chip inside lives on and is then the only one in the list.
  EXPECT_THAT(releases, ElementsAre(true));
  EXPECT_EQ(m3.field->chips.size(), 1u);
}

// Curtains, barriers, walls and letters.

DrawnBoard UnderACurtain() {
  DrawnBoard board("X r X\n X g X\n X b X");
  M3ConfLevelCurtain curtain;
  curtain.curtain = M3Curtains::curtain;
  // Three lives for three rows: each life of the curtain covers one cell of the middle column.
  curtain.health = 3;
  curtain.pos.x = 1;
  board.Field().curtains.push_back(curtain);
  return board;
}

// Each hit frees the lowest covered cell, whichever covered cell was struck. The first one lands
// in the middle row and opens the bottom one.
TEST(Curtain, RollsUpCellByCell) {
  DrawnBoard board = UnderACurtain();
  M3Sim& m3 = board.Start();
  // The curtain took the hit, and the answer speaks only for chips, hence NONE.
  EXPECT_EQ(m3.DamageAt({1, 1}, M3DamageType::BOMB_DIRECT), M3DamageResponse::NONE);
  EXPECT_EQ(board.Picture(), Drawn("X r% X\n X g% X\n X b X"));
  m3.DamageAt({1, 1}, M3DamageType::BOMB_DIRECT);  // still busy with the last hit
  EXPECT_EQ(board.Picture(), Drawn("X r% X\n X g% X\n X b X"));
  board.Tick(20);
  m3.DamageAt({1, 1}, M3DamageType::BOMB_DIRECT);
  EXPECT_EQ(board.Picture(), Drawn("X r% X\n X g X\n X b X"));
  board.Tick(20);
  // The middle cell is free by now, so the last hit has to aim at the top one to meet the curtain.
  m3.DamageAt({1, 0}, M3DamageType::BOMB_DIRECT);
  // The last cell stays covered for three ticks after the hit and is free on the fourth.
  board.Tick(3);
  EXPECT_EQ(board.Picture(), Drawn("X r% X\n X g X\n X b X"));
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn("X r X\n X g X\n X b X"));
  EXPECT_TRUE(m3.field->curtains.empty());
}

// Makes a barrier of one cell in the top row. Among barriers that wait for the same goal, the
// lower priority number is served first.
M3ConfLevelBarrier Barrier(std::int32_t x, std::uint32_t goal, std::int32_t amount, std::int32_t priority) {
  M3ConfLevelBarrier barrier;
  barrier.type = M3Barriers::barrier;
  barrier.pos.x = x;
  barrier.width = barrier.height = 1;
  barrier.goal_id = goal;
  barrier.goal_amount = amount;
  barrier.goal_priority = priority;
  return barrier;
}

TEST(Barrier, OpensAfterThoseOfALowerNumber) {
  DrawnBoard board("g r r r");
  for (int i : {1, 2}) board.Field().barriers.push_back(Barrier(i, KindOf(M3Chips::green), 1, i));
  M3Sim& m3 = board.Start();
  M3Goals::Goal& first = *m3.field->barriers[0]->goal;
  M3Goals::Goal& second = *m3.field->barriers[1]->goal;
  // Both barriers ask for one green chip, but a single event counts only for the one with number
  // 1.
  m3.GoalEvent(M3GoalType::REMOVE, KindOf(M3Chips::green), {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  EXPECT_TRUE(first.is_complete());
  EXPECT_EQ(second.collected_num, 0);
  // The finished barrier stays shut for 35 ticks and opens on the 36th. Only then does the next
  // event count for the second.
  board.Tick(35);
  EXPECT_EQ(board.Picture(), Drawn("g r% r% r"));
  board.Tick();
  EXPECT_EQ(board.Picture(), Drawn("g r r% r"));
  m3.GoalEvent(M3GoalType::REMOVE, KindOf(M3Chips::green), {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  EXPECT_EQ(second.collected_num, 1);
  board.TickUntilIdle();
  EXPECT_EQ(board.Picture(), Drawn("g . . ."));  // the freed chips match
}

TEST(Barrier, WaitsForNoneOfAnotherZone) {
  DrawnBoard board("g r r b");
  board.Field().barriers = {Barrier(3, KindOf(M3Chips::green), 1, 1), Barrier(1, KindOf(M3Chips::green), 1, 2)};
  auto& zones = board.Field().zones;
  zones[0].width = 2;
  zones.push_back(zones[0]);
  // The zones cover x 0 to 1 and x 2 to 3. The barrier at x 3 has the lower number but lies in the
  // other zone, so the one at x 1 need not wait for it.
  zones[1].pos.x = 2;
  M3Sim& m3 = board.Start();
  m3.GoalEvent(M3GoalType::REMOVE, KindOf(M3Chips::green), {0, 0}, M3GoalAnimType::SIMPLE, nullptr);
  board.Tick(36);
  EXPECT_EQ(board.Picture(), Drawn("g r r b%"));
}

TEST(Barrier, CanBeForcedOpen) {
  DrawnBoard board("r g");
  board.Field().barriers.push_back(Barrier(0, KindOf(M3Chips::red), 9, 0));
  M3Sim& m3 = board.Start();
  M3Barrier* barrier = m3.field->barriers[0];
  m3.ForceDestroyBarrier(barrier);
  EXPECT_EQ(board.Picture(), Drawn("r g"));
  // The goal asked for 9 red chips and none was collected, yet forcing the barrier open also
  // completes its goal.
  EXPECT_TRUE(barrier->goal->is_complete());
}

TEST(Wall, FallsToTheFirstHitFromEitherSide) {
  const struct {
    M3Pos from, to;
    M3HintDirection dir;
  } cases[] = {{{0, 0}, {1, 0}, M3HintDirection::RIGHT}, {{1, 0}, {0, 0}, M3HintDirection::LEFT}};
  for (const auto& [from, to, dir] : cases) {
    DrawnBoard board("r g");
    M3ConfLevelWall wall;
    wall.side = M3Dir::RIGHT;
    wall.type = M3Walls::generic;
    board.Field().walls.push_back(wall);
    M3Sim& m3 = board.Start();
    // Neither case expects SELF, so this value would remain if the event never came.
    M3HintDirection fell = M3HintDirection::SELF;
    int hits = 0;
    m3.OnDestroyWall.Add([&fell](M3Wall*, M3HintDirection way) { fell = way; });
    m3.OnDamageWall.Add([&hits](M3Wall*, M3DamageType) { ++hits; });
    // The wall on the right of cell 0,0 is position 1,0 in the vertical plane. It still stands
    // after this hit and is gone after DamageWalls, when two hits have been heard.
    m3.DamageWallAt(M3Plane::Vertical, {1, 0}, M3DamageType::MATCH, dir);
    EXPECT_TRUE(m3.field->walls.HasBetween({0, 0}, {1, 0}));
    m3.DamageWalls(from, to);
    EXPECT_EQ(fell, dir);
    EXPECT_EQ(hits, 2);
    EXPECT_FALSE(m3.field->walls.HasBetween({0, 0}, {1, 0}));
  }
}

TEST(Letter, GoesFourTicksAfterTheLastBlockerOverIt) {
  DrawnBoard board("gs bs r r g");
  // The letter lies under both of the first two cells, so the blockers at x 0 and x 1 hold it
  // together.
  board.Field().cells[0].chip_blocked = M3ChipsBlocked::letter_2x1;
  M3Sim& m3 = board.Start();
  int gone_at = -1, free_at = -1, hits = 0;
  m3.OnDestroyBlocked.Add([&](M3Blocked*) { gone_at = int(m3.tick_num()); });
  m3.OnDestroyBlocker.Add([&](M3Blocker*, bool) { free_at = int(m3.tick_num()); });
  m3.OnDamage.Add([&](M3Chip* chip, M3DamageType type, std::uint32_t) {
    // Counts only direct bomb hits on chips over the letter's two cells. Two are expected, one for
    // each cell.
    hits += type == M3DamageType::BOMB_DIRECT && chip->pos().x < 2;
  });
  m3.DamageBlocker(m3.field->cells.At({0, 0})->blocker, M3DamageType::SYSTEM, 1);
  board.Tick(9);
  // Only the blocker at x 0 has been struck so far, and the one at x 1 keeps the letter in place.
  EXPECT_EQ(gone_at, -1);
  m3.DamageBlocker(m3.field->cells.At({1, 0})->blocker, M3DamageType::SYSTEM, 1);
  board.TickUntilIdle();
  EXPECT_EQ(gone_at, free_at + 4);
  EXPECT_EQ(hits, 2);
}

TEST(Letter, WaitsForABlockerThatGrewMeanwhile) {
  DrawnBoard board("gs bs r r g");
  board.Field().cells[0].chip_blocked = M3ChipsBlocked::letter_2x1;
  M3Sim& m3 = board.Start();
  // Held by reference, so that left.blocker further down is the newly grown blocker and not the
  // one broken first.
  const M3Cell& left = *m3.field->cells.At({0, 0});
  m3.DamageBlocker(left.blocker, M3DamageType::SYSTEM, 1);
  board.Tick(9);
  m3.DamageBlocker(m3.field->cells.At({1, 0})->blocker, M3DamageType::SYSTEM, 1);
  board.Tick(2);
  // Grows two ticks after the hit on the last blocker, while the letter is still there. The letter
  // must then wait until this one is gone too.
  m3.SpawnAtBlocker({0, 0}, m3.assets->NewBlocker(KindOf(M3ChipsBlocker::stone_tiles), 1), M3HintDirection::LEFT);
  board.TickUntilIdle();
  EXPECT_TRUE(left.blocked);
  m3.DamageBlocker(left.blocker, M3DamageType::SYSTEM, 1);
  board.TickUntilIdle();
  EXPECT_FALSE(left.blocked);
}

// The trace of bombs.

TEST(BombTrace, FollowsDirectDamageFromTheMat) {
  DrawnBoard board("H~ r g");
  M3Sim& m3 = board.Start();
  std::vector<std::string> trace;
  m3.DeclareAboveBombDamageTracker(KindOf(M3Mats::carpet), [&trace](M3Pos pos) { trace.push_back(pos.ToString()); });
  // The bomb strikes x 1 directly and x 2 only as collateral. The trace below holds its own cell
  // and x 1, but not x 2.
  m3.DeclareBomb(KindOf(M3Chips::hbomb), [&m3](const M3Action&) {
    m3.DamageAt({1, 0}, M3DamageType::BOMB_DIRECT);
    m3.DamageAt({2, 0}, M3DamageType::COLLATERAL_BOMB);
  });
  board.Tick();
  m3.TryActivateAt({0, 0});
  EXPECT_THAT(trace, ElementsAre("x:0,y:0", "x:1,y:0"));
  // The tracker lasts only as long as the hit that began it. Afterwards there is none to look at,
  // and taking one off throws.
  EXPECT_EQ(m3.PeekBombDamageTracker(), nullptr);
  EXPECT_THROW(m3.PopBombDamageTracker(), Error);
}

TEST(BombTrace, BeginsOnlyWhereTheMatIsReached) {
  DrawnBoard board("X3~ X~ r~ r");
  M3Sim& m3 = board.Start();
  m3.DeclareAboveBombDamageTracker(KindOf(M3Mats::carpet), [](M3Pos) {});
  // A mat counts as reached if the next hit clears what lies on it: not under a box with 3 lives,
  // but under a box with 1 and under a red chip. The last cell has no mat.
  const bool found[] = {false, true, true, false};
  for (std::int32_t x = 0; x < 4; ++x)
    EXPECT_EQ(m3.CheckBombDamageTrackerAtMat({x, 0}, false) != nullptr, found[x]) << x;
}

TEST(M3DamageChannel, KeepsBothPositionsApart) {
  M3DamageChannel channel;
  // The two positions differ, so a mix-up between them would show.
  channel.AddEvent(M3EventType::Damage, 1, {1, 1}, {2, 2}, "x", nullptr, 3);
  EXPECT_EQ(channel.front().pos, M3Pos(1, 1));
  EXPECT_EQ(channel.front().source_pos, M3Pos(2, 2));
}

}  // namespace
}  // namespace game
