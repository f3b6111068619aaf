// Levels that play by scripts alone.
#include "content/scripts/scripts.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <map>

#include "analytics/natives/analytics_natives.h"
#include "match3/nodes/board_natives.h"
#include "match3/nodes/vexa_hooks.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/setup/creator.h"
#include "records/match3/boosters.h"
#include "script/natives/core_natives.h"
#include "testing/board/game_rules.h"
#include "testing/test_scripts.h"

namespace game::content {
namespace {

constexpr std::pair<M3Chips, const char*> BOMBS[] = {{M3Chips::hbomb, "hbomb"},
                                                     {M3Chips::vbomb, "vbomb"},
                                                     {M3Chips::bbomb, "bbomb"},
                                                     {M3Chips::rocket, "rocket"},
                                                     {M3Chips::rainbow, "rainbow"}};

// Records that name these scripts wherever a level can.
class ScriptedConf : public GameConf {
 public:
  ScriptedConf() {
    rules.combos.clear();
    for (auto first = std::begin(BOMBS); first != std::end(BOMBS); ++first) {
      Chip(first->first).bomb_script = ScriptReference("m3/bombs:" + std::string(first->second));
      for (auto second = first; second != std::end(BOMBS); ++second) {
        M3ConfCombo& combo = rules.combos.emplace_back();
        combo.chip1 = KindOf(first->first);
        combo.chip2 = KindOf(second->first);
        combo.script = ScriptReference("m3/combos:" + std::string(first->second) + "_" + second->second);
      }
    }
    rules.complete_field_change_script = {};
    auto& honey = FindAs<M3ConfBlocker>(M3ChipsBlocker::honey);
    honey.first_tick_script = ScriptReference("m3/honey:first_tick");
    honey.new_turn_script = ScriptReference("m3/honey:new_turn");
    honey.after_turn_script = ScriptReference("m3/honey:after_turn");
    Chip(M3Chips::foam).first_tick_script = ScriptReference("m3/foam:first_tick");
    Chip(M3Chips::foam).after_turn_script = ScriptReference("m3/foam:after_turn");
    FindAs<M3ConfBelt>(M3Belts::generic).before_new_turn_script = ScriptReference("m3/belts:move");
    FindAs<M3ConfPortal>(M3Portals::entrance).sink_script = ScriptReference("m3/portals:pass");
    FindAs<M3ConfPortal>(M3Portals::for_keys).sink_script = ScriptReference("m3/portals:take_key");
    FindAs<M3ConfBooster>(Booster(M3BoosterType::Hammer)).using_script = ScriptReference("m3/boosters:hammer");
    FindAs<M3ConfBooster>(Booster(M3BoosterType::Rocket)).using_script = ScriptReference("m3/boosters:rocket");
  }
  static std::uint32_t Booster(M3BoosterType type) { return 1000 + KindOf(type); }
};

// WindowFunctions are only declared, as nobody watches these levels.
const NativeList& WindowFunctions() {
  static const NativeList natives{DeclareOnly("M3UIAddTask", "void", {"ui", "fn"}),
                                  DeclareOnly("M3UISyncDamageChan", "void", {"ui", "chan", "allowed_haptics"}, 1)};
  return natives;
}

class ScriptedLevel {
 public:
  explicit ScriptedLevel(std::string_view picture) : board(picture) {
    scripts.Add(BoardScripts());
    board.level.turns_limit = 1000;
  }

  M3Sim& Start(std::int32_t seed = 1) {
    M3LevelStart start;
    start.quiet_shuffle_at_start = false;
    board.m3 = M3Creator::CreateM3(seed, conf, board.level, hooks, start);
    board.m3->field->StartTrackingGoals();
    board.TickUntilIdle();
    return *board.m3;
  }
  int Count(M3Chips kind) const {
    const auto& cells = board.m3->field->all_cells();
    return int(std::count_if(cells.begin(), cells.end(),
                             [&](const M3Cell& cell) { return cell.chip && cell.chip->type() == KindOf(kind); }));
  }

