/*
 * Binds the rainbow rush window classes to their prefabs so that they can be opened by class or by
 * name. The guide is one class under two names with the same texts, so those names serve as its
 * keys.
 */
#include "competitions/rainbow_rush/register_rainbow_rush.h"

#include "competitions/rainbow_rush/windows/ui_rainbow_race_start.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_race_table.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_start_event.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "ui/dialogs/ui_guide.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRainbowRush() {
  WindowClass::Register<UIRainbowRush>({.prefab = "ui/event/rainbow_rush/rainbow_rush_main_screen"});
  WindowClass::Register<UIRainbowRushStartEvent>({.prefab = "ui/event/rainbow_rush/rainbow_rush_start_event"});
  WindowClass::Register<UIRainbowRushWelcome>({.prefab = "ui/event/rainbow_rush/rainbow_rush_welcome"});
  // UIGuide is registered once per name because the class alone could not tell the two apart. A
  // race table opens its guide through WindowClass::Named(GuideName()), so a name changed here
  // must change there too.
  for (const char* guide : {"UIRainbowRushGuide", "UITmntRainbowRushGuide"})
    WindowClass::Register<UIGuide>(
        guide,
        {{{"title/text", "Радужный раж"},
          {"plate_01_anchor/plate_01_anim/text_01", "Проходите уровни и собирайте значки радуги!"},
          {"plate_02_anchor/plate_02_anim/text_01", "Взрывайте радугу: каждая фишка приносит очки!"},
          {"plate_03_anchor/plate_03_anim/text_01", "Сложные уровни умножают очки!"},
          {"plate_04_anchor/plate_04_anim/text_01", "Наберите больше всех и получите приз!"}}},
        {.prefab = "ui/event/rainbow_rush/rainbow_rush_guide", .type = UIType::DIALOG});
  // The table and the start window have pure virtual methods, so they appear here as base classes
  // and get no prefab of their own.
  NeedsOpener::Add<UIRainbowRaceTable, UIRainbowRaceStart, UIRainbowRushWelcome>();
}

}  // namespace game
