#include "minievents/jigsaw/jigsaw_themes.h"

#include <algorithm>

#include "common/g.h"
#include "save/configs.h"

namespace game {
namespace {

template <UIAvatarSpec (*make)(const std::string&, const std::string&)>
UIAvatarSpec Undressed(const std::string& clip, const std::string& idle_clip, std::uint32_t) {
  return make(clip, idle_clip);
}

const MesaJigsawCharacter RIRE{[](const std::string& clip, const std::string& idle_clip, std::uint32_t) {
                                 return UIAvatarSpec::Rire(clip, idle_clip);
                               },
                               "win_reward_idle",
                               "win",
                               "win_reward_idle",
                               "lose",
                               "lose_idle"};
const MesaJigsawCharacter HILL{[](const std::string& clip, const std::string& idle_clip, std::uint32_t) {
                                 return UIAvatarSpec::Hill(clip, idle_clip);
                               },
                               "hill_happy_window_idle",
                               "hill_happy_window",
                               "hill_happy_window_idle",
                               "hill_sad_window",
                               "hill_sad_window_idle"};
const MesaJigsawCharacter SLAGGER{UIAvatarSpec::Slagger,      "slagger_stay_idle_simple", "slagger_happy_window",
                                  "slagger_stay_idle_simple", "slagger_sad_window",       "slagger_sad_window_idle"};
const MesaJigsawCharacter JAMES{Undressed<UIAvatarSpec::James>, "james_window_happy_idle", "james_window_happy",
                                "james_window_happy_idle",      "james_window_sad",        "james_window_sad_idle"};
const MesaJigsawCharacter JOE{Undressed<UIAvatarSpec::Jos>, "joe_window_happy_idle", "joe_window_happy",
                              "joe_window_happy_idle",      "joe_window_sad",        "joe_window_sad_idle"};

// Fireworks adds what both fireworks have in common.
MesaJigsawTheme Fireworks(MesaJigsawTheme theme) {
  theme.loss_text = "Ой! Часть фейерверка испорчена!";
  theme.prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть фейерверка и получите подарок!";
  theme.final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть фейерверка и получите подарок!";
  theme.congrats = "Часть фейерверка готова!";
  theme.final_congrats = "Вы закончили фейерверк!";
  theme.last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс фейерверка сбросится на начало!!!!";
  theme.step_bubble = "Ой! Если сдадитесь сейчас, то прогресс фейерверка сбросится до {0} шага!";
  theme.loss_message =
      "В этот раз вы не успели вовремя запустить фейерверк. Надеемся, у вас это получится в следующий раз.";
  theme.intro_message = "Помогите Шлаккеру подготовить фейерверк и получите ценные награды!";
  theme.character = &SLAGGER;
  theme.character_icon = "ui_safe_area/character_icon";
  theme.fragment_prefix = "part";
  theme.highlights_when_open = true;
  return theme;
}

// Dinner adds what both dinners have in common.
MesaJigsawTheme Dinner(MesaJigsawTheme theme) {
  theme.milestone = "UIMesaJigsawMilestoneCuisine";
  theme.title = "Поэзия вкуса";
  theme.loss_text = "Ой! Часть блюд испорчена!";
  theme.prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть блюд и получите подарок!";
  theme.final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть блюд и получите подарок!";
  theme.congrats = "Часть блюд готова!";
  theme.final_congrats = "Ужин готов!";
  theme.last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс сбросится на начало!";
  theme.step_bubble = "Ой! Если сдадитесь сейчас, то прогресс сбросится до {0} шага";
  theme.loss_message = "В этот раз не удалось приготовить ужин вовремя. Надеемся, у вас это получится в следующий раз.";
  theme.intro_title = "Поэзия вкуса";
  theme.intro_message = "Помогите Хилл приготовить роскошный ужин и получите ценные награды!";
  theme.character = &HILL;
  theme.is_double = true;
  return theme;
}

constexpr std::int32_t PILLOW_PARTS = 10;

const MesaJigsawTheme THEMES[] = {
    {.theme = EnumMesaJigsawTheme::Pillow,
     .main = "UIMesaJigsawPillow",
     .loss = "UIMesaJigsawLossConfirmationPillow",
     .milestone = "UIMesaJigsawMilestonePillow",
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
     .character = &RIRE,
     .milestone_clip = "pleased",
     .fragments_root = "ui_safe_area/pillow_anim",
     .fragment_prefix = "puzzle_01_pillow_part",
     .image_layer = "image"},
    {.theme = EnumMesaJigsawTheme::Sculpture,
     .main = "UIMesaJigsawSculpture",
     .loss = "UIMesaJigsawLossConfirmationSculpture",
     .milestone = "UIMesaJigsawMilestoneSculpture",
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
     .character = &RIRE,
     .milestone_clip = "pleased",
     .fragment_prefix = "puzzle_02_sculpture_part",
     .image_layer = "image"},
    {.theme = EnumMesaJigsawTheme::Cake,
     .main = "UIMesaJigsawCake",
     .loss = "UIMesaJigsawLossConfirmationCake",
     .milestone = "UIMesaJigsawMilestoneCake",
     .intro = "UIMesaJigsawCakeIntro",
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
               .main = "UIMesaJigsawStPatrick",
               .loss = "UIMesaJigsawLossConfirmationStPatrick",
               .milestone = "UIMesaJigsawMilestoneStPatrick",
               .intro = "UIMesaJigsawStPatrickIntro",
               .title = "Фейерверк ко дню Святого Патрика",
               .intro_title = "Фейерверк ко дню Святого Патрика",
               .dress = "@item/clothing/slagger/slagger_leprikon"}),
    Fireworks({.theme = EnumMesaJigsawTheme::Fireworks22,
               .main = "UIMesaJigsawFireworks",
               .loss = "UIMesaJigsawLossConfirmationFireworks",
               .milestone = "UIMesaJigsawMilestoneFireworks",
               .intro = "UIMesaJigsawFireworksIntro",
               .title = "Дворцовый фейерверк",
               .intro_title = "Фейерверк на праздник!",
               .dress = "@item/clothing/slagger/slagger_default_suit"}),
    {.theme = EnumMesaJigsawTheme::Bouquet22,
     .main = "UIMesaJigsawBouquet",
     .loss = "UIMesaJigsawLossConfirmationBouquet",
     .milestone = "UIMesaJigsawMilestoneBouquet",
     .title = "Букет для Джейн",
     .loss_text = "Ой! Часть букета испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть букета и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть букета и получите подарок!",
     .congrats = "Часть букета готова!",
     .final_congrats = "Вы закончили букет!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс вазы сбросится на начало!!!!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс букета сбросится до {0} шага!",
     .loss_message = "В этот раз вы не успели вовремя закончить букет. Надеемся, у вас это получится в следующий раз.",
     .character = &JAMES,
     .is_double = true,
     .first_part_loss_text = "Ой! Часть вазы испорчена!",
     .first_part_prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть вазы и получите подарок!",
     .first_part_congrats = "Часть вазы готова!",
     .first_part_end = "Вы закончили вазу!",
     .first_part_bubble = "Ой! Если сдадитесь сейчас, то прогресс вазы сбросится до {0} шага!"},
    {.theme = EnumMesaJigsawTheme::StainedGlass22,
     .main = "UIMesaJigsawStainedGlass",
     .loss = "UIMesaJigsawLossConfirmationStainedGlass",
     .milestone = "UIMesaJigsawMilestoneStainedGlass",
     .title = "Витраж",
     .loss_text = "Ой! Часть витража испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть витража и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть витража и получите подарок!",
     .congrats = "Часть витража готова!",
     .final_congrats = "Вы закончили витраж!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс витража сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс витража сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить витраж вовремя. Надеемся, у вас это получится в следующий раз.",
     .character = &JOE,
     .is_double = true},
    {.theme = EnumMesaJigsawTheme::PersianRug22,
     .main = "UIMesaJigsawPersianRug",
     .loss = "UIMesaJigsawLossConfirmationPersianRug",
     .milestone = "UIMesaJigsawMilestonePersianRug",
     .title = "Персидский ковер",
     .loss_text = "Ой! Часть ковра испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть ковра и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть ковра и получите подарок!",
     .congrats = "Часть ковра готова!",
     .final_congrats = "Вы закончили ковер!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс ковра сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс ковра сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить ковер вовремя. Надеемся, у вас это получится в следующий раз.",
     .character = &RIRE,
     .is_double = true,
     .text_loose = "ui_safe_area/text_loose"},
    {.theme = EnumMesaJigsawTheme::ChristmasWreath22,
     .main = "UIMesaJigsawChristmasWreath22",
     .loss = "UIMesaJigsawLossConfirmationChristmasWreath22",
     .milestone = "UIMesaJigsawMilestoneChristmasWreath22",
     .title = "Рождественский венок",
     .loss_text = "Ой! Часть венка испорчена!",
     .prompt = "Пройдите еще {0} уровень подряд без поражений. Соберите часть венка и получите подарок!",
     .final_prompt = "Пройдите еще {0} уровень подряд без поражений. Закончите часть венка и получите подарок!",
     .congrats = "Часть венка готова!",
     .final_congrats = "Вы закончили венок!",
     .last_life_bubble = "Ой! Если сдадитесь сейчас, то прогресс венка сбросится на начало!",
     .step_bubble = "Ой! Если сдадитесь сейчас, то прогресс венка сбросится до {0} шага",
     .loss_message = "В этот раз не удалось закончить венок вовремя. Надеемся, у вас это получится в следующий раз.",
     .character = &RIRE,
     .is_double = true},
    Dinner({.theme = EnumMesaJigsawTheme::CuisineItalia23,
            .main = "UIMesaJigsawCuisineItalia23",
            .loss = "UIMesaJigsawLossConfirmationCuisineItalia23",
            .intro = "UIMesaJigsawCuisineItalia23Intro"}),
    Dinner({.theme = EnumMesaJigsawTheme::Cuisine2Hawaii23,
            .main = "UIMesaJigsawCuisine2Hawaii23",
            .loss = "UIMesaJigsawLossConfirmationCuisine2Hawaii23",
            .intro = "UIMesaJigsawCuisine2Hawaii23Intro"}),
};

}  // namespace

std::uint32_t MesaJigsawTheme::DressId() const {
  const auto* const found = dress.empty() ? nullptr : G::self->conf->Find<ConfBase>(std::string_view(dress));
  return found ? found->id : 0;
}

std::span<const MesaJigsawTheme> JigsawThemes() {
  return THEMES;
}

const MesaJigsawTheme& FindJigsawTheme(EnumMesaJigsawTheme theme, std::int32_t parts) {
  const auto found = std::ranges::find(THEMES, theme, &MesaJigsawTheme::theme);
  if (found != std::end(THEMES)) return *found;
  return parts <= PILLOW_PARTS ? THEMES[0] : *std::ranges::find(THEMES, true, &MesaJigsawTheme::is_double);
}

}  // namespace game
