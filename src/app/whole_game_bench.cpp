// These are the limits that the game keeps with every feature at work. The rig's frames follow each other at once, so
// all time is the program's own.
#include <malloc.h>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <memory>

#include "common/g.h"
#include "common/side_activities.h"
#include "engine/base/task.h"
#include "engine/device/preferences.h"
#include "engine/device/program.h"
#include "engine/device/stage.h"
#include "engine/scene/scene.h"
#include "testing/game/played_game.h"
#include "testing/game/random_player.h"
#include "testing/game/with_everything.h"
#include "testing/resident_memory.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

std::shared_ptr<PlayedGame> PlayWithEverything() {
  GameState state = WithEverything(41);
  state.tasks_done = GameState::WHOLE_STORY;
  state.has_offers = true;
  const auto game = std::make_shared<PlayedGame>(state);
  game->ComeHome();
  return game;
}

double SecondsOf(const std::function<void()>& work) {
  const auto began = std::chrono::steady_clock::now();
  work();
  return std::chrono::duration<double>(std::chrono::steady_clock::now() - began).count();
}

// LongestHoldUp measures the longest time for which the main thread is held up between two frames, from the request
// until the files are written.
double LongestHoldUp(PlayedGame& game) {
  game.inventory().Add(EnumStock::MONEY, 1);
  Preferences::Get().SetInt("money", std::int32_t(game.Has(EnumStock::MONEY)));  // a sync changes them, too
  double longest = SecondsOf([] { G::self->SaveStateAsync().Forget(); });
  for (int frame = 0; frame < 10; ++frame) {
    FinishWorkers();
    longest = std::max(longest, SecondsOf([&] { game.scenes.Step(Harness::FRAME); }));
  }
  return longest;
}

const Bench idling("everything: a frame in the house", [](Bench& bench) {
  const auto game = PlayWithEverything();
  bench.ours([game] { game->Step(Harness::FRAME); });
  bench.against("the limit of 1 ms", 0.001);
});

// What runs beside the story is asked every frame, each behind its fence.
const Bench asking("everything: what runs beside the story, in a frame", [](Bench& bench) {
  const auto game = PlayWithEverything();
  bench.ours([game] { G::self->side_activities->Check(Scenes::Get().clock.real_time, false); });
  bench.against("without fences", [game] {
    for (const auto& activity : G::self->side_activities->Entries())
      if (activity->check) activity->check({activity, Scenes::Get().clock.real_time, false});
  });
  bench.against("the limit of 10 us", 0.000'01);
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

// Memory grows while the player sees one place after the other, and then stays. The name puts this before most others,
// whose memory would count, too.
const Bench remembering("after minutes of play: memory", [](Bench&) {
  malloc_trim(0);
  RunOnScreen({.headless = true}, [] {
    const auto game = PlayWithEverything();
    game->ExpectError("");
    RandomPlayer player(*game, 1);
    constexpr int FRAMES = 5 * 3600;
    int frame = 0, most = 0;
    while (frame < FRAMES) {
      game->scenes.draw = [&] {  // until the game starts anew
        if (++frame % 4 == 0) Stage::Get().Draw();
      };
      player.PlayForADay();
      most = std::max(most, ResidentMemory());
    }
    std::printf("after minutes of play: memory                    %3d MB   the limit 300 MB\n", most);
    return true;
  });
});

}  // namespace
}  // namespace game
