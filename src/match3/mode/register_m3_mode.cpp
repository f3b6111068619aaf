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

void RegisterStartWindows() {
  WindowClass::Register<UIM3LevelDescription>();
  WindowClass::Register<UIM3LevelDescriptionNormal>({.prefab = "ui/m3_level_description"});
  WindowClass::Register<UIM3LevelDescriptionHard>({.prefab = "ui/m3_level_description_hard"});
  WindowClass::Register<UIM3LevelDescriptionVeryHard>({.prefab = "ui/m3_level_description_veryhard"});
  WindowClass::Register<UIM3LevelDescriptionBonus>({.prefab = "ui/m3_level_description_bonus_level"});
  WindowClass::Register<UIM3LevelDescriptionFosterKid>({.prefab = "ui/m3_level_description_event_baby"});
  WindowClass::Register<UIM3LevelDescriptionNestling>({.prefab = "ui/m3_level_description_nestling21"});
  WindowClass::Register<UIM3LevelDescriptionHoroscopeDisposable>(
      {.prefab = "ui/event/horoscope/m3_level_description_horoscope_special"});
  WindowClass::Register<UIM3LevelDescriptionHoroscopeCommon>(
      {.prefab = "ui/event/horoscope/m3_level_description_horoscope"});
  WindowClass::Register<UIM3Start>();
  WindowClass::Register<UIM3StartNormal>({.prefab = "ui/m3_level_start"});
  WindowClass::Register<UIM3StartHard>({.prefab = "ui/m3_level_start_hard"});
  WindowClass::Register<UIM3StartVeryHard>({.prefab = "ui/m3_level_start_veryhard"});
}

void RegisterEndWindows() {
  WindowClass::Register<UIM3Win>();
  WindowClass::Register<UIM3WinNormal>({.prefab = "ui/m3_level_win"});
  WindowClass::Register<UIM3WinHard>({.prefab = "ui/m3_level_win_hard"});
  WindowClass::Register<UIM3WinVeryHard>({.prefab = "ui/m3_level_win_veryhard"});
  WindowClass::Register<UIM3Loss>();
  WindowClass::Register<UIM3LossNormal>({.prefab = "ui/m3_level_win"});
  WindowClass::Register<UIM3LossHard>({.prefab = "ui/m3_level_win_hard"});
  WindowClass::Register<UIM3LossVeryHard>({.prefab = "ui/m3_level_win_veryhard"});
  WindowClass::Register<UIM3LossBuyMoves>();
  WindowClass::Register<UIM3LossBuyMovesNormal>({.prefab = "ui/failed_screen"});
  WindowClass::Register<UIM3LossBuyMovesHard>({.prefab = "ui/failed_screen_hard"});
  WindowClass::Register<UIM3LossBuyMovesVeryHard>({.prefab = "ui/failed_screen_veryhard"});
  WindowClass::Register<UIM3LossBuyMovesFosterKid>({.prefab = "ui/failed_screen"});
  WindowClass::Register<UIM3LossBuyMovesNestling>({.prefab = "ui/failed_screen"});
  WindowClass::Register<UIM3Quit>();
  WindowClass::Register<UIM3QuitNormal>({.prefab = "ui/quit_screen"});
  WindowClass::Register<UIM3QuitHard>({.prefab = "ui/quit_screen_hard"});
  WindowClass::Register<UIM3QuitVeryHard>({.prefab = "ui/quit_screen_veryhard"});
  WindowClass::Register<UIM3QuitFosterKid>({.prefab = "ui/quit_screen"});
  WindowClass::Register<UIM3QuitNestling>({.prefab = "ui/quit_screen"});
  WindowClass::Register<UIM3QuitHoroscope>({.prefab = "ui/quit_screen"});
  WindowClass::Register<UIM3VictorySummaryBase>();
  WindowClass::Register<UIM3SimpleVictorySummary>();
  WindowClass::Register<UIM3VictorySummary>({.prefab = "ui/you_won_screen"});
  WindowClass::Register<UIM3VictorySummaryBonus>({.prefab = "ui/you_won_bonus_level_screen"});
  WindowClass::Register<UIM3VictorySummaryWithRewards>({.prefab = "ui/you_won_screen_new"});
  WindowClass::Register<UIM3VictoryFosterKid>({.prefab = "ui/event/baby/baby_reward_screen"});
  WindowClass::Register<UIM3VictoryNestling>({.prefab = "ui/event/nestling21/nestling21_reward_screen"});
  WindowClass::Register<UIM3VictoryHoroscope>({.prefab = "ui/event/nestling21/nestling21_reward_screen"});
}

}  // namespace

void RegisterM3Mode() {
  RegisterStartWindows();
  RegisterEndWindows();
  NeedsOpener::Add<UIM3LevelDescription, UIM3Start, UIM3LossBuyMoves, UIM3Quit, UIM3VictorySummaryBase,
                   UIM3VictoryFosterKid>();
  const WindowClass::BesideTheStory here;  // levels go on without these
  WindowClass::Register<UIBoosterOffer>({.prefab = "ui/booster_for_difficult_level", .type = UIType::DIALOG});
  WindowClass::Register<UIBuyingBoosters>({.prefab = "ui/buying_boosters", .type = UIType::DIALOG});
  WindowClass::Register<UILastLevel>({.prefab = "ui/stay_with_us", .sorting_layer = "System"});
  WindowClass::Register<UIMovesReward>({.prefab = "ui/advertising_moves", .type = UIType::NONE});
}

}  // namespace game
