#include "testing/game/prepared_player.h"

#include <unistd.h>

#include <cstdlib>

#include "core/text/format.h"
#include "engine/base/error.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "testing/game/running_game.h"
#include "testing/game/story_progress.h"
#include "testing/scratch_folder.h"

namespace game {
namespace {

// FirstRun is over a minute before the test begins.
class FirstRun : public RunningGame {
 public:
  explicit FirstRun(const GameState& state) : RunningGame(NotLaunched{}) {
    MoveCalendar(state.date - MINUTE);
    Set(Settings::GAME_I18N_DEFAULT_LANGUAGE, state.language);
    Preferences::Get().SetString("GvntScheduleDemo_CurrentBP", "{}");
    Launch();
    if (!StepUntil([this] { return game_mode() == GameMode::TitleScreen; }, 60))
      throw Error("The title screen of a first run does not come");
    BringPlayerTo(state);
    Quit();
    if (!log.empty()) throw Error("A first run fails: " + log.front().text);
  }
};

// The programs of one run of all tests share their players. Otherwise a program and its forks have a folder of their
// own, which is made before any fork, so that it goes with the program.
const engine::ScratchFolder own_players;

std::filesystem::path PlayersFolder() {
  const char* const shared = std::getenv("PREPARED_PLAYERS");
  return shared ? shared : own_players.path;
}

std::string FolderName(const GameState& state) {
  std::string name =
      Format("{0}_level_{1}_{2}_{3}", {int(state.language), state.level, state.tasks_done.value_or(-1), state.date});
  for (const auto& [item, amount] : state.stock) name += Format("_{0}_{1}", {std::uint32_t(item), amount});
  return name;
}

}  // namespace

std::filesystem::path PreparedPlayer(const GameState& state) {
  namespace fs = std::filesystem;
  const fs::path player = PlayersFolder() / FolderName(state);
  if (fs::exists(player)) return player;
  const fs::path unfinished = player.string() + Format(".{0}", {int(getpid())});
  fs::create_directories(unfinished.parent_path());
  fs::copy(FirstRun(state).folder, unfinished, fs::copy_options::recursive);
  std::error_code somebody_was_faster;
  fs::rename(unfinished, player, somebody_was_faster);
  if (somebody_was_faster) fs::remove_all(unfinished);
  return player;
}

void BringPlayerTo(const GameState& state) {
  G& g = *G::self;
  g.m3_levels->FindMainSequence()->SetLevel(state.level - 1);
  StoryProgress::Skip(state.tasks_done, state.level - 1);
  for (const auto& [item, amount] : state.stock) g.player_inventory->SetTotalAmount(item, amount);
}

}  // namespace game
