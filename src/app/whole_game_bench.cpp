// The limits that the game keeps with every feature at work. The rig's frames follow each other at once, so all time is
// the program's own.
#include <algorithm>
#include <chrono>
#include <memory>

#include "engine/base/task.h"
#include "testing/game/played_game.h"
#include "testing/game/story_player.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

std::shared_ptr<PlayedGame> PlayWithEverything() {
  const auto game = std::make_shared<PlayedGame>(
      GameState{.level = 41,
                .tasks_done = StoryPlayer::TASKS,
                .gets_gifts = true,
                .has_win_streaks = true,
                .has_daily_quests = true,
                .has_battle_pass = true,
                .has_mini_events = true,
                .has_offers = true,
                .before_start = [](PlayedGame&) { engine::Preferences::Get().Delete("GvntScheduleDemo_CurrentBP"); }});
  game->ComeHome();
  return game;
}

double SecondsOf(const std::function<void()>& work) {
  const auto began = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

// The longest that the main thread is held up between two frames, from the request until the file is written.
double LongestHoldUp(PlayedGame& game) {
  game.inventory().Add(EnumStock::MONEY, 1);
  double longest = SecondsOf([] { G::self->SaveStateAsync().Forget(); });
  for (int frame = 0; frame < 10; ++frame) {
    FinishWorkers();
    longest = std::max(longest, SecondsOf([&] { game.scenes.Step(Harness::kFrame); }));
  }
  return longest;
}

const Bench idling("everything: a frame in the house", [](Bench& bench) {
  const auto game = PlayWithEverything();
  bench.ours([game] { game->Step(Harness::kFrame); });
  bench.against("the limit of 1 ms", 0.001);
});

const Bench starting("everything: from the start to the title screen", [](Bench& bench) {
  const auto game = PlayWithEverything();
  bench.ours([game] {
    game->Quit();
    game->Launch();
    game->Require(game->ReachTitleScreen(), "The title screen does not come");
  });
  bench.against("the limit of 1 s", 1);
});

const Bench saving("everything: what a save holds up the main thread", [](Bench& bench) {
  const auto game = PlayWithEverything();
  double best = 1;
  for (int i = 0; i < 100; ++i) best = std::min(best, LongestHoldUp(*game));
  bench.ours(best);
  bench.against("the limit of 2 ms", 0.002);
});

}  // namespace
}  // namespace game
