/*
 * Holds the looks and words of the jigsaw events as one constant table: window names with their
 * prefabs, texts, and a character with its clips. Fireworks and Dinner complete entries that have
 * most of their fields in common. Callers get the whole table from JigsawThemes, or one entry from
 * FindJigsawTheme, which goes by the number of parts when the theme has no entry. Both refer to
 * the table itself, so results stay valid while the program runs. A dress is kept as a name and
 * turned into an ID only when DressId is called.
 */
#include "minievents/jigsaw/jigsaw_themes.h"

#include <algorithm>

#include "common/g.h"
#include "save/configs.h"

namespace game {
namespace {

// Adapts a maker that takes just two clips to the three-argument form that a character stores. The
// unnamed number is dropped, so the result is the same whatever number is passed. The maker is a
// template argument, which makes each instance a plain function with nothing captured.
template <UIAvatarSpec (*make)(const std::string&, const std::string&)>
UIAvatarSpec Undressed(const std::string& clip, const std::string& idle_clip, std::uint32_t) {
  return make(clip, idle_clip);
}

// The initialisers go by position: first the maker, then five clip names, of which the first and
// the third are the same idle clip. Swapping two names still compiles but plays the wrong
// animation. The lambda drops the number, as Undressed does.
const MesaJigsawCharacter RIRE{[](const std::string& clip, const std::string& idle_clip, std::uint32_t) {
                                 return UIAvatarSpec::Rire(clip, idle_clip);
                               },
                               "win_reward_idle",
                               "win",
                               "win_reward_idle",
                               "lose",
                               "lose_idle"};
// Made by a lambda, like RIRE. Undressed accepts only a maker with exactly two string parameters,
// while a lambda needs no more than that the call with two clips compiles.
const MesaJigsawCharacter HILL{[](const std::string& clip, const std::string& idle_clip, std::uint32_t) {
                                 return UIAvatarSpec::Hill(clip, idle_clip);
                               },
                               "hill_happy_window_idle",
                               "hill_happy_window",
                               "hill_happy_window_idle",
                               "hill_sad_window",
                               "hill_sad_window_idle"};
// The maker is stored directly, so this is the only character here whose maker receives the third
// argument. The two themes that name a dress both use this character; the wrappers of the others
// would drop the number.
const MesaJigsawCharacter SLAGGER{UIAvatarSpec::Slagger,      "slagger_stay_idle_simple", "slagger_happy_window",
                                  "slagger_stay_idle_simple", "slagger_sad_window",       "slagger_sad_window_idle"};
const MesaJigsawCharacter JAMES{Undressed<UIAvatarSpec::James>, "james_window_happy_idle", "james_window_happy",
                                "james_window_happy_idle",      "james_window_sad",        "james_window_sad_idle"};
const MesaJigsawCharacter JOE{Undressed<UIAvatarSpec::Jos>, "joe_window_happy_idle", "joe_window_happy",
                              "joe_window_happy_idle",      "joe_window_sad",        "joe_window_sad_idle"};

// The prefab of the gift window for all themes but Pillow and StPatrick, which bring their own.
// The window names still differ from theme to theme, except that the two dinners share one.
constexpr const char* GIFT = "ui/event/_shared/lockbox_screen";

// Fireworks adds what both fireworks have in common.
MesaJigsawTheme Fireworks(MesaJigsawTheme theme) {
  // The theme arrives by value with only what sets it apart and is completed here. These
  // assignments replace whatever the caller put into the same fields, so a text of its own for one
  // of the fireworks would have to be set after them.
  theme.loss_text = "Ой! Часть фейерверка испорчена!";
  // The {0} stands for the number of levels still to be won in a row. It is left open here, so
  // whoever shows the text has to format it, and a changed text must keep it.
  theme.prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть фейерверка и получите подарок!";
  theme.final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть фейерверка и получите подарок!";
  theme.congrats = "Часть фейерверка готова!";
  theme.final_congrats = "Вы закончили фейерверк!";
  // This warning speaks of falling back to the very start and needs no number. The next one leaves
  // {0} for the step to which the progress falls: with a gift at 3, a loss at 4 falls back to 3.
  theme.last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс фейерверка сбросится на начало!!!!";
  theme.step_bubble = "Ой! Если сдадитесь сейчас, то прогресс фейерверка сбросится до {0} шага!";
  theme.loss_message =
      "В этот раз вы не успели вовремя запустить фейерверк. Надеемся, у вас это получится в следующий раз.";
  theme.intro_message = "Помогите Шлаккеру подготовить фейерверк и получите ценные награды!";
  // Points to the constant above and copies nothing. The address is valid even while the table is
  // being filled, but the character has to keep static storage.
  theme.character = &SLAGGER;
  theme.character_icon = "ui_safe_area/character_icon";
  // Shorter than the prefixes in the table, which carry the picture's name. The themes that aren't
  // double each set a prefix, and the double ones set none.
  theme.fragment_prefix = "part";
  // Set nowhere else, so the other themes keep the default that the type declares.
  theme.highlights_when_open = true;
  return theme;
}

// Dinner adds what both dinners have in common.
MesaJigsawTheme Dinner(MesaJigsawTheme theme) {
  // Both dinners get the same window name as well as the same prefab, so code that walks through
  // JigsawThemes meets this pair twice and has to expect the repeated name.
  theme.milestone = {"UIMesaJigsawMilestoneCuisine", GIFT};
  theme.title = "Поэзия вкуса";
  theme.loss_text = "Ой! Часть блюд испорчена!";
  theme.prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть блюд и получите подарок!";
  theme.final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть блюд и получите подарок!";
  theme.congrats = "Часть блюд готова!";
  // Speaks of the whole dinner, where congrats speaks of a part. The milestone window shows this
  // one at the last gift and congrats before it, so a theme needs both.
  theme.final_congrats = "Ужин готов!";
  theme.last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс сбросится на начало!";
  theme.step_bubble = "Ой! Если сдадитесь сейчас, то прогресс сбросится до {0} шага";
  theme.loss_message = "В этот раз не удалось приготовить ужин вовремя. Надеемся, у вас это получится в следующий раз.";
  theme.ending_message = "Хилл приготовила замечательный ужин!";
  // The intro and the ending of a dinner are two windows on one prefab, so a change to that prefab
  // shows in both. This text and ending_message are kept apart for them.
  theme.intro_title = "Поэзия вкуса";
  theme.intro_message = "Помогите Хилл приготовить роскошный ужин и получите ценные награды!";
  theme.character = &HILL;
  // Makes the dinners candidates for the fallback in FindJigsawTheme. That search takes the first
  // double theme in the table, and since the dinners stand last, they are reached only by their
  // own theme value.
  theme.is_double = true;
  return theme;
}

// The highest number of parts for which a theme without an entry falls back on the pillow. From 11
// parts on, a double theme is taken.
constexpr std::int32_t PILLOW_PARTS = 10;

// Order matters: the first entry is the fallback for few parts, and the first with is_double, now
// Bouquet22, is the fallback for many. An entry put before either changes the choice. Within an
// entry, designated initialisers must follow the order in which the fields are declared, and a
// field left out keeps its default, as intro and ending do in several themes. Tests wait for some
// of the window names, such as UIMesaJigsawPillow. Fireworks and Dinner aren't constexpr, so the
// table may be filled only at start-up, and static initialisers in other files must not read it.
const MesaJigsawTheme THEMES[] = {
    {.theme = EnumMesaJigsawTheme::Pillow,
     .main = {"UIMesaJigsawPillow", "ui/event/puzzle/01_pillow/puzzle_pillow_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationPillow", "ui/event/puzzle/puzzle_pillow_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestonePillow", "ui/event/puzzle/01_pillow/puzzle_pillow_lockbox_screen"},
     .ending = {"UIMesaJigsawLocationPillow", "ui/story_items/puzzle_pillow"},
     .title = "Вышивка",
     .loss_text = "Ой! Часть вышивки испорчена!",
     .prompt = "Пройдите {0} уровень подряд без поражений. Соберите часть вышивки и получите подарок.",
     .final_prompt =
         "Пройдите ещё {0} уровень подряд без поражений. Соберите вышивку полностью и получите финальную награду!",
     .congrats = "Часть вышивки готова!",
     .final_congrats = "Вы закончили вышивку!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс вышивки сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс вышивки сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить вышивку вовремя. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Джейн вышила чудесную подушечку для гостиной!",
     .character = &RIRE,
     .milestone_clip = "pleased",
     .fragments_root = "ui_safe_area/pillow_anim",
     .fragment_prefix = "puzzle_01_pillow_part",
     .image_layer = "image"},
    {.theme = EnumMesaJigsawTheme::Sculpture,
     .main = {"UIMesaJigsawSculpture", "ui/event/puzzle/02_sculpture/puzzle_sculpture_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationSculpture", "ui/event/puzzle/02_sculpture/puzzle_sculpture_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestoneSculpture", GIFT},
     .ending = {"UIMesaJigsawLocationSculpture", "ui/event/puzzle/02_sculpture/puzzle_sculpture_story_screen"},
     .title = "Скульптура",
     .loss_text = "Ой! Часть скульптуры испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть скульптуры и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть скульптуры и получите подарок!",
     .congrats = "Часть скульптуры готова!",
     .final_congrats = "Вы закончили скульптуру!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс реставрации скульптуры сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс реставрации скульптуры сбросится до {0} шага",
     .loss_message =
         "На этот раз вы не успели закончить скульптуру вовремя. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Джо собрал чудесную скульптуру для украшения фасада дома!",
     .character = &RIRE,
     .milestone_clip = "pleased",
     .fragment_prefix = "puzzle_02_sculpture_part",
     .image_layer = "image"},
    {.theme = EnumMesaJigsawTheme::Cake,
     .main = {"UIMesaJigsawCake", "ui/event/puzzle/03_cake/puzzle_cake_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationCake", "ui/event/puzzle/03_cake/puzzle_cake_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestoneCake", GIFT},
     .intro = {"UIMesaJigsawCakeIntro", "ui/event/puzzle/03_cake/puzzle_cake_start"},
     .title = "Любимый торт семьи Грин",
     .loss_text = "Ой! Часть торта испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть торта и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть торта и получите подарок!",
     .congrats = "Часть торта готова!",
     .final_congrats = "Вы закончили торт!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс торта сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс сбросится до {0} шага!",
     .loss_message = "В этот раз вы не успели закончить торт вовремя. Надеемся, у вас это получится в следующий раз.",
     .intro_title = "Любимый торт семьи Грин",
     .intro_message = "Помогите Хилл приготовить торт и получите ценые награды!",
     .character = &HILL,
     .fragment_prefix = "puzzle_03_cake_part"},
    Fireworks({.theme = EnumMesaJigsawTheme::StPatrick,
               .main = {"UIMesaJigsawStPatrick", "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_main_screen"},
               .loss = {"UIMesaJigsawLossConfirmationStPatrick",
                        "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_lose_wnd"},
               .milestone = {"UIMesaJigsawMilestoneStPatrick",
                             "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_lockbox_screen"},
               .intro = {"UIMesaJigsawStPatrickIntro", "ui/event/puzzle/04_stpatrick22/puzzle_stpatrick22_start"},
               .title = "Фейерверк ко дню Святого Патрика",
               .intro_title = "Фейерверк ко дню Святого Патрика",
               .dress = "@item/clothing/slagger/slagger_leprikon"}),
    Fireworks({.theme = EnumMesaJigsawTheme::Fireworks22,
               .main = {"UIMesaJigsawFireworks", "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_main_screen"},
               .loss = {"UIMesaJigsawLossConfirmationFireworks",
                        "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_lose_wnd"},
               .milestone = {"UIMesaJigsawMilestoneFireworks", GIFT},
               .intro = {"UIMesaJigsawFireworksIntro", "ui/event/puzzle/05_fireworks22/puzzle_fireworks22_start"},
               .title = "Дворцовый фейерверк",
               .intro_title = "Фейерверк на праздник!",
               .dress = "@item/clothing/slagger/slagger_default_suit"}),
    {.theme = EnumMesaJigsawTheme::Bouquet22,
     .main = {"UIMesaJigsawBouquet", "ui/event/puzzle/06_bouquet22/puzzle_bouquet_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationBouquet", "ui/event/puzzle/06_bouquet22/puzzle_bouquet22_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestoneBouquet", GIFT},
     .ending = {"UIMesaJigsawLocationBouquet", "ui/event/puzzle/06_bouquet22/puzzle_bouquet22_story_screen"},
     .title = "Букет для Джейн",
     .loss_text = "Ой! Часть букета испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть букета и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть букета и получите подарок!",
     .congrats = "Часть букета готова!",
     .final_congrats = "Вы закончили букет!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс вазы сбросится на начало!!!!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс букета сбросится до {0} шага!",
     .loss_message = "В этот раз вы не успели вовремя закончить букет. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Мистер Аллен собрал потрясающий букет!",
     .character = &JAMES,
     .is_double = true,
     .first_part_loss_text = "Ой! Часть вазы испорчена!",
     .first_part_prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть вазы и получите подарок!",
     .first_part_congrats = "Часть вазы готова!",
     .first_part_end = "Вы закончили вазу!",
     .first_part_bubble = "Ой! Если сдадитесь сейчас, то прогресс вазы сбросится до {0} шага!"},
    {.theme = EnumMesaJigsawTheme::StainedGlass22,
     .main = {"UIMesaJigsawStainedGlass", "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationStainedGlass",
              "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestoneStainedGlass", GIFT},
     .ending = {"UIMesaJigsawLocationStainedGlass",
                "ui/event/puzzle/07_stained_glass22/puzzle_stained_glass22_story_screen"},
     .title = "Витраж",
     .loss_text = "Ой! Часть витража испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть витража и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть витража и получите подарок!",
     .congrats = "Часть витража готова!",
     .final_congrats = "Вы закончили витраж!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс витража сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс витража сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить витраж вовремя. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Джо восстановил очаровательный витраж!",
     .character = &JOE,
     .is_double = true},
    {.theme = EnumMesaJigsawTheme::PersianRug22,
     .main = {"UIMesaJigsawPersianRug", "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationPersianRug",
              "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestonePersianRug", GIFT},
     .ending = {"UIMesaJigsawLocationPersianRug", "ui/event/puzzle/08_persian_rug22/puzzle_persian_rug22_story_screen"},
     .title = "Персидский ковер",
     .loss_text = "Ой! Часть ковра испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть ковра и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть ковра и получите подарок!",
     .congrats = "Часть ковра готова!",
     .final_congrats = "Вы закончили ковер!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс ковра сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс ковра сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить ковер вовремя. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Прекрасная работа! Персидский ковер восстановлен.",
     .character = &RIRE,
     .is_double = true,
     .text_loose = "ui_safe_area/text_loose"},
    {.theme = EnumMesaJigsawTheme::ChristmasWreath22,
     .main = {"UIMesaJigsawChristmasWreath22",
              "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_main_screen"},
     .loss = {"UIMesaJigsawLossConfirmationChristmasWreath22",
              "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_lose_wnd"},
     .milestone = {"UIMesaJigsawMilestoneChristmasWreath22", GIFT},
     .ending = {"UIMesaJigsawLocationChristmasWreath22",
                "ui/event/puzzle/09_christmas_wreath22/puzzle_christmas_wreath22_story_screen"},
     .title = "Рождественский венок",
     .loss_text = "Ой! Часть венка испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть венка и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть венка и получите подарок!",
     .congrats = "Часть венка готова!",
     .final_congrats = "Вы закончили венок!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс венка сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс венка сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить венок вовремя. Надеемся, у вас это получится в следующий раз.",
     .ending_message = "Прекрасная работа! Вы закончили рождественский венок!",
     .character = &RIRE,
     .is_double = true},
    Dinner({.theme = EnumMesaJigsawTheme::CuisineItalia23,
            .main = {"UIMesaJigsawCuisineItalia23",
                     "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_main_screen"},
            .loss = {"UIMesaJigsawLossConfirmationCuisineItalia23",
                     "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_lose_wnd"},
            .intro = {"UIMesaJigsawCuisineItalia23Intro",
                      "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_story_screen"},
            .ending = {"UIMesaJigsawLocationCuisineItalia23",
                       "ui/event/puzzle/10_cuisine_italia23/puzzle_cuisine_italia23_story_screen"}}),
    Dinner({.theme = EnumMesaJigsawTheme::Cuisine2Hawaii23,
            .main = {"UIMesaJigsawCuisine2Hawaii23",
                     "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_main_screen"},
            .loss = {"UIMesaJigsawLossConfirmationCuisine2Hawaii23",
                     "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_lose_wnd"},
            .intro = {"UIMesaJigsawCuisine2Hawaii23Intro",
                      "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_story_screen"},
            .ending = {"UIMesaJigsawLocationCuisine2Hawaii23",
                       "ui/event/puzzle/11_cuisine_hawaii23/puzzle_cuisine_hawaii23_story_screen"}}),
};

}  // namespace

// A result of 0 stands both for a theme without a dress and for a dress that the settings don't
// know, so a mistyped name looks the same as none.
std::uint32_t MesaJigsawTheme::DressId() const {
  // The empty name is settled first, so G::self and its settings are needed only for a theme that
  // names a dress. The search runs at each call and nothing is cached, so the answer follows the
  // settings then in force.
  const auto* const found = dress.empty() ? nullptr : G::self->conf->Find<ConfBase>(std::string_view(dress));
  return found ? found->id : 0;
}

// The span refers to the static table, so it stays valid after the call. Its entries are constant
// and come in the table's order, Pillow first.
std::span<const MesaJigsawTheme> JigsawThemes() {
  return THEMES;
}

const MesaJigsawTheme& FindJigsawTheme(EnumMesaJigsawTheme theme, std::int32_t parts) {
  // Compares the theme field of the entries in turn and takes the first match, so a second entry
  // with the same theme would never be found here.
  const auto found = std::ranges::find(THEMES, theme, &MesaJigsawTheme::theme);
  if (found != std::end(THEMES)) return *found;
  // For a theme without an entry, 10 parts give the pillow and 11 give the first double theme. The
  // second search is dereferenced straight away, so the table must keep at least one entry with
  // is_double.
  return parts <= PILLOW_PARTS ? THEMES[0] : *std::ranges::find(THEMES, true, &MesaJigsawTheme::is_double);
}

}  // namespace game
