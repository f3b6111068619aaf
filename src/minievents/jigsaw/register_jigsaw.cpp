// The windows of the jigsaws: a few classes, and a row for each theme.
#include "minievents/jigsaw/ui_mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_x2.h"
#include "minievents/register_minievents.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

void RegisterTheme(const MesaJigsawTheme& theme) {
  if (theme.is_double)
    WindowClass::Register<UIMesaJigsawX2>(theme.main, theme);
  else
    WindowClass::Register<UIMesaJigsaw>(theme.main, theme);
  WindowClass::Register<UIMesaJigsawLossConfirmation>(theme.loss, theme);
  if (!theme.intro.empty()) WindowClass::Register<UIMesaJigsawIntro>(theme.intro, theme);
  if (!WindowClass::Find(theme.milestone)) WindowClass::Register<UIMesaJigsawMilestone>(theme.milestone, theme);
}

}  // namespace

void RegisterJigsaw() {
  for (const MesaJigsawTheme& theme : JigsawThemes()) RegisterTheme(theme);
  WindowClass::Register<UIMesaJigsawVictoryConfirmation>();
  const auto location = [](const char* name, const char* title, const char* message) {
    WindowClass::Register<UIMesaJigsawLocation>(std::string("UIMesaJigsawLocation") + name, {title, message});
  };
  location("Pillow", "Вышивка", "Джейн вышила чудесную подушечку для гостиной!");
  location("Sculpture", "Скульптура", "Джо собрал чудесную скульптуру для украшения фасада дома!");
  location("PersianRug", "Персидский ковер", "Прекрасная работа! Персидский ковер восстановлен.");
  location("StainedGlass", "Витраж", "Джо восстановил очаровательный витраж!");
  location("Bouquet", "Букет для Джейн", "Мистер Аллен собрал потрясающий букет!");
  location("ChristmasWreath22", "Рождественский венок", "Прекрасная работа! Вы закончили рождественский венок!");
  location("CuisineItalia23", "Поэзия вкуса", "Хилл приготовила замечательный ужин!");
  location("Cuisine2Hawaii23", "Поэзия вкуса", "Хилл приготовила замечательный ужин!");
}

}  // namespace game
