/*
 * Runs the real game on a calendar that moves only with frames and MoveCalendar. The constructor
 * points folders, settings and clocks at the test, Launch creates the Ticker and the root, and
 * Quit, Leave and Terminate are three ways to end a run, after which Launch can begin another in
 * the same folder. The destructor puts the globals back.
 */
#include "testing/game/running_game.h"

#include <atomic>
#include <memory>

#include "app/failures/fatal_error_ui.h"
#include "common/exception_handling.h"
#include "core/time/wall_clock.h"
#include "engine/base/random.h"
#include "engine/device/program.h"
#include "engine/input/input.h"
#include "script/modules/environment.h"
#include "shop/billing/stores/payment_api_debug.h"

namespace game {
namespace {

// Uptime is the calendar less this, so on FIRST_DAY the device has been up for 748,865,600
// seconds.
constexpr double BOOT_STAMP = 1e9;  // long ago, so that the calendar can go back

// Adding to it is a separate load and store here, so only one thread may move it.
std::atomic<double> calendar;  // workers read it, too

}  // namespace

class RunningGame::Ticker final : public Component {
 public:
  void Update() override {
    // Unscaled, so the calendar keeps its pace when the game slows or stops its own time.
    const double seconds = Scenes::Get().clock.unscaled_delta;
    calendar = calendar + seconds;
    game->OnFrame(seconds);
  }

  RunningGame* game = nullptr;
};

RunningGame::RunningGame(NotLaunched, const std::filesystem::path& player) {
  std::filesystem::create_directories(folder);
  if (!player.empty()) std::filesystem::copy(player, folder, std::filesystem::copy_options::recursive);
  Set(GameFolders().data, folder);
  Set(GameFolders().temporary, folder);
  Preferences::Get().Open(folder / "preferences.json");
  Set(Settings::USE_SERVER, false);
  Set(Settings::USE_REMOTE_EXT_FILES, false);
  Set(PaymentAPIDebug::asks_first, false);
  Set(Platform::reachability, [] { return Platform::Reachability::ViaLocalNetwork; });
  calendar = FIRST_DAY;
  Set(device_clock, [] { return std::int64_t(calendar * 1e6); });
  Set(device_uptime, [] { return calendar - BOOT_STAMP; });
  Random::Shared().Seed(0);
  listening = ListenToLog([this](const LogEvent& event) {
    constexpr std::string_view SWITCH = "Switching state: ";
    const std::size_t at = event.text.find(SWITCH);
    if (at == event.text.npos) return;
    // Leaves out line breaks at the end: "Switching state: Home\n" adds "Home; ".
    const std::size_t first = at + SWITCH.size(), last = event.text.find_last_not_of('\n');
    modes += event.text.substr(first, last + 1 - first) + "; ";
  });
}

RunningGame::RunningGame(bool with_server, bool is_online) : RunningGame(NotLaunched{}) {
  // Plain assignments are enough: Set has already noted the old values in the other constructor.
  // As that one has finished, the destructor also runs if Launch throws.
  Settings::USE_SERVER = with_server;
  Settings::USE_REMOTE_EXT_FILES = is_online;
  if (!is_online) Platform::reachability = [] { return Platform::Reachability::NotReachable; };
  Launch();
}

RunningGame::~RunningGame() {
  Quit();
  Preferences::Get().Open(scratch / "no_preferences.json");
  // Backwards, so that a global which was Set twice ends with its first value.
  for (auto undo = undo_.rbegin(); undo != undo_.rend(); ++undo) (*undo)();
}

std::uint32_t RunningGame::now() {
  return std::uint32_t(calendar);
}

void RunningGame::MoveCalendar(std::int64_t seconds) {
  calendar = calendar + double(seconds);
}

bool RunningGame::ReachTitleScreen() {
  if (!StepUntil([this] { return game_mode() == GameMode::TitleScreen && IsShown(PLAY); }, 30)) return false;
  Step(1);
  return true;
}

void RunningGame::Launch() {
  ExceptionHandling::show_fatal_ui = true;
  ExceptionHandling::sending_fatal_error = FatalErrorUI::shown = false;
  SceneObject::Create("calendar").Add<Ticker>().game = this;
  SceneObject::Create("G").Add<Root>();
  is_running = true;
}

void RunningGame::Quit() {
  // Makes a second call harmless, such as the destructor's after Leave.
  if (!std::exchange(is_running, false)) return;
  scenes.Quit();
  // Workers must be done before the scenes that they may use are destroyed.
  FinishWorkers();
  std::destroy_at(&scenes);
  // Built anew at the same address, so that references to the scenes hold for the next run.
  std::construct_at(&scenes);
  ScriptEnvironment::UnloadForGood();
  Input::Get().Reset();
  while (UI::in_animation()) UI::InAnimation(false);
  while (!UI::input_enabled()) UI::EnableInput(true);
  Preferences::Get().Open(folder / "preferences.json");
}

void RunningGame::Leave() {
  if (is_running) CloseWindow();
  // Closing may take some frames; if it isn't done after 2 seconds, Quit ends the game anyway.
  StepUntil([this] { return scenes.HasQuit(); }, 2);
  Quit();
}

// The game's objects have to go in an orderly way, for the process lives on. Anything that they write meanwhile is
// thrown away.
void RunningGame::Terminate() {
  namespace fs = std::filesystem;
  const fs::path kept = scratch / "kept";
  // The copy is made before Quit, which saves, and after the workers, which could still write into
  // it.
  FinishWorkers();
  fs::copy(folder, kept, fs::copy_options::recursive);
  Quit();
  fs::remove_all(folder);
  fs::rename(kept, folder);
  // Quit has opened the preferences of the folder that was just removed, so they are read again
  // from the restored one.
  Preferences::Get().Open(folder / "preferences.json");
}

void RunningGame::TakeOtherDevice() {
  namespace fs = std::filesystem;
  const fs::path other = scratch / "other device", meanwhile = scratch / "meanwhile";
  fs::create_directories(other);
  // Three renames exchange the folders, so the path in `folder` stays valid for the game. Before
  // the first exchange the other device is an empty folder.
  fs::rename(folder, meanwhile);
  fs::rename(other, folder);
  fs::rename(meanwhile, other);
  Preferences::Get().Open(folder / "preferences.json");
}

}  // namespace game
