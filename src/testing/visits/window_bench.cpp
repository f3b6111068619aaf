// These benchmarks measure what the game costs in a window without a graphics card. They count processor time, for the
// machine may have other work, too.
#include <fcntl.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <string>

#include "engine/base/error.h"
#include "engine/base/task.h"
#include "engine/device/program.h"
#include "engine/scene/scene.h"
#include "match3/view/ui_m3.h"
#include "testing/game/played_game.h"
#include "testing/scratch_folder.h"
#include "testing/visits/visits.h"
#include "tools/bench/bench.h"

namespace game {
namespace {

bool HasScreen() {
  if (std::getenv("DISPLAY")) return true;
  std::puts("(no virtual screen: xvfb is not installed)");
  return false;
}

enum class Per { Frame, Second };

struct Reading {
  double cost = ProcessorSeconds();
  int frame = Scenes::Get().clock.frame;
};

// ReadOncePainted waits until the art is drawn, which costs the first pictures more than all that follow.
Task<void> ReadOncePainted(Reading& reading) {
  co_await Seconds{2};
  reading = {};
}

using Play = Task<void> (*)(PlayedGame&);

// PlayLevel takes the best move whenever the board rests.
Task<void> PlayLevel(PlayedGame& game) {
  while (true) {
    co_await Until{[] { return UIM3::active->m3->IsIdle({.check_tasks = true}); }};
    game.MakeMove();
    co_await NextFrame{};
  }
}

// CostOf keeps the pauses between frames that a player gives the program, in which others use the machine's caches.
double CostOf(const GameState& state, Per unit, Play play) {
  double cost = 0;
  RunOnScreen({.title = state.name}, [&] {
    PlayedGame game(state);
    if (state.lead) state.lead(game);
    game.Step(15);  // until it rests
    if (play) play(game).Forget();
    Reading first;
    ReadOncePainted(first).Forget();
    constexpr double SECONDS = 8;
    PlayFrames({.seconds = 2 + SECONDS});
    const Reading last;
    cost = (last.cost - first.cost) / (unit == Per::Frame ? last.frame - first.frame : SECONDS);
    return true;
  });
  return cost;
}

void Measure(Bench& bench, const GameState& state, double limit, Per unit = Per::Frame, Play play = nullptr) {
  if (!HasScreen()) return;
  bench.ours(CostOf(state, unit, play));
  bench.against("the limit", limit);
}

void Measure(Bench& bench, const char* visit, double limit, Per unit = Per::Frame) {
  Measure(bench, FindVisit(visit), limit, unit);
}

const Bench house("in a window: a frame of the house", [](Bench& bench) { Measure(bench, "evening", 0.003); });
const Bench level("in a window: a frame of a resting level", [](Bench& bench) { Measure(bench, "level", 0.002); });
// Of the levels that last for so long, none costs more to draw: bombs, rockets and whole rows fall into one another.
const Bench busy_level("in a window: a frame of a busy level", [](Bench& bench) {
  const auto open = [](PlayedGame& game) { game.OpenLevel(); };
  Measure(bench, {.name = "busy level", .level = 26, .knows_everything = true, .lead = open}, 0.004, Per::Frame,
          PlayLevel);
});
const Bench event("in a window: a frame of an event's window",
                  [](Bench& bench) { Measure(bench, "event_tasks", 0.005); });
const Bench list("in a window: a frame of a long list", [](Bench& bench) { Measure(bench, "club_ratings", 0.005); });
const Bench left_alone("in a window: a second at home, left alone",
                       [](Bench& bench) { Measure(bench, "evening", 0.1, Per::Second); });

// StartCost measures the program itself, started for one frame.
double StartCost() {
  const engine::ScratchFolder data;
  const std::string program = std::filesystem::read_symlink("/proc/self/exe").replace_filename("brellwick");
  const std::string folder = data.path;
  const char* const arguments[] = {program.c_str(), "--seconds", "0.001", "--data", folder.c_str(), nullptr};
  pid_t started = 0;
  int status = 0;
  rusage usage{};
  posix_spawn_file_actions_t quietly;
  posix_spawn_file_actions_init(&quietly);
  posix_spawn_file_actions_addopen(&quietly, STDERR_FILENO, "/dev/null", O_WRONLY, 0);
  if (posix_spawn(&started, program.c_str(), &quietly, nullptr, const_cast<char**>(arguments), environ) != 0 ||
      wait4(started, &status, 0, &usage) != started || status != 0)
    throw Error(program + " can't be started");
  posix_spawn_file_actions_destroy(&quietly);
  const auto seconds = [](const timeval& time) { return double(time.tv_sec) + double(time.tv_usec) * 1e-6; };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

const Bench first_picture("in a window: from the start to the first picture", [](Bench& bench) {
  if (!HasScreen()) return;
  bench.ours(std::min({StartCost(), StartCost(), StartCost()}));
  bench.against("the limit", 0.8);
});

}  // namespace
}  // namespace game
