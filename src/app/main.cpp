// The program: a window, or a run without one, with the game in it.
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <random>

#include "app/failures/fatal_error_ui.h"
#include "app/root.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/base/log.h"
#include "engine/base/random.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "engine/device/program.h"
#include "engine/scene/scene_object.h"

using namespace game;

namespace {

// The player's own folder: --data DIR, or the one that this system keeps for such things.
std::filesystem::path DataFolder(int& argc, char** argv) {
  for (int i = 1; i + 1 < argc; ++i)
    if (std::string_view(argv[i]) == "--data") return argv[i + 1];
  if (const char* data = std::getenv("XDG_DATA_HOME"); data && *data) return std::filesystem::path(data) / "brellwick";
  const char* home = std::getenv("HOME");
  return std::filesystem::path(home && *home ? home : ".") / ".local/share/brellwick";
}

void OpenFolders(const std::filesystem::path& data) {
  Folders& folders = GameFolders();
  folders.data = data;
  folders.temporary = data / "temporary";
  std::error_code error;
  std::filesystem::create_directories(folders.temporary, error);
  if (error) std::fprintf(stderr, "The game can't be saved: %s: %s\n", data.c_str(), error.message().c_str());
  Preferences::Get().Open(data / "preferences.json");
}

void Print(const LogEvent& event) {
  static constexpr const char* kNames[] = {"", "warning: ", "error: ", "exception: "};
  std::string_view text = event.text;
  while (text.ends_with('\n')) text.remove_suffix(1);
  std::fprintf(stderr, "%s%.*s%s%s\n", kNames[int(event.kind)], int(text.size()), text.data(),
               event.stack.empty() ? "" : " in ", event.stack.c_str());
}

void StartGame() {
  const Root& root = SceneObject::Create("G").Add<Root>();
  if (!root.is_started) FatalErrorUI::Show();
}

}  // namespace

int main(int argc, char** argv) {
  ProgramOptions options;
  options.title = Settings::CLIENT_APP_NAME;
  if (!options.Read(argc, argv)) return 2;
  const Subscription printing = ListenToLog(Print);
  OpenFolders(DataFolder(argc, argv));
  Settings::Load(GameFolders().content / Settings::FILE_NAME);
  if (!options.headless)
    Random::Shared().Seed(std::int32_t(std::random_device{}()));  // runs for pictures are all alike
  return RunProgram(options, StartGame);
}
