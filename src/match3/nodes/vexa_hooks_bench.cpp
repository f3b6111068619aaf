// The packed levels with their scripts, against the pace they must keep: 2,000 times faster than the player sees them.
#include <memory>
#include <vector>

#include "match3/sim/replay/replay.h"
#include "testing/board/hint_player.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

Bench scripted_levels("board: a game of every level, with the scripts", [](Bench& bench) {
  constexpr double TICK = 0.05;
  const auto packed = std::make_shared<PackedLevels>();
  std::vector<std::pair<const M3ConfLevel*, M3ReplayInfo>> games;
  double played_seconds = 0;
  for (const M3ConfLevel* level : packed->MainSequence()) {
    const auto m3 = packed->NewBoard(*level, 1);
    HintPlayer player(*m3, HintPlayer::Style::BestHint);
    player.Play();
    games.emplace_back(level, player.recorder.GetReplayInfo());
    played_seconds += double(m3->tick_num()) * TICK;
  }
  bench.ours([packed, games] {
    for (const auto& [level, record] : games) {
      const auto m3 = packed->NewBoard(*level, 1);
      for (M3Replay replay(*m3, record); replay.Tick();) {
      }
    }
  });
  bench.against("2,000 times the player's pace", played_seconds / 2000);
});

}  // namespace
}  // namespace game
