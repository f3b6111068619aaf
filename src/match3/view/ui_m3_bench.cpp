// A full board on the screen, beside its drawing: the frames of a busy level, and how long one takes to open.
#include <malloc.h>

#include <algorithm>
#include <memory>
#include <string>

#include "engine/base/error.h"
#include "match3/sim/replay/smart_recorder.h"
#include "match3/sim/rules/match_hinter.h"
#include "testing/board/hint_player.h"
#include "testing/board/shown_level.h"
#include "tools/bench/bench.h"
#include "ui/motion/vfx.h"
#include "ui/sound/sound.h"

namespace game {
namespace {

constexpr int FRAMES = 3000;
constexpr int ROUNDS = 5;

std::string FullBoard() {
  std::string board;
  for (int y = 0; y < 9; ++y, board += '\n')
    for (int x = 0; x < 9; ++x)
      board += std::string(" ") + "rgbycp"[(x + 2 * y + (x + y) / 4) % 6] + (y == 0 ? "+" : "");
  return board;
}

// Takes the best move as soon as the board rests.
void MoveOn(UIM3& ui) {
  M3Hint hint, best;
  M3MatchHinter hinter;
  for (auto it = ui.m3->GetActiveZoneCellsIterator(); it.Next();)
    if (hinter.MatchHint(*ui.m3, it.item->pos, hint) && hint.weight > best.weight) hint.CopyTo(best);
  if (!best.IsValid()) return;
  if (best.direction == M3HintDirection::SELF)
    ui.m3_recorder->TryActivateAt(best.start_pos);
  else
    ui.m3_recorder->TrySwap(best.start_pos, best.dest_pos());
}

// CostOfFrame lets effects end, as the game's root does in each frame: the next ones take their places.
double CostOfFrame(ShownLevel& game) {
  const double start = ProcessorSeconds();
  VFX::TickAll(Harness::FRAME);
  game.scenes.Step(Harness::FRAME);
  return ProcessorSeconds() - start;
}

// The frames of one game from the lightest to the heaviest. Each frame's best of a few games counts: the machine has
// other things to do as well.
std::vector<double> PlayFrames() {
  std::vector<double> frames(FRAMES, 1);
  for (int round = 0; round < ROUNDS; ++round) {
    ShownLevel game(FullBoard());
    game.level.turns_limit = 100000;
    game.level.fields[0].goals[0].amount = 100000;
    UIM3& ui = game.Open();
    for (double& frame : frames) {
      if (ui.m3->IsIdle({.check_marks = true, .check_tasks = true})) MoveOn(ui);
      frame = std::min(frame, CostOfFrame(game));
    }
  }
  std::sort(frames.begin(), frames.end());
  return frames;
}

// The heaviest frame in the first half minute of a packed level, with its scripts and effects. As long as it would be
// the busiest of all levels, it is played again: the machine had other things to do as well.
double BusiestFrame(PackedLevels& packed, const M3ConfLevel& level, double busiest) {
  std::vector<double> frames(1800, 1);
  for (int round = 0; round < 12 && std::ranges::max(frames) > busiest; ++round) {
    ShownLevel game("r");
    game.setup.configs = &packed.repo();
    game.setup.level = &level;
    UIM3& ui = UI::OpenSync<UIM3>();
    ui.editor_resets_num = 1;  // the goals don't pass by
    ui.Init(game.setup);
    game.Step(2);
    for (double& frame : frames) {
      if (ui.m3->IsIdle({.check_marks = true, .check_tasks = true})) MoveOn(ui);
      frame = std::min(frame, CostOfFrame(game));
    }
  }
  return std::ranges::max(frames);
}

Bench busiest_level("board window: the busiest frame of all levels", [](Bench& bench) {
  PackedLevels packed;
  Sound::enable_sfx = false;  // an earlier game may have left them on, and here nothing lets them end
  double seconds = 0;
  for (const M3ConfLevel* level : packed.MainSequence())
    seconds = std::max(seconds, BusiestFrame(packed, *level, seconds));
  bench.ours(seconds);
  bench.against("its limit", 0.0005);
});

Bench ordinary("board window: an ordinary frame", [](Bench& bench) {
  bench.ours(PlayFrames()[FRAMES / 2]);
  bench.against("its limit", 0.001);
});

Bench busiest("board window: the busiest frame", [](Bench& bench) {
  bench.ours(PlayFrames().back());
  bench.against("its limit", 0.004);
});

Bench open("board window: open and close a level", [](Bench& bench) {
  const auto game = std::make_shared<ShownLevel>(FullBoard());
  const auto play = [game] {
    game->Open();
    game->ui->CloseSelfImmediately();
    game->scenes.Step(1 / 60.0f);
  };
  for (int i = 0; i < 10; ++i) play();
  const std::size_t before = mallinfo2().uordblks;
  for (int i = 0; i < 100; ++i) play();
  const std::size_t after = mallinfo2().uordblks;
  if (after > before + 100'000) throw Error("a hundred levels keep " + std::to_string(after - before) + " bytes");
  bench.ours(play);
  bench.against("its limit", 0.1);
});

}  // namespace
}  // namespace game
