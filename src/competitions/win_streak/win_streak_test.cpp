/*
 * Plays whole games through PlayedGame to check how win streaks count, lose, keep and show their
 * wins. The tests press buttons by their paths, win or lose levels, and read the streak from the
 * global hub. After a Restart they look the streak up again instead of using an earlier reference.
 * The last test needs no play: it loads a hub of its own from an empty save.
 */
#include <gmock/gmock.h>

#include "competitions/win_streak/win_streak_hub.h"
#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "engine/canvas/label.h"
#include "match3/mode/start/ui_m3_level_description.h"
#include "match3/session/game_session.h"
#include "match3/view/ui_m3.h"
#include "progression/inventory/limits.h"
#include "save/configs.h"
#include "testing/game/played_game.h"
#include "ui/place.h"

namespace game {
namespace {

using enum EnumWinStreakType;

constexpr const char* PROGRESS =
    "pivot/goals_horizontal_panel_sheep/3hs_backplate/progressbar_anchor/progressbar_anim/progressbar/counter_txt";

// The type's number serves as the streak's id. The hub must have that streak, since the result of
// Find is dereferenced directly.
WinStreakExt& Streak(EnumWinStreakType type) {
  return dynamic_cast<WinStreakExt&>(*G::self->win_streak_hub->Find(std::uint32_t(type)));
}

TEST(WinStreak, StartsLevelsWithMoreFromWinToWin) {
  PlayedGame game({.level = 11, .knows_everything = true, .has_win_streaks = true});
  game.Await<UIWinStreakBee>();
  EXPECT_EQ(Streak(Bee).GetCurStep(), 1u);
  game.Press("green_btn");
  game.Press("pivot/green_btn_anchor/green_btn");
  ASSERT_TRUE(game.StepUntil([] { return UIM3::active != nullptr; }, 30));
  const auto& bonuses = *game.mode().current_game->boosters.bonuses;
  ASSERT_EQ(bonuses.size(), 1u);
  EXPECT_EQ(bonuses[0].proto_id, Configs::ID("@winstreak/rocket"));

  game.WinOnBoard();
  game.ComeHome();
  EXPECT_EQ(Streak(Bee).GetAmountWins(), 2u);

  game.OpenLevel();
  // The bonuses follow the wins: one at the start of the first level, two now that there are 2
  // wins.
  EXPECT_EQ(game.mode().current_game->boosters.bonuses->size(), 2u);
  game.MakeMove();
  game.Restart(100 * game.DAY);  // what is left in the middle is lost
  EXPECT_EQ(Streak(Bee).GetAmountWins(), 0u);
  // The welcome is remembered although the wins are gone, and across the restart too.
  EXPECT_TRUE(Streak(Bee).HasWelcomed());
}

TEST(WinStreak, LeadsFromAVictoryToTheNextLevel) {
  // Level 11 leads to the bee's window and level 27 to the sheep's; the rest of the way is the
  // same for both.
  for (const auto& [level, window] : {std::pair{11, "UIWinStreakBee"}, std::pair{27, "UIWinStreakSheep"}}) {
    PlayedGame game({.level = level, .knows_everything = true, .has_win_streaks = true});
    game.ComeHome();
    game.OpenLevel();
    game.WinOnBoard();
    game.Press("card_layout/card_anchor/card_anim/card01");
    ASSERT_TRUE(game.WaitFor(window)) << game.OpenWindows();
    game.Press("object_anim/green_btn");
    game.EnterLevel();
    EXPECT_FALSE(game.mode().current_game->IsBonusLevel());
  }
}

TEST(WinStreak, CountsStepsAndFallsBackToTheLastOne) {
  PlayedGame game({.level = 27, .knows_everything = true, .has_win_streaks = true});
  game.ComeHome();
  WinStreakExt& sheep = Streak(Sheep);
  // The index is the number of wins and the value the step. Steps 1 to 4 begin at 1, 3, 6 and 9
  // wins, so they take 1, 2, 3 and 3 wins more.
  const std::uint32_t steps[] = {0, 1, 1, 2, 2, 2, 3, 3, 3, 4, 4};
  for (std::size_t wins = 0; wins < std::size(steps); ++wins) EXPECT_EQ(sheep.GetStep(std::int64_t(wins)), steps[wins]);
  EXPECT_FALSE(Streak(Bee).IsAttachable());

  for (int i = 0; i < 3; ++i) game.WinLevel();  // 4 wins, of which the second step keeps 3
  EXPECT_EQ(sheep.GetAmountWins(), 4u);
  game.Press("play_btn");
  auto& start = game.Await<UIM3LevelDescription>();
  // The counter shows steps and not wins: 4 wins are step 2 of 4.
  EXPECT_EQ(start.Part(PROGRESS).As<Label>().text, "2/4");
  const auto* goal = start.Part("pivot/goals_horizontal_panel_sheep/goals")->GetInChildren<Label>();
  EXPECT_TRUE(goal && !goal->text.empty()) << "the level's goals stand beside it";
  game.ComeHome();
  game.LoseLevel();
  // Of the 4 wins the loss leaves 1, which in the table above is where step 1 begins.
  EXPECT_EQ(sheep.GetAmountWins(), 1u);
  EXPECT_GT(sheep.SecondsLeft(G::GetTimeStamp()), 0u);
  game.Restart(3 * game.DAY);
  EXPECT_EQ(Streak(Sheep).SecondsLeft(G::GetTimeStamp()), 0u);
  game.ComeHome();
  Streak(Sheep).TryShowWinStreakMainUI(false);
  ASSERT_TRUE(game.WaitFor("UIWinStreakSheep"));
  // Looking again after a while tells a window that stays from one that closes itself soon after
  // opening.
  game.Step(3);
  EXPECT_TRUE(game.WaitFor("UIWinStreakSheep")) << "a streak that has run out can still be looked at";
}

TEST(WinStreak, GoesOnWhenItIsListedAgain) {
  PlayedGame game({.level = 27, .knows_everything = true, .has_win_streaks = true});
  game.ComeHome();
  for (int i = 0; i < 3; ++i) game.WinLevel();
  // The hook empties the list for the next start, so the hub has no streaks then. Once the hook is
  // removed the streak is listed again, and its 4 wins must have outlasted the time between.
  game.update = [](Configs& configs) { configs.Get<ConfWinStreakList>("@winstreak/all").autoplay_list.clear(); };
  game.Restart(game.DAY);
  EXPECT_TRUE(G::self->win_streak_hub->all.empty());
  game.update = {};
  game.Restart(game.DAY);
  EXPECT_EQ(Streak(Sheep).GetAmountWins(), 4u);
}

TEST(WinStreak, ThatIsListedWithoutARecordIsNone) {
  PlayedGame game({.level = 11});
  G::self->conf->Get<ConfWinStreakList>("@winstreak/all").autoplay_list.push_back(7);
  // The hub is built after the list has changed, because it holds its configuration in a const
  // member set at construction.
  WinStreakHub hub(*G::self->conf, G::GetTimeStamp, *G::self->limits);
  DataGame save;
  hub.Load(save);
  EXPECT_EQ(hub.Find(7), nullptr);
}

}  // namespace
}  // namespace game
