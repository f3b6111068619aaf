#include <gmock/gmock.h>

#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/windows/ui_regatta.h"
#include "competitions/regatta/windows/ui_regatta_start_round.h"
#include "testing/game/played_game.h"
#include "testing/gateway/regatta_service.h"

namespace game {
namespace {

using testing::ElementsAre;
constexpr std::uint32_t TWO_DAYS = 2 * 86'400;

struct RegattaGame : PlayedGame {
  explicit RegattaGame(std::uint32_t seconds = TWO_DAYS)
      : PlayedGame(
            {.level = 24,
             .stock = {{EnumStock::MONEY, 0}},
             .knows_everything = true,
             .with_server = true,
             .before_start = [seconds](PlayedGame& game) { game.gateway.Get<RegattaService>().Hold(seconds); }}) {}

  RegattaService& servers() { return gateway.Get<RegattaService>(); }
  static Regatta& regatta() { return *G::self->regatta_hub->FindAllowed(); }
  static std::uint32_t wins() { return regatta().Data().last_score; }
  void JoinRound() {
    Await<UIRegattaStartRound>();
    Press("green_btn");
    Await<UIRegatta>();
    ComeHome();
  }
  std::vector<std::uint32_t> SentScores() {
    std::vector<std::uint32_t> sent;
    for (const RegattaScoreRecord& record : servers().my_scores) sent.push_back(record.score);
    return sent;
  }
};

TEST(Regatta, IsWonByTheFirstToWinLevelsInARow) {
  RegattaGame game;
  game.JoinRound();
  game.WinLevel();
  EXPECT_EQ(game.wins(), 1u);
  game.LoseLevel();
  EXPECT_EQ(game.wins(), 0u);
  for (int i = 0; i < 3; ++i) game.WinLevel();  // the way back leads through the window, and its reward
  game.ComeHome();
  EXPECT_EQ(game.regatta().GetCurrentStage().id, 2u);
  EXPECT_EQ(game.regatta().Data().place, 1u);
  EXPECT_EQ(game.Has(EnumStock::M3_STAR), 4);
  EXPECT_FALSE(game.servers().group);
}

}  // namespace
}  // namespace game
