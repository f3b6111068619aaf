/*
 * These tests build boards from small drawn levels through M3Creator::CreateM3 and check what the
 * creator wires into them. The fixture keeps one configuration and one set of rules, which a test
 * changes before it creates the board. The board is then driven by swaps, activations, boosters
 * and ticks, and the results are read from its cells and its booster amounts. Letters in a drawing
 * are pieces, and a tilde puts a carpet under one.
 */
#include "match3/sim/setup/creator.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/base/error.h"
#include "match3/sim/rules/boosters.h"
#include "testing/board/game_rules.h"

namespace game {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class Creator : public testing::Test {
 protected:
  std::unique_ptr<M3Sim> Create(DrawnBoard& board, const M3LevelStart& start = {}) {
    return M3Creator::CreateM3(3, conf, board.level, rules, start);
  }

  GameConf conf;
  GameRules rules;
};

TEST_F(Creator, RefusesALevelThatContradictsItself) {
  struct Case {
    std::function<void(M3ConfLevelField&)> spoil;
    const char* error;
  };
  for (const Case& c : {
           // Cell 4 of the three by three board is the middle one, x:1,y:1. Only its x is moved,
           // so the error has to name x:7,y:1.
           Case{[](auto& field) { field.cells[4].pos.x = 7; }, "x:7,y:1"},
           Case{[](auto& field) { field.zones.clear(); }, "zone"},
       }) {
    DrawnBoard board("r g b\ng b r\nb r g");
    c.spoil(board.Field());
    try {
      Create(board);
      ADD_FAILURE() << "accepted: " << c.error;
    } catch (const Error& error) {
      EXPECT_THAT(error.what(), HasSubstr("@m3/levels/drawn"));
      EXPECT_THAT(error.what(), HasSubstr(c.error));
    }
  }
}

// Scripts for one moment run in the order of the configuration's entries, the rules' own last.
class ListeningRules : public GameRules {
 public:
  void OnEvent(const ConfVEXA& script, M3Sim&) override { ran.push_back(script.fn); }
  std::vector<std::uint32_t> ran;
};

TEST_F(Creator, RunsScriptsInTheOrderOfTheirRecords) {
  conf.rules.start_game_script.fn = 103;
  conf.Chip(M3Chips::box).first_tick_script.fn = 102;
  // The box gets its script before the red chip does, yet 101 is expected before 102: the order of
  // the entries counts, not the order of these assignments.
  conf.Chip(M3Chips::red).first_tick_script.fn = 101;
  conf.Chip(M3Chips::green).precalc_goals_script.fn = 100;
  ListeningRules listening;
  DrawnBoard board("r g b\ng b r\nb r g");
  auto m3 = M3Creator::CreateM3(3, conf, board.level, listening, {});
  // The goals are precalculated while the board is being created, so 100 has run before any tick.
  EXPECT_THAT(listening.ran, ElementsAre(100));
  m3->Tick();
  // The tick may run more scripts than the test is about. The list is cut to four at most and
  // never grows.
  listening.ran.resize(std::min<std::size_t>(listening.ran.size(), 4));
  EXPECT_THAT(listening.ran, ElementsAre(100, 101, 102, 103));
}

TEST_F(Creator, ChargesStartingBoostersWhenATurnBegins) {
  auto& booster = conf.Add<M3ConfBooster>(77);
  booster.use_type = M3BoosterUseType::Starting;
  booster.using_script.fn = std::uint32_t(GameScript::Shakes);
  conf.rules.start_boosters = {77};
  DrawnBoard board("r g r r\ng r y b\nb c g c");
  auto m3 = Create(board);
  EXPECT_TRUE(m3->TryApplyBooster(77, M3Pos::None, M3Pos::None));
  // Applying the booster only notes the charge. The 99 come from the stand-by inventory, as the
  // start brings none, and the new turn takes one away.
  EXPECT_EQ(m3->boosters->Find(77).amount, 99);
  m3->CheckUserTurn();
  EXPECT_EQ(m3->boosters->Find(77).amount, 98);
  EXPECT_FALSE(m3->TryApplyBooster(77, M3Pos::None, M3Pos::None));
}

TEST_F(Creator, LaysCarpetWhereAMatchOrABombOnCarpetReaches) {
  DrawnBoard board(R"(
      r~ g r b c
      g  r y c b
      b  c g y g)");
  auto m3 = Create(board);
  ASSERT_TRUE(m3->TrySwap({1, 0}, {1, 1}));
  m3->Tick();
  // The swap makes the top row r r r b c. The carpet under x 0 spreads over the match, so x 0 to 2
  // are covered and 3 and 4 stay bare.
  for (std::int32_t x = 0; x < 5; ++x) EXPECT_EQ(m3->IsEmptyMat({x, 0}), x > 2) << x;

  DrawnBoard bomb("r g b\nb H~ g\ng b r");
  auto blown = Create(bomb);
  ASSERT_TRUE(blown->TryActivateAt({1, 1}));
  for (int i = 0; i < 3; ++i) blown->Tick();  // the bomb works on as a task of the board
  for (std::int32_t x = 0; x < 3; ++x) {
    EXPECT_FALSE(blown->IsEmptyMat({x, 1})) << x;
    EXPECT_TRUE(blown->IsEmptyMat({x, 0})) << x;
  }
}

TEST_F(Creator, RefusesTheSameComboTwice) {
  conf.rules.combos.push_back(conf.rules.combos.front());
  // The copy names the same two chips in reverse order, which still counts as the same combo.
  std::swap(conf.rules.combos.back().chip1, conf.rules.combos.back().chip2);
  DrawnBoard board("r g b");
  EXPECT_THROW(Create(board), std::exception);
}

}  // namespace
}  // namespace game
