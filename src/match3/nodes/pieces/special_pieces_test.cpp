// Scripts of pieces with ways of their own, and of the way that chips take.
#include "match3/sim/board/blackboard.h"
#include "match3/sim/setup/creator.h"
#include "match3/sim/spawning/multi_type_spawner.h"
#include "match3/sim/spawning/spawn_assistant.h"
#include "match3/sim/specifics/specifics.h"
#include "testing/board/board_script.h"
#include "testing/board/game_rules.h"

namespace game {
namespace {

using namespace vexa;

const Var& m3 = ScriptedBoard::m3;
const Var chip("chip");

// The columns from this one on are a zone of their own.
void AddZoneFrom(int column, M3ConfLevelField& field) {
  M3ConfLevelFieldZone& zone = field.zones.emplace_back(field.zones.front());
  zone.pos.x = column;
  zone.width -= column;
  field.zones.front().width = column;
}

TEST(SpecialPieces, LetMiceMoveToTheOnlyFreeHole) {
  ScriptedBoard scripted(R"(
    r g b
    b # r)");
  for (M3Chips kind : {M3Chips::mouse_hole, M3Chips::mouse}) scripted.board.conf.Add<M3ConfChip>(kind).max_life = 1;
  AddZoneFrom(2, scripted.board.Field());
  M3Sim& sim = scripted.board.Start();
  const Var mouse("mouse"), from("from"), to("to");
  for (int x : {0, 1, 2})
    scripted.Run({Call("M3ReplaceAt", m3, Pos(x, 0), Call("M3NewChip", m3, Id(M3Chips::mouse_hole)))});
  M3Chip *hole = scripted.board.At({0, 0}), *free_hole = scripted.board.At({1, 0});
  hole->child = sim.assets->NewChip(KindOf(M3Chips::mouse), 1);
  M3Chip* const moving = hole->child;
  scripted.Run({Set(from, Call("M3GetChip", m3, Pos(0, 0))), Set(mouse, Call("M3MouseHoleGetMouse", from)),
                Set(to, Call("M3MouseHoleFindNewHoleForMouse", m3, from)),
                Call("M3MouseHoleStartMoveMouse", m3, mouse, from, to)});
  EXPECT_EQ(hole->child, nullptr);
  EXPECT_EQ(free_hole->child, moving);
  const Expr moved = Call("M3MouseHoleGetMouse", Call("M3GetChip", m3, Pos(1, 0)));
  EXPECT_TRUE(scripted.Run({Return(Call("M3MouseInMotion", m3, moved))})->bval());

  hole->child = sim.assets->NewChip(KindOf(M3Chips::mouse), 1);
  const Expr next = Call("M3MouseHoleFindNewHoleForMouse", m3, Call("M3GetChip", m3, Pos(1, 0)));
  EXPECT_TRUE(scripted.Run({Return(next == Nil)})->bval()) << "the third hole lies in another zone";
}

// The board's generators bring rings, and so many at most.
class BoardWithRings : public ScriptedBoard {
 public:
  BoardWithRings(std::string_view picture, std::uint32_t most) : ScriptedBoard(picture), most(most) {
    for (M3Chips kind : {M3Chips::ring, M3Chips::box_with_ring}) board.conf.Add<M3ConfChip>(kind).max_life = 2;
  }

  M3Sim& Start() {
    M3Sim& sim = board.Start();
    sim.blackboard = std::make_unique<M3Blackboard>(sim);
    auto spawner =
        std::make_unique<M3MultiTypeSpawner>(matcher, *sim.rand, std::make_shared<M3BaseSpawnAssistant>(), 10);
    M3SpawnerEntry ring;
    ring.obj = {KindOf(M3Chips::ring), 1, 0, 1};
    ring.chance = 1;
    ring.max_to_spawn = most;
    spawner->AddType(ring);
    sim.spawner = std::move(spawner);
    return sim;
  }

 private:
  const std::uint32_t most;
  M3Matcher matcher{true};
};

TEST(SpecialPieces, HideTheRingsThatNoGeneratorBrings) {
  BoardWithRings scripted(R"(
    r+ g+ b+
    g  b  r)",
                          1);
  M3Sim& sim = scripted.Start();
  sim.field->zone->goals.Declare(M3GoalType::REMOVE, KindOf(M3Chips::ring), 3, 1);
  for (int x : {0, 1, 2})
    scripted.Run({Call("M3ReplaceAt", m3, Pos(x, 1), Call("M3NewChip", m3, Id(M3Chips::box_with_ring), 2))});
  const ScriptValue filled = scripted.Run({Return(Call("M3BoxWithRingSetRandomRing", m3))});
  EXPECT_EQ(filled->obj().Get<DynValList>()->Count(), 2) << "the three cells share one ring";
}

TEST(SpecialPieces, HideAllRingsOfAZoneThatOthersMayTakeThemFrom) {
  BoardWithRings scripted(R"(
    r g b+
    g b r)",
                          1);
  AddZoneFrom(2, scripted.board.Field());
  M3Sim& sim = scripted.Start();
  sim.field->zone->goals.Declare(M3GoalType::REMOVE, KindOf(M3Chips::ring), 2, 1);
  for (int x : {0, 1})
    scripted.Run({Call("M3ReplaceAt", m3, Pos(x, 1), Call("M3NewChip", m3, Id(M3Chips::box_with_ring), 2))});
  const ScriptValue filled = scripted.Run({Return(Call("M3BoxWithRingSetRandomRing", m3))});
  EXPECT_EQ(filled->obj().Get<DynValList>()->Count(), 2);
}

TEST(SpecialPieces, BringRingsOutOfPortalsInTheirBoxes) {
  BoardWithRings scripted("r . b", 0);
  M3ConfLevelPortal& exit = scripted.board.Field().portals.emplace_back();
  exit.type = M3Portals::exit;
  exit.pos = M3Pos(1, 0);
  exit.side = M3Dir::UP;
  M3Sim& sim = scripted.Start();
  const Var portal("portal");
  scripted.scripts.Add(
      {Module("portals").Function("spawn", {m3, portal}, {Return(Call("M3TrySpawnChipFromPortal", m3, portal))})});
  M3Portal* const from = sim.field->portals.At(M3Dir::UP, {1, 0});
  ASSERT_TRUE(scripted.scripts.Call("portals", "spawn", {DynVal::NewObj(&sim), DynVal::NewObj(from)})->bval());
  EXPECT_TRUE(M3Specifics::ring.HasRing(scripted.board.At({1, 0})));
}

// The level has lost a field, and the record still counts it.
TEST(SpecialPieces, TieBowsInTheFieldWhereTheyLie) {
  GameConf conf;
  GameRules rules;
  ScriptedBoard scripted("r g b\ng b r\nb r g");
  for (int i : {0, 1}) scripted.board.Field().cells[std::size_t(i)].chip = M3Chips::bowknot;
  M3ConfLevelSpecifics& tie = scripted.board.level.specifics.emplace_back();
  tie.type = M3LevelSpecificsType::BowknotRibbonLink;
  tie.sparams = {1, 0, 0, std::int32_t(M3LinkDirection::RIGHT)};
  scripted.board.m3 = M3Creator::CreateM3(3, conf, scripted.board.level, rules, {});
  const ScriptValue tied = scripted.Run({Return(Call("M3BowknotGetAdjacent", m3, Call("M3GetChip", m3, Pos(0, 0))))});
  EXPECT_EQ(tied->obj().Get<DynValList>()->Count(), 1);
}

TEST(SpecialPieces, HitCompassesFromWhereTheyPoint) {
  ScriptedBoard scripted(R"(
    r g b
    b g r
    r b g)");
  scripted.board.conf.Add<M3ConfChip>(M3Chips::compass).max_life = 2;
  scripted.board.Start();
  scripted.Run({Call("M3ReplaceAt", m3, Pos(1, 1), Call("M3NewChip", m3, Id(M3Chips::compass)))});
  M3Chip& compass = *scripted.board.At({1, 1});
  const auto hits = [&](M3DamageType type) {
    std::string from;
    for (int y : {0, 1, 2})
      for (int x : {0, 1, 2})
        if (scripted
                .Run({Return(
                    Call("M3CompassCanDamageFrom", m3, Call("M3GetChip", m3, Pos(1, 1)), Pos(x, y), double(type)))})
                ->bval())
          from += std::to_string(x) + std::to_string(y) + " ";
    return from;
  };
  compass.life = 1;  // points up
  EXPECT_EQ(hits(M3DamageType::COLLATERAL_MATCH), "10 ");
  EXPECT_EQ(hits(M3DamageType::BOMB_DIRECT), "00 10 20 ");
  compass.life = 2;  // up and down
  EXPECT_EQ(hits(M3DamageType::COLLATERAL_MATCH), "10 12 ");
}

TEST(SpecialPieces, EmptyPaintTraysPotByPot) {
  ScriptedBoard scripted("r g b");
  scripted.board.Start();
  const auto paint = [](M3ChipsPaint colour) { return std::int32_t(colour); };
  Describe(*scripted.board.At({1, 0}), M3LevelSpecificsType::SetSettingsPaintTray,
           {paint(M3ChipsPaint::blue), paint(M3ChipsPaint::red), paint(M3ChipsPaint::blue)});
  const Var colour("colour"), slot("slot");
  const auto hit = [&] {
    return scripted
        .Run({SetAll({colour, slot}, Call("M3PaintTrayDamage", Call("M3GetChip", m3, Pos(1, 0)), Id(M3Chips::blue))),
              If(colour == paint(M3ChipsPaint::blue), {Return(slot)}), Return(-1)})
        ->num();
  };
  EXPECT_EQ(hit(), 1);
  EXPECT_EQ(hit(), 3);
  EXPECT_EQ(hit(), -1);
}

TEST(SpecialPieces, LetUmbrellasActInTurn) {
  ScriptedBoard scripted("r g r r r");
  scripted.board.Start();
  const auto set = [&](int x, int charge, int priority) {
    Describe(*scripted.board.At({x, 0}), M3LevelSpecificsType::SetSettingsUmbrella, {charge, 0, priority});
  };
  set(0, 3, 2);
  set(2, 4, 1);
  set(3, 0, 0);
  const Var charge("charge");
  const auto next = [&] {
    return scripted
        .Run({SetAll({chip, charge}, Call("M3GetFirstPriorityUmbrella", m3, Id(M3Chips::red))),
              Call("M3UmbrellaReduceCharge", m3, chip, 4), Return(charge)})
        ->num();
  };
  EXPECT_EQ(next(), 4);
  EXPECT_EQ(next(), 3) << "the one before it is empty now";
}

// Generators side by side start together; a cell that is fed from above gets nothing from the side.
TEST(GravityFlow, RunsFromTheGenerators) {
  ScriptedBoard scripted(R"(
    r+ g+ b
    y  #  r
    g  r  b)");
  scripted.board.Start();
  const Var cells("cells"), steps("steps");
  const auto list = [&](const Var& wanted) {
    return scripted.Run({SetAll({cells, steps}, Call("M3GetVFXGravityList", m3)), Return(wanted)});
  };
  std::string flow;
  const ScriptValue where = list(cells), when = list(steps);
  const auto &positions = *where->obj().Get<DynValList>(), &ticks = *when->obj().Get<DynValList>();
  for (int i = 0; i < positions.Count(); ++i)
    flow += positions[i]->obj().Unbox<M3Pos>().ToString() + ":" + std::to_string(int(ticks[i]->num())) + " ";
  EXPECT_EQ(flow, "x:0,y:0:0 x:0,y:1:1 x:1,y:2:2 x:0,y:2:2 x:1,y:0:0 ");
}

}  // namespace
}  // namespace game
