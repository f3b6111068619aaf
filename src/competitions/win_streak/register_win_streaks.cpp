#include "competitions/win_streak/register_win_streaks.h"

#include "competitions/win_streak/windows/ui_win_streak_bee.h"
#include "competitions/win_streak/windows/ui_win_streak_sheep.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterWinStreaks() {
  WindowClass::Describe({
      {"UIWinStreakBeeInSheepsClothing", {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep22_main_screen"}},
      {"UIWinStreakSheep", {.prefab = "ui/event/win_streak/ws_sheep/ws_sheep_main_screen"}},
  });
  WindowClass::Register<UIWinStreakBee>({.prefab = "ui/event/win_streak/ws_bee/ws_bee_main_screen_new"});
  UIWinStreakSheep::RegisterRows();
  NeedsOpener::Add<UIWinStreakMainBase>();
}

}  // namespace game
