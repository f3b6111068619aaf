// The whole game on a test's clock, in a folder of its own and without a network.
//
//   RunningGame game;
//   game.ReachTitleScreen();
//   game.Tap("entrance_screen(Clone)/.../green_btn");
#pragma once

#include <unistd.h>

#include <filesystem>
#include <string>
#include <vector>

#include "app/failures/fatal_error_ui.h"
#include "app/root.h"
#include "common/exception_handling.h"
#include "common/game_loop.h"
#include "common/platform.h"
#include "common/settings.h"
#include "engine/base/engine_ns.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "testing/harness.h"
#include "ui/ui.h"

namespace game {

class RunningGame : public Harness {
 public:
  static constexpr const char* kPlay =
      "entrance_screen(Clone)/ui_safe_area/entrance_screen_anchor/entrance_screen_anim/green_btn_anchor/green_btn";

  // Online it asks for new files, too, at the addresses that the settings have.
  explicit RunningGame(bool with_server = false, bool is_online = false) {
    std::filesystem::remove_all(folder);
    std::filesystem::create_directories(folder);
    GameFolders().data = GameFolders().temporary = folder;
    Preferences::Get().Open(folder / "preferences.json");
    Settings::USE_SERVER = with_server;
    Settings::USE_REMOTE_EXT_FILES = is_online;
    Platform::reachability = [is_online] {
      return is_online ? Platform::Reachability::ViaLocalNetwork : Platform::Reachability::NotReachable;
    };
    ExceptionHandling::show_fatal_ui = true;
    ExceptionHandling::sending_fatal_error = FatalErrorUI::shown = false;
    listening_ = ListenToLog([this](const LogEvent& event) {
      if (const auto at = event.text.find("Switching state: "); at != event.text.npos)
        modes += event.text.substr(at + 17, event.text.find_last_not_of('\n') - at - 16) + "; ";
    });
    SceneObject::Create("G").Add<Root>();
  }
  ~RunningGame() {
    scenes.Quit();
    FinishWorkers();
    while (UI::in_animation()) UI::InAnimation(false);
    while (!UI::input_enabled()) UI::EnableInput(true);
    std::filesystem::remove_all(folder);
  }

  Root& root() const { return Root::Get(); }
  GameMode mode() const { return root().game_loop->current_mode(); }
  bool ReachTitleScreen() {
    return StepUntil([this] { return mode() == GameMode::TitleScreen && IsShown(kPlay); }) && (Step(1), true);
  }

  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("running_game_" + std::to_string(getpid()));
  std::string modes;  // as they were switched

 private:
  Subscription listening_;
};

}  // namespace game
