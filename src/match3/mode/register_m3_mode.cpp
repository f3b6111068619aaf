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

}  // namespace

void RegisterM3Mode() {
  Register<UIM3LevelDescription, UIM3LevelDescriptionNormal, UIM3LevelDescriptionHard, UIM3LevelDescriptionVeryHard,
           UIM3LevelDescriptionBonus, UIM3LevelDescriptionFosterKid, UIM3LevelDescriptionNestling,
           UIM3LevelDescriptionHoroscopeDisposable, UIM3LevelDescriptionHoroscopeCommon, UIBoosterOffer,
           UIBuyingBoosters>();
  Register<UIM3Start, UIM3StartNormal, UIM3StartHard, UIM3StartVeryHard>();
  Register<UIM3Win, UIM3WinNormal, UIM3WinHard, UIM3WinVeryHard>();
  Register<UIM3Loss, UIM3LossNormal, UIM3LossHard, UIM3LossVeryHard>();
  Register<UIM3LossBuyMoves, UIM3LossBuyMovesNormal, UIM3LossBuyMovesHard, UIM3LossBuyMovesVeryHard,
           UIM3LossBuyMovesFosterKid, UIM3LossBuyMovesNestling, UIMovesReward>();
  Register<UIM3Quit, UIM3QuitNormal, UIM3QuitHard, UIM3QuitVeryHard, UIM3QuitFosterKid, UIM3QuitNestling,
           UIM3QuitHoroscope>();
  Register<UIM3VictorySummaryBase, UIM3SimpleVictorySummary, UIM3VictorySummary, UIM3VictorySummaryBonus,
           UIM3VictorySummaryWithRewards, UIM3VictoryFosterKid, UIM3VictoryNestling, UIM3VictoryHoroscope,
           UILastLevel>();
  NeedsOpener::Add<UIM3LevelDescription, UIM3Start, UIM3LossBuyMoves, UIM3Quit, UIM3VictorySummaryBase,
                   UIM3VictoryFosterKid>();
}

}  // namespace game
