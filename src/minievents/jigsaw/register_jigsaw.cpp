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

// Windows whose names are made up, or come from a list.
void DescribeJigsawWindows() {
  WindowClass::Describe({
      {"UIMesaJigsawBouquet", {.prefab = "ui/event/puzzle/06_bouquet22/puzzle_bouquet_main_screen"}},
      {"UIMesaJigsawCake", {.prefab = "ui/event/puzzle/03_cake/puzzle_cake_main_screen"}},
      {"UIMesaJigsawCakeIntro", {.prefab = "ui/event/puzzle/03_cake/puzzle_cake_start"}},
      {"UIMesaJigsawChristmasWreath22",
       {.prefab = "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_main_screen"}},
      {"UIMesaJigsawCuisine2Hawaii23",
       {.prefab = "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_main_screen"}},
      {"UIMesaJigsawCuisine2Hawaii23Intro",
       {.prefab = "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_story_screen"}},
      {"UIMesaJigsawCuisineItalia23",
       {.prefab = "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_main_screen"}},
      {"UIMesaJigsawCuisineItalia23Intro",
       {.prefab = "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_story_screen"}},
      {"UIMesaJigsawFireworks", {.prefab = "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_main_screen"}},
      {"UIMesaJigsawFireworksIntro", {.prefab = "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_start"}},
      {"UIMesaJigsawLossConfirmationBouquet", {.prefab = "ui/event/puzzle/06_bouquet22/puzzle_bouquet22_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationCake", {.prefab = "ui/event/puzzle/03_cake/puzzle_cake_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationChristmasWreath22",
       {.prefab = "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationCuisine2Hawaii23",
       {.prefab = "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationCuisineItalia23",
       {.prefab = "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationFireworks",
       {.prefab = "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationPersianRug",
       {.prefab = "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationPillow", {.prefab = "ui/event/puzzle/puzzle_pillow_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationSculpture", {.prefab = "ui/event/puzzle/02_sculpture/puzzle_sculpture_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationStPatrick",
       {.prefab = "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_lose_wnd"}},
      {"UIMesaJigsawLossConfirmationStainedGlass",
       {.prefab = "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_lose_wnd"}},
      {"UIMesaJigsawMilestoneBouquet", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneCake", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneChristmasWreath22", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneCuisine", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneFireworks", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestonePersianRug", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestonePillow",
       {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneSculpture", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneStPatrick",
       {.prefab = "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawMilestoneStainedGlass", {.prefab = "ui/event/_shared/lockbox_screen", .type = UIType::DIALOG}},
      {"UIMesaJigsawPersianRug", {.prefab = "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_main_screen"}},
      {"UIMesaJigsawPillow", {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_main_screen"}},
      {"UIMesaJigsawSculpture", {.prefab = "ui/event/puzzle/02_sculpture/puzzle_sculpture_main_screen"}},
      {"UIMesaJigsawStPatrick", {.prefab = "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_main_screen"}},
      {"UIMesaJigsawStPatrickIntro", {.prefab = "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_start"}},
      {"UIMesaJigsawStainedGlass", {.prefab = "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_main_screen"}},
  });
}

}  // namespace

void RegisterJigsaw() {
  DescribeJigsawWindows();
  for (const MesaJigsawTheme& theme : JigsawThemes()) RegisterTheme(theme);
  WindowClass::Register<UIMesaJigsawVictoryConfirmation>(
      {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_intro", .has_tint = false, .is_modal = true});
  const auto location = [](const char* name, const char* layout, const char* title, const char* message) {
    WindowClass::Register<UIMesaJigsawLocation>(std::string("UIMesaJigsawLocation") + name, {title, message},
                                                {.prefab = layout});
  };
  location("Pillow", "ui/story_items/puzzle_pillow", "Вышивка", "Джейн вышила чудесную подушечку для гостиной!");
  location("Sculpture", "ui/event/puzzle/02_sculpture/puzzle_sculpture_story_screen", "Скульптура",
           "Джо собрал чудесную скульптуру для украшения фасада дома!");
  location("PersianRug", "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_story_screen", "Персидский ковер",
           "Прекрасная работа! Персидский ковер восстановлен.");
  location("StainedGlass", "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_story_screen", "Витраж",
           "Джо восстановил очаровательный витраж!");
  location("Bouquet", "ui/event/puzzle/06_bouquet22/puzzle_bouquet22_story_screen", "Букет для Джейн",
           "Мистер Аллен собрал потрясающий букет!");
  location("ChristmasWreath22", "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_story_screen",
           "Рождественский венок", "Прекрасная работа! Вы закончили рождественский венок!");
  location("CuisineItalia23", "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_story_screen",
           "Поэзия вкуса", "Хилл приготовила замечательный ужин!");
  location("Cuisine2Hawaii23", "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_story_screen",
           "Поэзия вкуса", "Хилл приготовила замечательный ужин!");
}

}  // namespace game