  TestScripts scripts{&BoardNatives(), &DiagnosticNatives(), &PlayerInfoNatives(), &WindowFunctions()};
  ScriptedConf conf;
  M3VexaHooks hooks{Interpreter::instance(), {}};
  DrawnBoard board;
};

TEST(Scripts, MakeAndSetOffBombs) {
  const struct {
    const char* what;
    const char* before;
    M3Pos from, to;  // the same for a tap
    const char* after;
  } cases[] = {
      {"four in a row make a bomb",
       R"(
        r r g r
        # # r #)",
       {2, 1},
       {2, 0},
       R"(
        . . V .
        # # g #)"},
      {"a row",
       R"(
        X2 X2 X2 X2 X2
        X2 X2 H  X2 X2
        X2 X2 X2 X2 X2)",
       {2, 1},
       {2, 1},
       R"(
        X2 X2 X2 X2 X2
        X  X  .  X  X
        X2 X2 X2 X2 X2)"},
      {"an area",
       R"(
        X2 X2 X2 X2 X2 X2
        X2 X2 X2 X2 X2 X2
        X2 X2 B  X2 X2 X2
        X2 X2 X2 X2 X2 X2)",
       {2, 2},
       {2, 2},
       R"(
        X  X  X  X  X  X2
        X  X  X  X  X  X2
        X  X  .  X  X  X2
        X  X  X  X  X  X2)"},
      {"a colour",
       R"(
        O r X2
        g b X2
        r g r)",
       {0, 0},
       {1, 0},
       R"(
        . . X2
        . . X
        g g b)"},
      {"a cross",
       R"(
        X2 X2 X2 X2
        X2 H  V  X2
        X2 X2 X2 X2)",
       {1, 1},
       {2, 1},
       R"(
        X2 X2 X  X2
        X  .  .  X
        X2 X2 X  X2)"},
      {"everything",
       R"(
        X5 X5 X5
        O  O  X5)",
       {0, 1},
       {1, 1},
       ""},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.what);
    ScriptedLevel level(c.before);
    M3Sim& m3 = level.Start();
    EXPECT_TRUE(c.from == c.to ? m3.TryActivateAt(c.from) : m3.TrySwap(c.from, c.to));
    level.board.TickUntilIdle();
    if (*c.after)
      EXPECT_EQ(level.board.Picture(), Drawn(c.after));
    else
      for (const M3Cell& cell : m3.field->all_cells()) EXPECT_TRUE(!cell.chip || cell.chip->life < 5);
  }
}

