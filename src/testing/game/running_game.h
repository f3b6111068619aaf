// The real root on a test's clock and calendar, in a folder of its own: it can be started, left, killed and started
// again. PlayedGame adds what a player does with it.
//
//   RunningGame game;
//   game.ReachTitleScreen();
//   game.Tap(RunningGame::PLAY);
#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>
#include <vector>

#include "app/root.h"
#include "common/game_loop.h"
#include "common/platform.h"
#include "engine/base/engine_ns.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "testing/harness.h"
#include "testing/scratch_folder.h"
#include "ui/ui.h"

namespace game {

class RunningGame : public Harness {
  ScratchFolder scratch;

 public:
  static constexpr const char* PLAY =
      "entrance_screen(Clone)/ui_safe_area/entrance_screen_anchor/entrance_screen_anim/green_btn_anchor/green_btn";
  static constexpr std::uint32_t FIRST_DAY = 1'748'865'600;  // Monday, 2 June 2025, noon in Greenwich
  static constexpr std::int64_t MINUTE = 60, HOUR = 3600, DAY = 86'400;

  // Online it asks for new files, too, at the addresses that the settings have.
  explicit RunningGame(bool with_server = false, bool is_online = false);
  virtual ~RunningGame();

  Root& root() const { return Root::Get(); }
  GameMode game_mode() const { return root().game_loop->current_mode(); }
  bool ReachTitleScreen();

  // The device's calendar, in Unix seconds. It goes on with the frames, and can be moved either way, also while the
  // game is not running.
  static std::uint32_t now();
  static void MoveCalendar(std::int64_t seconds);

  void Launch();     // as the program starts
  void Quit();       // as the system ends it: it saves
  void Leave();      // as the player closes its window: it also tells the servers, if they answer
  void Terminate();  // as the system kills it: only what is on the disk now remains
  // The player has another device, with files of its own: none before the first start. They take it between two starts.
  void TakeOtherDevice();

  // Changes a setting or another global for as long as this lives.
  template <class T>
  void Set(T& global, std::type_identity_t<T> value) {
    undo_.push_back([&global, before = std::exchange(global, std::move(value))] { global = before; });
  }

  const std::filesystem::path folder = scratch / "player";
  std::string modes;  // as they were switched

 protected:
  struct NotLaunched {};
  explicit RunningGame(NotLaunched, const std::filesystem::path& player = {});  // begins with a copy of that folder

  virtual void OnFrame(double /*seconds*/) {}
  void AtTheEnd(std::function<void()> undo) { undo_.push_back(std::move(undo)); }

 private:
  class Ticker;

  bool is_running = false;
  std::vector<std::function<void()>> undo_;
  Subscription listening;
};

}  // namespace game
