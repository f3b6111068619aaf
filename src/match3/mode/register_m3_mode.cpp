#include "match3/mode/register_m3_mode.h"

#include "match3/mode/result/ui_m3_banners.h"
#include "match3/mode/result/ui_m3_loss.h"
#include "match3/mode/result/ui_m3_quit.h"
#include "match3/mode/result/ui_m3_victory_mesa.h"
#include "match3/mode/result/ui_m3_victory_with_rewards.h"
#include "match3/mode/start/ui_booster_offer.h"
#include "match3/mode/start/ui_last_level.h"
#include "match3/mode/start/ui_m3_level_description_variants.h"
#include "match3/view/panels/ui_buying_boosters.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

template <class... Windows>
void Register() {
  (WindowClass::Register<Windows>(), ...);
}

// Windows whose names are made up, or come from a list.
void DescribeM3ModeWindows() {
  WindowClass::Describe({
      {"UIBoosterOffer", {.prefab = "ui/booster_for_difficult_level", .type = UIType::DIALOG}},
      {"UIBuyingBoosters", {.prefab = "ui/buying_boosters", .type = UIType::DIALOG}},
      {"UILastLevel", {.prefab = "ui/stay_with_us", .sorting_layer = "System"}},
      {"UIM3LevelDescriptionBonus", {.prefab = "ui/m3_level_description_bonus_level"}},
      {"UIM3LevelDescriptionFosterKid", {.prefab = "ui/m3_level_description_event_baby"}},
      {"UIM3LevelDescriptionHard", {.prefab = "ui/m3_level_description_hard"}},
      {"UIM3LevelDescriptionHoroscopeCommon", {.prefab = "ui/event/horoscope/m3_level_description_horoscope"}},
      {"UIM3LevelDescriptionHoroscopeDisposable",
       {.prefab = "ui/event/horoscope/m3_level_description_horoscope_special"}},
      {"UIM3LevelDescriptionNestling", {.prefab = "ui/m3_level_description_nestling21"}},
      {"UIM3LevelDescriptionNormal", {.prefab = "ui/m3_level_description"}},
      {"UIM3LevelDescriptionVeryHard", {.prefab = "ui/m3_level_description_veryhard"}},
      {"UIM3LossBuyMovesFosterKid", {.prefab = "ui/failed_screen"}},
      {"UIM3LossBuyMovesHard", {.prefab = "ui/failed_screen_hard"}},
      {"UIM3LossBuyMovesNestling", {.prefab = "ui/failed_screen"}},
      {"UIM3LossBuyMovesNormal", {.prefab = "ui/failed_screen"}},
      {"UIM3LossBuyMovesVeryHard", {.prefab = "ui/failed_screen_veryhard"}},
      {"UIM3LossHard", {.prefab = "ui/m3_level_win_hard"}},
      {"UIM3LossNormal", {.prefab = "ui/m3_level_win"}},
      {"UIM3LossVeryHard", {.prefab = "ui/m3_level_win_veryhard"}},
      {"UIM3QuitFosterKid", {.prefab = "ui/quit_screen"}},
      {"UIM3QuitHard", {.prefab = "ui/quit_screen_hard"}},
      {"UIM3QuitHoroscope", {.prefab = "ui/quit_screen"}},
      {"UIM3QuitNestling", {.prefab = "ui/quit_screen"}},
      {"UIM3QuitNormal", {.prefab = "ui/quit_screen"}},
      {"UIM3QuitVeryHard", {.prefab = "ui/quit_screen_veryhard"}},
      {"UIM3StartHard", {.prefab = "ui/m3_level_start_hard"}},
      {"UIM3StartNormal", {.prefab = "ui/m3_level_start"}},
      {"UIM3StartVeryHard", {.prefab = "ui/m3_level_start_veryhard"}},
      {"UIM3VictoryFosterKid", {.prefab = "ui/event/baby/baby_reward_screen"}},
      {"UIM3VictoryHoroscope", {.prefab = "ui/event/nestling21/nestling21_reward_screen"}},
      {"UIM3VictoryNestling", {.prefab = "ui/event/nestling21/nestling21_reward_screen"}},
      {"UIM3VictorySummary", {.prefab = "ui/you_won_screen"}},
      {"UIM3VictorySummaryBonus", {.prefab = "ui/you_won_bonus_level_screen"}},
      {"UIM3VictorySummaryWithRewards", {.prefab = "ui/you_won_screen_new"}},
      {"UIM3WinHard", {.prefab = "ui/m3_level_win_hard"}},
      {"UIM3WinNormal", {.prefab = "ui/m3_level_win"}},
      {"UIM3WinVeryHard", {.prefab = "ui/m3_level_win_veryhard"}},
      {"UIMovesReward", {.prefab = "ui/advertising_moves", .type = UIType::NONE}},
  });
}

}  // namespace

void RegisterM3Mode() {
  DescribeM3ModeWindows();
  Register<UIM3LevelDescription, UIM3LevelDescriptionNormal, UIM3LevelDescriptionHard, UIM3LevelDescriptionVeryHard,
           UIM3LevelDescriptionBonus, UIM3LevelDescriptionFosterKid, UIM3LevelDescriptionNestling,
           UIM3LevelDescriptionHoroscopeDisposable, UIM3LevelDescriptionHoroscopeCommon>();
  Register<UIM3Start, UIM3StartNormal, UIM3StartHard, UIM3StartVeryHard>();
  Register<UIM3Win, UIM3WinNormal, UIM3WinHard, UIM3WinVeryHard>();
  Register<UIM3Loss, UIM3LossNormal, UIM3LossHard, UIM3LossVeryHard>();
  Register<UIM3LossBuyMoves, UIM3LossBuyMovesNormal, UIM3LossBuyMovesHard, UIM3LossBuyMovesVeryHard,
           UIM3LossBuyMovesFosterKid, UIM3LossBuyMovesNestling>();
  Register<UIM3Quit, UIM3QuitNormal, UIM3QuitHard, UIM3QuitVeryHard, UIM3QuitFosterKid, UIM3QuitNestling,
           UIM3QuitHoroscope>();
  Register<UIM3VictorySummaryBase, UIM3SimpleVictorySummary, UIM3VictorySummary, UIM3VictorySummaryBonus,
           UIM3VictorySummaryWithRewards, UIM3VictoryFosterKid, UIM3VictoryNestling, UIM3VictoryHoroscope>();
  NeedsOpener::Add<UIM3LevelDescription, UIM3Start, UIM3LossBuyMoves, UIM3Quit, UIM3VictorySummaryBase,
                   UIM3VictoryFosterKid>();
  const WindowClass::BesideTheStory here;  // levels go on without these
  Register<UIBoosterOffer, UIBuyingBoosters, UILastLevel, UIMovesReward>();
}

}  // namespace game