TEST(Scripts, FlyRocketsToWhatTheLevelWants) {
  ScriptedLevel level(R"(
    X9 X9 X9 X9 X9
    H  X9 X9 X9 r
    X9 X9 X9 X9 X9)");
  level.board.Field().cells[5].chip = M3Chips::rocket;
  level.board.Field().goals[0].id = KindOf(M3Chips::red);
  M3Sim& m3 = level.Start();
  EXPECT_TRUE(m3.TryActivateAt({0, 1}));
  level.board.Tick(2);
  EXPECT_TRUE(m3.HasAnyMark({4, 1}));
  level.board.TickUntilIdle();
  EXPECT_EQ(level.board.Picture(), Drawn(R"(
    X8 X9 X9 X9 X8
    .  X8 X9 X8 .
    X8 X9 X9 X9 X8)"))
      << "a chip that bursts hits what is beside it";
}

TEST(Scripts, CombineEveryPairOfBombs) {
  for (const auto& [first, first_name] : BOMBS)
    for (const auto& [second, second_name] : BOMBS) {
      SCOPED_TRACE(std::string(first_name) + " and " + second_name);
      ScriptedLevel level(R"(
        r g b y r g b
        g b y r g b y
        b y H V b y r
        y r g b y r g
        r g b y r g b)");
      level.board.Field().cells[16].chip = first;
      level.board.Field().cells[17].chip = second;
      M3Sim& m3 = level.Start();
      ASSERT_TRUE(m3.TrySwap({2, 2}, {3, 2}));
      level.board.TickUntilIdle();
      for (const auto& [kind, name] : BOMBS) EXPECT_EQ(level.Count(kind), 0) << name;
      const std::string picture = level.board.Picture();
      EXPECT_GE(std::count(picture.begin(), picture.end(), '.'), 8) << picture;
    }
}

TEST(Scripts, SpreadHoneyUnlessThePlayerTakesSome) {
  ScriptedLevel level(R"(
    r g b y r
    g b y r g
    b y r g r
    y r g b g)");
  level.board.Field().cells[0].chip_blocker = M3ChipsBlocker::honey;
  level.board.Field().cells[0].chip_blocker_health = 1;
  level.conf.FindAs<M3ConfBlocker>(M3ChipsBlocker::honey).max_life = 1;
  level.conf.Chip(M3Chips::red).spred_invaders = true;
  M3Sim& m3 = level.Start();
  const auto honey = [&] {
    M3CellObjectSpecification spec;
    spec.type = KindOf(M3ChipsBlocker::honey);
    return m3.CountCellObjects(spec);
  };
  EXPECT_EQ(honey(), 1);
  ASSERT_TRUE(m3.TrySwapNoMatch({4, 3}, {4, 2}));
  m3.CheckUserTurn();
  level.board.TickUntilIdle();
  m3.CheckUserTurn();
  level.board.TickUntilIdle();
  EXPECT_GE(honey(), 2);
  for (M3Cell& cell : m3.field->all_cells())
    if (cell.blocker) m3.ForseDestroyBlockerAt(cell.pos);
  level.board.TickUntilIdle();
  EXPECT_EQ(honey(), 0);
}

TEST(Scripts, HitWithAHammer) {
  ScriptedLevel level("X r X2");
  level.conf.Chip(M3Chips::box).handled_damage.front().type = M3DamageType::DESTROY_DIRECT;
  M3Sim& m3 = level.Start();
  EXPECT_TRUE(m3.boosters->TryApply(ScriptedConf::Booster(M3BoosterType::Hammer), {2, 0}, M3Pos::None, 1));
  level.board.TickUntilIdle();
  EXPECT_EQ(level.board.Picture(), Drawn("X r ."));
}

// Whole games, taking the best hint in every turn.
TEST(Scripts, PlayLevels) {
  std::map<std::string, int> made;
  for (std::int32_t seed = 1; seed <= 6; ++seed) {
    SCOPED_TRACE(seed);
    ScriptedLevel level(R"(
      .+ .+ .+ .+ .+ .+ .+ .+
      .  .  .  .  .  .  .  .
      .  .  X2 .  .  X2 .  .
      .  .  .' .  .  .' .  .
      .~ .  .  .  .  .  .  .~
      .  .  .  .s .s .  .  .
      .  .  .  .  .  .  .  .)");
    for (M3Chips colour : {M3Chips::red, M3Chips::green, M3Chips::blue, M3Chips::yellow}) {
      M3ConfLevelSpawnChance& chance = level.board.level.spawn_chances.emplace_back();
      chance.obj.chip = KindOf(colour);
      chance.chance = 1;
    }
    M3Sim& m3 = level.Start(seed);
    M3MatchHinter hinter;
    for (int turn = 0; turn < 25; ++turn) {
      M3Hint best;
      for (const M3Cell& cell : m3.field->all_cells()) {
        M3Hint hint;
        if (hinter.MatchHint(m3, cell.pos, hint) && (!best.IsValid() || hint.weight > best.weight)) best = hint;
      }
      if (!best.IsValid()) break;
      if (best.direction == M3HintDirection::SELF)
        EXPECT_TRUE(m3.TryActivateAt(best.start_pos));
      else
        EXPECT_TRUE(m3.TrySwap(best.start_pos, best.dest_pos()));
      level.board.TickUntilIdle();
      for (const auto& [kind, name] : BOMBS) made[name] += level.Count(kind);
    }
    EXPECT_GE(m3.turns_num(), 10);
  }
  for (const char* bomb : {"hbomb", "vbomb", "bbomb", "rocket"}) EXPECT_GT(made[bomb], 0) << bomb;
}

}  // namespace
}  // namespace game::content
