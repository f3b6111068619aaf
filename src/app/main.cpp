// The program: a window, or a run without one, with the game in it.
#include <fcntl.h>
#include <sys/file.h>
#include <sys/stat.h>

#include <cerrno>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <optional>
#include <random>

#include "app/bot/ext_bot.h"
#include "app/failures/fatal_error_ui.h"
#include "app/log_file.h"
#include "app/root.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/time/date_time.h"
#include "core/time/wall_clock.h"
#include "engine/base/heartbeat.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/device/program.h"
#include "engine/scene/scene_object.h"

using namespace game;

namespace {

constexpr const char* USAGE = R"(Options:
  --size 1600x900   of the window; F11 fills the screen
  --data FOLDER     where the game is saved
  --headless        without a screen, and as fast as it can
  --seconds 5       ends after that time
  --shot FILE.png   saves the last picture
  --save-layout     windows without a layout write one when they close
  --help            this list
)";

// DefaultDataFolder is the folder that this system keeps for the data of programs.
std::filesystem::path DefaultDataFolder() {
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "brellwick";
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home && *home ? home : ".") / ".local/share/brellwick";
}

// ReadArguments reads what the engine has left of the arguments. It gives an exit code if the game is not to start.
std::optional<int> ReadArguments(int argc, char** argv, std::filesystem::path& data) {
  for (int i = 1; i < argc; ++i) {
    const std::string_view name = argv[i];
    if (name == "--help") {
      std::fputs(USAGE, stdout);
      return 0;
    }
    if (name != "--data" || i + 1 == argc) {
      std::fprintf(stderr, "%s %s\n%s", argv[i], name == "--data" ? "needs a folder" : "is no option", USAGE);
      return 2;
    }
    data = argv[++i];
  }
  return std::nullopt;
}

// Two games on one folder would overwrite each other's progress. The system gives the lock back when the process ends.
// Where there can be no lock there can be no save either, which the game then says.
bool IsInUse(const std::filesystem::path& data) {
  std::error_code ignored;
  std::filesystem::create_directories(data, ignored);
  const int folder = open(data.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
  return folder >= 0 && flock(folder, LOCK_EX | LOCK_NB) != 0 && errno == EWOULDBLOCK;
}

void OpenFolders(const std::filesystem::path& data) {
  Folders& folders = GameFolders();
  folders.data = data;
  folders.temporary = data / "temporary";
  std::error_code error;
  std::filesystem::create_directories(folders.temporary, error);
  // Earlier versions left the folder open to others. Only the default one is closed: a folder that somebody has named
  // may hold other things, too.
  std::error_code ignored;
  if (data == DefaultDataFolder()) std::filesystem::permissions(data, std::filesystem::perms::owner_all, ignored);
  if (error) std::fprintf(stderr, "The game can't be saved: %s: %s\n", data.c_str(), error.message().c_str());
  Preferences::Get().Open(data / "preferences.json");
}

// Listen keeps the log in a file. The terminal shows only what stops the game.
Subscription Listen(LogFile& log) {
  return ListenToLog([&log](const LogEvent& event) {
    log.Write(event);
    if (event.kind == LogKind::Exception)
      std::fprintf(stderr, "The game has met an error: %s\nMore is in %s\n", event.text.c_str(), log.path().c_str());
  });
}

// A run that waits for nobody has a calendar of its own, so that minutes of the game and of the day are equally long.
void LetCalendarFollowFrames() {
  static const std::int64_t start = device_clock();
  static const double start_uptime = device_uptime();
  device_clock = [] { return start + std::int64_t(frames_begun * 1e6 * UNSEEN_FRAME); };
  device_uptime = [] { return start_uptime + frames_begun * double(UNSEEN_FRAME); };
}

void StartGame() {
  const Root& root = SceneObject::Create("G").Add<Root>();
  if (!root.is_started) FatalErrorUI::Show();
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.title = Settings::CLIENT_APP_NAME;
  options.icon = GameFolders().content / "art/icon.svg";
  if (!options.Read(argc, argv)) return 2;
  std::filesystem::path data = DefaultDataFolder();
  if (const auto exit_code = ReadArguments(argc, argv, data)) return *exit_code;
  umask(S_IRWXG | S_IRWXO);  // who can read the game's files can play as its player
  if (IsInUse(data)) {
    std::fprintf(stderr, "The game is already running on %s\n", data.c_str());
    return 1;
  }

  OpenFolders(data);
  LogFile log(data);
  const Subscription listening = Listen(log);
  Settings::Load(GameFolders().content / Settings::FILE_NAME);
  options.is_in_step = Settings::USE_SERVER || Settings::USE_REMOTE_EXT_FILES;
  if (options.headless && !options.is_in_step) LetCalendarFollowFrames();
  if (!options.headless)
    Random::Shared().Seed(std::int32_t(std::random_device{}()));  // runs for pictures are all alike
  const int exit_code = RunProgram(options, StartGame);
  return FatalErrorUI::shown || ExtBot::HasFailed() ? 1 : exit_code;
}
