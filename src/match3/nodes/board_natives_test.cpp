/*
 * Runs small script fragments against boards drawn as text, and checks both what the script gets
 * back and what the board holds afterwards. In a drawing a letter is a piece, a dot an empty cell
 * and a hash a place without a cell. Changes to the level's configuration come before Start, which
 * builds the running board; changes to the simulation come after it. Run gives its result at once,
 * while what Task adds moves on as the board ticks. Boxes are drawn as X with their life, so
 * damage can be read from what is left.
 */
#include "match3/nodes/board_natives.h"

#include "match3/sim/board/blackboard.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/damage_channel.h"
#include "match3/sim/spawning/multi_type_spawner.h"
#include "testing/board/board_script.h"

namespace game {
namespace {

using namespace vexa;

// Names of script variables, shared by the tests; a fragment sets those it needs before it reads
// them.
const Var chip("chip"), found("found"), a("a"), b("b"), chan("chan"), rnd("rnd");

const Var& m3 = ScriptedBoard::m3;

std::string PosText(const ScriptValue& value) {
  return value->obj().Unbox<M3Pos>().ToString();
}

TEST(BoardNatives, KeepRecordsAsCopies) {
  ScriptedBoard scripted("r");
  scripted.board.Start();
  // Rows are counted downwards, so the place above (3, 5) is (3, 4).
  EXPECT_EQ(PosText(scripted.Run({Return(Member(Pos(3, 5), "M3Pos.to_above"))})), M3Pos(3, 4).ToString());
  // Assigning a record copies it: b is taken while the field is 7, and the -1 written to a
  // afterwards does not reach it.
  const ScriptValue kept =
      scripted.Run({Set(a, New("M3Action")), SetMember(a, "M3Action.source_type", 7), Set(b, a),
                    SetMember(a, "M3Action.source_type", -1), Return(Member(b, "M3Action.source_type"))});
  EXPECT_EQ(kept->num(), 7);
  // The amount is an unsigned number of 32 bits, so -1 wraps round and is read back as 4294967295.
  EXPECT_EQ(
      scripted
          .Run({Set(a, New("M3Booster")), SetMember(a, "M3Booster.amount", -1), Return(Member(a, "M3Booster.amount"))})
          ->num(),
      4294967295.0);
  // Chips cannot be made with New; they have to come from the board, as with M3NewChip.
  EXPECT_THROW(scripted.Run({Set(a, New("M3Chip"))}), std::exception);
}

TEST(BoardNatives, PassMessagesInTheirOrder) {
  ScriptedBoard scripted("r");
  scripted.board.Start();
  const Var type("type"), c("c");
  // One receive fills five variables: whether there was a message, its type, and three values.
  const Stmt receive = SetAll({found, type, a, b, c}, CallOn(chan, "SyncChan.Recv"));
  // Two messages are sent and three receives follow. The first must bring 1, 2, 3, 4 in that
  // order; the second only takes the other message away; the third finds the channel empty and
  // gets false with type 0 instead of waiting.
  EXPECT_TRUE(scripted
                  .Run({Set(chan, New("SyncChan")), CallOn(chan, "SyncChan.Send", 1, 2, 3, 4),
                        CallOn(chan, "SyncChan.Send", 5, 0, 0, 0), receive,
                        If(!(found && type == 1 && a == 2 && b == 3 && c == 4), {Return(false)}), receive, receive,
                        Return(!found && type == 0)})
                  ->bval());
}

TEST(BoardNatives, LookUpAndPlaceChips) {
  ScriptedBoard scripted(R"(
    r g b
    . # b)");
  M3Sim& sim = scripted.board.Start();
  EXPECT_EQ(scripted.Run({Return(Call("M3GetChip", m3, Pos(1, 1)))})->obj().Get<M3Chip>(), nullptr);
  // True only for a cell that may be filled and has no chip; a chip that comes along makes it
  // false, whatever the first value says.
  const auto can_spawn = [&](int x, int y) {
    return scripted.Run({SetAll({found, chip}, Call("M3CanSpawnChip", m3, Pos(x, y))), Return(found && chip == Nil)})
        ->bval();
  };
  EXPECT_TRUE(can_spawn(0, 1));
  // There is a hash at (1, 1), so no cell can take a chip.
  EXPECT_FALSE(can_spawn(1, 1));
  EXPECT_FALSE(can_spawn(0, 0)) << "the chip that stands there comes along";
  EXPECT_ANY_THROW(scripted.Run({Call("M3SwapNoMatch", m3, Pos(0, 0), Pos(1, 1))})) << "there is no cell";

  // The chip is made without a life and gets the default of 1; a result of -1 would mean that the
  // replacement was refused.
  EXPECT_EQ(scripted
                .Run({Set(chip, Call("M3NewChip", m3, Id(M3Chips::yellow))),
                      If(Call("M3ReplaceAt", m3, Pos(0, 0), chip), {Return(Member(chip, "M3Chip.life"))}), Return(-1)})
                ->num(),
            1);
  EXPECT_EQ(sim.field->cells.At({0, 0})->chip->type(), KindOf(M3Chips::yellow));
  // The right column holds both blue chips, and the yellow one put in at (0, 0) does not change
  // that.
  EXPECT_EQ(scripted.Number(Call("M3CountCellObjects", m3, Id(M3Chips::blue))), 2);
  // Blocks are counted: two on and one off leave 1.
  scripted.Run({Set(chip, Call("M3GetChip", m3, Pos(1, 0))), Call("M3BlockChip", chip, true),
                Call("M3BlockChip", chip, true), Call("M3BlockChip", chip, false)});
  EXPECT_EQ(sim.field->cells.At({1, 0})->chip->block, 1);
}

TEST(BoardNatives, PlaceNothingWithoutANewPiece) {
  ScriptedBoard scripted("r . g");
  scripted.board.Start();
  // The three calls to M3InvadeAt refuse, in turn, no piece at all, the piece that already stands
  // in the target cell, and one that stands elsewhere on the board.
  EXPECT_ANY_THROW(scripted.Run({Call("M3InvadeAt", m3, Pos(0, 0), Nil)}));
  EXPECT_ANY_THROW(scripted.Run({Call("M3InvadeAt", m3, Pos(0, 0), Call("M3GetChip", m3, Pos(0, 0)))}));
  EXPECT_ANY_THROW(scripted.Run({Call("M3InvadeAt", m3, Pos(0, 0), Call("M3GetChip", m3, Pos(2, 0)))}));
  EXPECT_ANY_THROW(scripted.Run({Call("M3ReplaceAt", m3, Pos(0, 0), Nil)}));
  EXPECT_ANY_THROW(scripted.Run({Call("M3ReplaceBlockerAt", m3, Pos(1, 0), Pos(0, 0), Nil)}));
  // A rider for no chip is the exception: it is passed over without an error.
  EXPECT_NO_THROW(scripted.Run({Call("M3RiderAdd", m3, Nil, 1)}));
  // The refused calls must not have removed the piece that was there before.
  EXPECT_NE(scripted.board.At({0, 0}), nullptr);
}

TEST(BoardNatives, CountDownInBoardTicks) {
  ScriptedBoard scripted("r g");
  M3Sim& sim = scripted.board.Start();
  M3Chip& red = *scripted.board.At({0, 0});
  const M3Cell& cell = *sim.field->cells.At({1, 0});
  // Each row gives the ticks before, the two parts of the time, the operator and the ticks after.
  // The parts 0 and 500 make 10 ticks, 1 and 500 make 30. From 12, operator 1 keeps the larger 12,
  // operator 2 adds up to 22, and the unknown 7 changes nothing.
  const struct {
    int before, p, f, op, after;
  } cases[] = {{3, 0, 500, 0, 10}, {12, 0, 500, 1, 12}, {12, 0, 500, 2, 22}, {12, 0, 500, 7, 12}, {0, 1, 500, 0, 30}};
  for (const auto& c : cases) {
    // Two counters of the chip and one of the cell start from the same value, so that the three
    // script functions can be held to one expected result.
    red.damage_sequence_ticks = red.damage_cooldown_sequence_ticks = c.before;
    sim.field->cells.At({1, 0})->block_for_fall_sequence_ticks = c.before;
    scripted.Run({Set(chip, Call("M3GetChip", m3, Pos(0, 0))),
                  Call("M3DamageSetSequenceTicks", m3, chip, c.p, c.f, c.op),
                  Call("M3DamageCooldownSetSequenceTicks", m3, chip, c.p, c.f, c.op),
                  Call("M3SetBlockForGravity", m3, Pos(1, 0), c.p, c.f, c.op)});
    EXPECT_EQ(red.damage_sequence_ticks, c.after);
    EXPECT_EQ(red.damage_cooldown_sequence_ticks, c.after);
    EXPECT_EQ(cell.block_for_fall_sequence_ticks, c.after);
  }
}

TEST(BoardNatives, DamageWhatIsMarked) {
  ScriptedBoard scripted("X3 X3 X3");
  M3Sim& sim = scripted.board.Start();
  // The mark for (9, 9) has no cell to go to and is passed over. Removing mark 5 then takes it
  // from one cell only, the first, and (1, 0) keeps its own.
  scripted.Run({Call("M3AddMarkCell", m3, Pos(0, 0), 5), Call("M3AddMarkCell", m3, Pos(1, 0), 5),
                Call("M3AddMarkCell", m3, Pos(9, 9), 5), Call("M3RemoveMarkCell", m3, 5)});
  EXPECT_FALSE(sim.field->cells.At({0, 0})->HasMark());
  EXPECT_TRUE(sim.field->cells.At({1, 0})->HasMark(5));
  // Here the chip is marked and not its cell; the damage has to find both kinds.
  scripted.board.At({2, 0})->mark = 5;
  scripted.Run({Call("M3DamageAllMarkedChips", m3, 5, M3DamageType::BOMB_DIRECT)});
  // The first box lost its mark in time and keeps 3 lives; the other two lose one each.
  EXPECT_EQ(scripted.board.At({0, 0})->life, 3);
  EXPECT_EQ(scripted.board.At({1, 0})->life, 2);
  EXPECT_EQ(scripted.board.At({2, 0})->life, 2);
  // The damage uses the marks up, on chips and on cells.
  EXPECT_EQ(sim.FindMarkedChip(5), nullptr);
  EXPECT_EQ(sim.FindMarkedCell(5), nullptr);
}

TEST(BoardNatives, WaitInsideOfTicks) {
  ScriptedBoard scripted("r .");
  M3Sim& sim = scripted.board.Start();
  // Counts the ticks until the body is through: input is blocked first, and the last statement
  // added to the body releases it. If that does not happen within 49 ticks, the block is taken
  // back here and the answer is 0, so 0 means failed or still waiting.
  const auto ticks_of = [&](Body body) {
    sim.BlockInput(true);
    body.push_back(Call("M3BlockInput", m3, false));
    scripted.Task(std::move(body));
    for (int tick = 1; tick < 50; ++tick) {
      scripted.board.Tick();
      if (sim.block_input == 0) return tick;
    }
    sim.BlockInput(false);
    return 0;
  };
  // 500 is 10 ticks, and the release comes in the tick after them; a wait of 0 is through in the
  // first tick.
  EXPECT_EQ(ticks_of({Call("M3WaitFixed", m3, 0, 500)}), 11);
  EXPECT_EQ(ticks_of({Call("M3WaitFixed", m3, 0, 0)}), 1);
  EXPECT_EQ(ticks_of({Call("M3WaitIdleState", m3)}), 2);
  EXPECT_EQ(ticks_of({Call("M3WaitCellNotEmpty", m3, Pos(0, 0))}), 1);
  EXPECT_EQ(ticks_of({Call("M3WaitCellNotEmpty", m3, Pos(5, 5))}), 0) << "a place without a cell fails";
  // Nobody has set mark 8, so this task is still waiting when ticks_of gives up and brings the
  // block count back to 0.
  EXPECT_EQ(ticks_of({Call("M3WaitMarkedCell", m3, 8)}), 0);
  // Now the waiting task finds its mark and runs its own release, which takes the count from 0 to
  // -1.
  sim.field->cells.At({0, 0})->AddMark(8);
  scripted.board.Tick();
  EXPECT_EQ(sim.block_input, -1) << "the wait ends in the tick that finds the mark";
}

TEST(BoardNatives, SwapWithTheGloveWhatReplacesABurstChipAtOnce) {
  // The plus belongs to the cell and lets new pieces in, so it stays on the left when pieces
  // change places. With it a green chip has filled the cell before the glove acts, and the swap
  // gives b+ g. Without it the cell is empty at that moment, nothing is swapped, and the green
  // chip placed later stays where it is: g b.
  for (const auto& [before, after] : {std::pair("r+ b", "b+ g"), std::pair("r b", "g b")}) {
    ScriptedBoard scripted(before);
    scripted.board.spawns = "g";
    M3Sim& sim = scripted.board.Start();
    // The glove waits a little, so that it acts after the hit on the left chip and not before it.
    scripted.Task({Call("M3WaitFixed", m3, 0, 100), Set(a, New("M3Action")), SetMember(a, "M3Action.pos", Pos(0, 0)),
                   SetMember(a, "M3Action.pos2", Pos(1, 0)), Call("M3BoosterUsingGlove", m3, a)});
    sim.DamageAt({0, 0}, M3DamageType::BOMB_DIRECT);
    sim.BlockInput(true);  // the player has opened a window since then
    scripted.board.Tick(50);
    // Needed only for the board without a source of new pieces; in the other case the cell is
    // filled by now.
    if (!scripted.board.At({0, 0}))
      scripted.Run({Call("M3ReplaceAt", m3, Pos(0, 0), Call("M3NewChip", m3, Id(M3Chips::green)))});
    scripted.board.Tick(50);
    EXPECT_EQ(scripted.board.Picture(), Drawn(after));
  }
}

TEST(BoardNatives, SwapNothingThatAMatchIsWaitingFor) {
  // Two ways for a script to swap the same two cells, (1, 0) and (1, 1): the glove, and the wait
  // with a plain swap that the cat uses.
  const std::vector<Stmt> glove = {Set(a, New("M3Action")), SetMember(a, "M3Action.pos", Pos(1, 0)),
                                   SetMember(a, "M3Action.pos2", Pos(1, 1)), Call("M3BoosterUsingGlove", m3, a)},
                          cat = {Call("M3WaitIdleCell", m3, Pos(1, 0)),
                                 Call("M3SwapNoMatch", m3, Pos(1, 0), Pos(1, 1))};
  for (const std::vector<Stmt>& swap : {glove, cat}) {
    ScriptedBoard scripted("r r b\n g y r");
    M3Sim& sim = scripted.board.Start();
    scripted.board.TickUntilIdle();
    // While the first red chip is still landing, the row cannot burst yet; that opens the gap into
    // which the script's swap falls.
    scripted.board.At({0, 0})->landing_sequence_ticks = 5;
    // The player's swap brings the third red chip up and completes the top row, with the blue one
    // going down.
    EXPECT_TRUE(sim.TrySwap({2, 0}, {2, 1}));
    scripted.Task(swap);
    scripted.board.Tick(50);
    // The three reds are gone and the yellow chip is still below: had the script's swap gone
    // through, it would have pulled the middle red out of the match.
    EXPECT_EQ(scripted.board.Picture(), Drawn(". . .\n g y b"));
  }
}

TEST(BoardNatives, TryThingsOutWithACopyOfChance) {
  ScriptedBoard scripted("r g b");
  M3Sim& sim = scripted.board.Start();
  const auto original = sim.rand;
  const std::uint32_t before = original->hash_sum();
  // Two draws lie between the copy and its return. Giving Nil back afterwards must do no harm
  // either.
  scripted.Run({Set(rnd, Call("M3RandClone", m3)), Call("M3RandRange", m3, 0, 10), Call("M3RandRange", m3, 0, 10),
                Call("M3RandSetOriginalFromClone", m3, rnd), Call("M3RandSetOriginalFromClone", m3, Nil)});
  // Both are compared, the generator object itself and its state, so neither an exchanged object
  // nor a draw that was kept would go unnoticed.
  EXPECT_EQ(sim.rand, original);
  EXPECT_EQ(original->hash_sum(), before);
}

TEST(BoardNatives, RememberPassagesThroughPortals) {
  ScriptedBoard scripted(R"(
    r g
    . #
    . b)");
  for (const auto& [kind, pos, side] : {std::tuple(M3Portals::entrance, M3Pos(0, 2), M3Dir::DOWN),
                                        std::tuple(M3Portals::exit, M3Pos(1, 2), M3Dir::UP)}) {
    // The reference is used only within its own pass, because the next emplace_back may move the
    // portals in memory.
    M3ConfLevelPortal& portal = scripted.board.Field().portals.emplace_back();
    portal.type = kind;
    portal.pos = pos;
    portal.side = side;
  }
  // The link is added once both portals are in the list, and leads from the entrance, the first of
  // them, to the exit.
  M3ConfPortalLink& link = scripted.board.Field().portals[0].link.emplace_back();
  link.pos = M3Pos(1, 2);
  link.side = M3Dir::UP;
  M3Sim& sim = scripted.board.Start();
  // The passages are recorded in the blackboard, so one has to be in place before any of the
  // portal calls.
  sim.blackboard = std::make_unique<M3Blackboard>(sim);
  M3Portal* entrance = sim.field->portals.At(M3Dir::DOWN, {0, 2});
  M3Chip* red = scripted.board.At({0, 0});
  ASSERT_TRUE(entrance && entrance->link_out);
  auto& blackboard = dynamic_cast<M3Blackboard&>(*sim.blackboard);
  const Var portal("portal");
  // Wrapped in a module so that the portal, which is found in C++, can be handed in as an
  // argument. The function "block" returns true only because the caller reads a truth value from
  // each of them.
  scripted.scripts.Add(
      {Module("portals")
           .Function("repeated", {m3, portal, chip},
                     {Return(Call("M3TryRepeatedPassageThroughPortal", m3, portal, chip))})
           .Function("teleport", {m3, portal, chip}, {Return(Call("M3PortalTeleport", m3, portal, chip))})
           .Function("block", {m3, portal, chip},
                     {Call("M3BlockCheckRepeatedPassageThroughPortal", m3, portal), Return(true)})});
  const auto call = [&](const char* function) {
    return scripted.scripts
        .Call("portals", function, {DynVal::NewObj(&sim), DynVal::NewObj(entrance), DynVal::NewObj(red)})
        ->bval();
  };
  // A blue chip stands at (1, 2), where the exit is, so the red one cannot come through.
  EXPECT_FALSE(call("teleport")) << "the exit is taken";
  EXPECT_FALSE(call("repeated"));
  // Passages are recorded for the exit that the entrance leads to, not for the entrance itself;
  // after the same chip has gone through twice it counts as repeated.
  blackboard.SavePassageThroughPortal(*entrance->link_out, *red);
  blackboard.SavePassageThroughPortal(*entrance->link_out, *red);
  EXPECT_TRUE(call("repeated"));
  // From here on the same question is answered with false, though the chip and the portal are the
  // same.
  call("block");
  EXPECT_FALSE(call("repeated"));
}

TEST(BoardNatives, FireGoalEventsWithTheirObject) {
  ScriptedBoard scripted("r g");
  M3Sim& sim = scripted.board.Start();
  sim.field->zone->goals.Declare(M3GoalType::REMOVE, KindOf(M3Chips::red), 5, 1);
  // The goal is declared on a board that already runs, so the tracking is started after it.
  sim.field->StartTrackingGoals();
  M3ICellObject* found = nullptr;
  sim.OnChangeGoal.Add([&](M3Goals::Goal*, M3Pos, M3GoalAnimType, M3ICellObject* obj, M3Barrier*) { found = obj; });
  scripted.Run({Call("M3FireGoalEvent", m3, M3GoalType::REMOVE, Id(M3Chips::red), Pos(0, 0), M3GoalAnimType::SIMPLE)});
  // The script gives only a position; the listener must receive the very chip that stands there,
  // and the goal counts one piece.
  EXPECT_EQ(found, scripted.board.At({0, 0}));
  EXPECT_EQ(sim.field->zone->goals.Find(M3GoalType::REMOVE, KindOf(M3Chips::red))->collected_num, 1);
  EXPECT_TRUE(scripted.Run({Return(Call("M3GoalExists", m3, Id(M3Chips::red)))})->bval());
  EXPECT_EQ(scripted.Number(Call("M3GetMoneyForGoals", m3)), 0);
}

TEST(BoardNatives, SpreadFoamWhereTheLevelWantsItFirst) {
  ScriptedBoard scripted(R"(
    r g b
    g b r)");
  // Cells are numbered row by row: 4 is the middle of the second row, (1, 1), so (2, 1) is right
  // beside it.
  scripted.board.Field().cells[4].chip = M3Chips::foam;
  scripted.board.conf.Add<M3ConfChip>(M3Chips::foam).handled_damage =
      scripted.board.conf.Chip(M3Chips::red).handled_damage;
  // Foam can only go where the chip may be replaced, so each colour on the board is made
  // replaceable.
  for (M3Chips colour : {M3Chips::red, M3Chips::green, M3Chips::blue})
    scripted.board.conf.Chip(colour).can_be_replaced = true;
  M3Sim& sim = scripted.board.Start();
  sim.blackboard = std::make_unique<M3Blackboard>(sim);
  auto& blackboard = dynamic_cast<M3Blackboard&>(*sim.blackboard);
  blackboard.SetDefaultFoamTarget({2, 1});
  const auto target = [&] {
    return PosText(scripted.Run({SetAll({found, a}, Call("M3FindFoamSpreadPos", m3)), Return(a)}));
  };
  EXPECT_EQ(target(), M3Pos(2, 1).ToString());
  // The wish of the level is used up by the search that followed it.
  EXPECT_TRUE(blackboard.GetDefaultFoamTarget().is_none());
  blackboard.SetDefaultFoamTarget({0, 0});
  // Called for what it does to the stored target, not for its answer: (0, 0) touches the foam only
  // at a corner, so the wish is not met and has to stay.
  target();
  EXPECT_EQ(blackboard.GetDefaultFoamTarget(), M3Pos(0, 0)) << "no foam is beside it";
}

// In another zone nobody could take it away, and a goal for all honey would stay open.
TEST(BoardNatives, SpreadHoneyOnlyInTheZoneThatIsPlayed) {
  ScriptedBoard scripted("r g b");
  scripted.board.conf.Add<M3ConfBlocker>(M3ChipsBlocker::honey).max_life = 1;
  scripted.board.conf.Chip(M3Chips::green).spred_invaders = true;
  M3ConfLevelField& field = scripted.board.Field();
  // The honey sits in the middle, with one neighbour on each side.
  field.cells[1].chip_blocker = M3ChipsBlocker::honey;
  // The zone is copied and then both are cut: the first keeps the columns 0 and 1, the second gets
  // column 2. The blue chip beside the honey thus lies outside the zone that is played.
  field.zones.push_back(field.zones.front());
  field.zones.front().width = 2;
  field.zones.back().pos.x = 2;
  field.zones.back().width = 1;
  scripted.board.Start();
  const auto target = [&] {
    return PosText(scripted.Run({SetAll({found, a, b}, Call("M3FindHoneySpreadPos", m3)), Return(a)}));
  };
  // Asked ten times, as a single right answer might be luck.
  for (int i = 0; i < 10; ++i) EXPECT_EQ(target(), M3Pos(0, 0).ToString());
}

// Waves

std::string EventsText(const M3DamageChannel& events) {
  // Writes type and position of each event in the order of the channel, with a space after each,
  // so that a whole run can be compared as one text.
  std::string text;
  for (const M3DamageEvent& event : events)
    text += std::string(TableOf(event.type).find(std::int32_t(event.type))->name) + event.pos.ToString() + " ";
  return text;
}

TEST(DamageWaves, RunOverADrawnPattern) {
  ScriptedBoard scripted(R"(
    X5 X5 X5 X5
    X5 X5 X5 X5
    X5 X5 X5 X5)");
  M3Sim& sim = scripted.board.Start();
  // The wave's pattern is drawn to the right of the centre, and hits to the left of it.
  scripted.Task({Set(chan, New("M3DamageChannel")),
                 Call("M3DamageWave", m3, Pos(2, 1), List({"x12", "1.."}), M3DamageType::BOMB_DIRECT, chan)});
  // One digit for each cell, row by row, with the life it has lost so far.
  const auto hits = [&] {
    std::string text;
    for (const M3Cell& cell : sim.field->all_cells()) text += std::to_string(5 - cell.chip->life);
    return text;
  };
  scripted.board.Tick();
  // The first tick hits the centre and both places of step 1, which are (1, 1) and (2, 0).
  EXPECT_EQ(hits(),
            "0010"
            "0110"
            "0000");
  EXPECT_TRUE(sim.HasAnyMark({0, 1})) << "what comes next is reserved";
  scripted.board.Tick();
  // Step 2 adds (0, 1) and nothing else; the cells hit before do not lose a second life.
  EXPECT_EQ(hits(),
            "0010"
            "1110"
            "0000");
  // The reservation ends with the hit.
  EXPECT_FALSE(sim.HasAnyMark({0, 1}));
}

TEST(DamageWaves, RunInALine) {
  const struct {
    const char* picture;
    int speed;
    // At speed 0 the whole row is cleared together with the cell where the line begins; at 50 the
    // piece there stays and the four behind it go.
    const char* after;
  } cases[] = {{"r g b r g", 0, ". . . . ."}, {"r g b r g", 50, "r . . . ."}};
  for (const auto& c : cases) {
    ScriptedBoard scripted(c.picture);
    scripted.board.Start();
    scripted.Task({Set(chan, New("M3DamageChannel")),
                   Call("M3DamageLineWave", m3, Pos(0, 0), M3DamageType::BOMB_DIRECT, chan, M3Dir::RIGHT, 3, c.speed)});
    scripted.board.TickUntilIdle();
    EXPECT_EQ(scripted.board.Picture(), Drawn(c.after)) << c.speed;
  }
}

TEST(DamageWaves, TellTheViewWhatALineHits) {
  ScriptedBoard scripted("r g");
  scripted.board.Start();
  // Made here and handed to the script, so that it can be read afterwards; it must outlive the
  // task that writes to it.
  M3DamageChannel events;
  const auto line = [&](const Expr& from) {
    return Call("M3DamageLineWave", m3, from, M3DamageType::BOMB_DIRECT, chan, M3Dir::RIGHT, 3);
  };
  const Expr beside_the_board = Pos(0, -1);
  // The lines run inside a task of the board, since they take several ticks. The first starts
  // beside the board, the second at the left chip.
  scripted.scripts.Add({Module("line").Function(
      "main", {m3, chan}, {CallOn(m3, "M3Sim.AddTask", Lambda({}, {line(beside_the_board), line(Pos(0, 0))}))})});
  scripted.scripts.Call("line", "main", {DynVal::NewObj(scripted.board.m3.get()), DynVal::NewObj(&events)});
  scripted.board.Tick(10);
  const std::string at0 = M3Pos(0, 0).ToString(), at1 = M3Pos(1, 0).ToString();
  // Each HorizontalDamage is followed by HighlightCell for the same place. The left cell has this
  // pair twice, and the right one is announced by CreateWave before its own pair comes.
  EXPECT_EQ(EventsText(events), "HorizontalDamage" + at0 + " HighlightCell" + at0 + " CreateWave" + at1 +
                                    " HorizontalDamage" + at0 + " HighlightCell" + at0 + " HorizontalDamage" + at1 +
                                    " HighlightCell" + at1 + " ");
}

TEST(DamageWaves, FindTheEndsOfALine) {
  ScriptedBoard scripted(R"(
    r g b
    g b r)");
  scripted.board.Start();
  const struct {
    M3Dir dir;
    // The line is taken through (1, 1) over its full length: going right it runs from (0, 1) to
    // (2, 1), and the opposite direction exchanges the ends.
    M3Pos first, last;
  } cases[] = {{M3Dir::RIGHT, {0, 1}, {2, 1}},
               {M3Dir::LEFT, {2, 1}, {0, 1}},
               {M3Dir::DOWN, {1, 0}, {1, 1}},
               {M3Dir::UP, {1, 1}, {1, 0}}};
  for (const auto& c : cases) {
    const auto end = [&](const Var& which) {
      return PosText(
          scripted.Run({SetAll({a, b}, Call("M3DamageLineWaveBorders", m3, Pos(1, 1), c.dir)), Return(which)}));
    };
    EXPECT_EQ(end(a), c.first.ToString());
    EXPECT_EQ(end(b), c.last.ToString());
  }
}

// Rainbows

TEST(Rainbows, TakeTheColourTheyAreSwappedWith) {
  ScriptedBoard scripted(R"(
    O r g
    r g b)");
  M3Sim& sim = scripted.board.Start();
  const std::uint32_t before = sim.rand->hash_sum();
  const ScriptValue chips =
      scripted.Run({Set(a, New("M3Action")), SetMember(a, "M3Action.type", M3ActionType::SWAP_BOMB2REG),
                    SetMember(a, "M3Action.chip", Call("M3GetChip", m3, Pos(0, 0))),
                    SetMember(a, "M3Action.chip2", Call("M3GetChip", m3, Pos(1, 0))),
                    Return(Call("M3RainbowSelectChips", m3, Call("M3RainbowGetChipTypeByAction", m3, a)))});
  // A changed state shows that the generator was used.
  EXPECT_NE(sim.rand->hash_sum(), before) << "two chips are mixed with one draw";
  const auto& list = *chips->obj().Get<DynValList>();
  ASSERT_EQ(list.Count(), 2);
  // This order is the outcome of that draw from the board's starting state, so further draws
  // before it could turn it round.
  EXPECT_EQ(list[0]->obj().Get<M3Chip>(), scripted.board.At({0, 1}));
  EXPECT_EQ(list[1]->obj().Get<M3Chip>(), scripted.board.At({1, 0}));
  // Chosen chips are activated at once, others are left alone.
  EXPECT_TRUE(scripted.board.At({1, 0})->is_activated);
  EXPECT_FALSE(scripted.board.At({2, 0})->is_activated);
}

TEST(Rainbows, ReplaceAFallingChipAndNotTheOneBehindIt) {
  ScriptedBoard scripted(R"(
    g
    r
    .)");
  scripted.board.Start();
  scripted.board.Tick();
  // A falling chip already belongs to the cell it is falling to. Without this state the
  // replacement below would not meet the case in question.
  ASSERT_TRUE(scripted.board.At({0, 2}) && scripted.board.At({0, 2})->is_falling());
  // The chip is handed over as an object, and it alone may change, although the green one is
  // coming down right behind it.
  scripted.Run({Call("M3RainbowReplaceChip", m3, Call("M3GetChip", m3, Pos(0, 2)), Id(M3Chips::bbomb), 0)});
  scripted.board.Tick(20);
  // The bomb ends at the bottom in place of the red chip, with the green one untouched above it.
  EXPECT_EQ(scripted.board.Picture(), Drawn(R"(
    .
    g
    B)"));
}

// Rockets

M3Pos RocketTarget(ScriptedBoard& scripted) {
  // Rockets use mark 9 here. A caller that asks again has to remove it first, or the search could
  // find the old cell.
  scripted.Run({Call("M3FindAndMarkTargetRocket", m3, 9, Pos(0, 0))});
  const M3Cell* cell = scripted.board.m3->FindMarkedCell(9);
  return cell ? cell->pos : M3Pos::None;
}

void AskFor(ScriptedBoard& scripted, M3GoalType type, std::uint32_t id, int priority = 1) {
  M3Goals& goals = scripted.board.m3->field->zone->goals;
  // Goals are added to the zone of the running field, so this works only after Start; each asks
  // for 5 pieces.
  goals.Declare(type, id, 5, priority);
}

TEST(Rockets, ServeTheMostUrgentGoal) {
  ScriptedBoard scripted(R"(
    r g b
    g b r
    y g b)");
  scripted.board.Start();
  AskFor(scripted, M3GoalType::REMOVE, KindOf(M3Chips::blue), 1);
  AskFor(scripted, M3GoalType::REMOVE, KindOf(M3Chips::yellow), 5);
  // The larger number is the more urgent: the only yellow chip, at (0, 2), goes before all the
  // blue ones.
  EXPECT_EQ(RocketTarget(scripted), M3Pos(0, 2));
  scripted.board.m3->field->cells.At({0, 2})->RemoveMark(9);
  scripted.board.m3->field->cells.At({0, 2})->AddMark(1);  // another rocket is on its way there
  const M3Pos next = RocketTarget(scripted);
  // With the yellow chip reserved the blue goal is next. Several blue chips would do, so the
  // colour is checked and not the place.
  EXPECT_EQ(scripted.board.At(next)->type(), KindOf(M3Chips::blue));
}

TEST(Rockets, ClearTheWayOfKeys) {
  ScriptedBoard scripted(R"(
    X K X
    b X b
    X g X)");
  M3ConfPortal& portal = scripted.board.conf.Add<M3ConfPortal>(M3Portals::for_keys);
  portal.accepted_chip = KindOf(M3Chips::key);
  // The way out for keys is at the bottom of the middle column. The key stands at its top, so of
  // the five boxes only the one at (1, 1) is between them.
  M3ConfLevelPortal& exit = scripted.board.Field().portals.emplace_back();
  exit.type = M3Portals::for_keys;
  exit.pos = M3Pos(1, 2);
  exit.side = M3Dir::DOWN;
  scripted.board.Start();
  AskFor(scripted, M3GoalType::REMOVE, KindOf(M3Chips::key));
  for (int rocket = 0; rocket < 10; ++rocket) {  // any box would do by chance
    ASSERT_EQ(RocketTarget(scripted), M3Pos(1, 1));
    scripted.board.m3->field->cells.At({1, 1})->RemoveMark(9);
  }
}

TEST(Rockets, PreferObstaclesWithoutAGoal) {
  ScriptedBoard scripted(R"(
    g r g
    r g X
    g r g)");
  scripted.board.Start();
  // No goal is declared here, and still the single box is chosen before any of the plain chips.
  EXPECT_EQ(RocketTarget(scripted), M3Pos(2, 1));
}

TEST(Rockets, GoWhereTheLevelSendsThem) {
  ScriptedBoard scripted(R"(
    g r g
    r g X)");
  M3Sim& sim = scripted.board.Start();
  sim.blackboard = std::make_unique<M3Blackboard>(sim);
  // The first target lies off the board and has to be skipped. The second is a plain chip, so the
  // choice cannot come from the liking for boxes, of which there is one at (2, 1).
  dynamic_cast<M3Blackboard&>(*sim.blackboard).GetDefaultRocketTargets() = {{7, 7}, {1, 0}};
  EXPECT_EQ(RocketTarget(scripted), M3Pos(1, 0));
  // Both entries are gone after one rocket, the one that was skipped as well as the one that was
  // used.
  EXPECT_TRUE(dynamic_cast<M3Blackboard&>(*sim.blackboard).GetDefaultRocketTargets().empty());
}

}  // namespace
}  // namespace game
