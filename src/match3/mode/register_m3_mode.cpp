#include "match3/mode/register_m3_mode.h"

#include "match3/mode/ui_last_level.h"
#include "match3/mode/ui_m3_banners.h"
#include "match3/mode/ui_m3_level_description.h"
#include "match3/mode/ui_m3_loss.h"
#include "match3/mode/ui_m3_quit.h"
#include "match3/mode/ui_m3_victory.h"
#include "ui/window_class.h"

namespace game {
namespace {

template <class... Windows>
void Register() {
  (WindowClass::Register<Windows>(), ...);
}

}  // namespace

void RegisterM3Mode() {
  Register<UIM3LevelDescription, UIM3LevelDescriptionNormal, UIM3LevelDescriptionHard, UIM3LevelDescriptionVeryHard,
           UIM3LevelDescriptionBonus>();
  Register<UIM3Start, UIM3StartNormal, UIM3StartHard, UIM3StartVeryHard>();
  Register<UIM3Win, UIM3WinNormal, UIM3WinHard, UIM3WinVeryHard>();
  Register<UIM3Loss, UIM3LossNormal, UIM3LossHard, UIM3LossVeryHard>();
  Register<UIM3LossBuyMoves, UIM3LossBuyMovesNormal, UIM3LossBuyMovesHard, UIM3LossBuyMovesVeryHard, UIMovesReward>();
  Register<UIM3Quit, UIM3QuitNormal, UIM3QuitHard, UIM3QuitVeryHard>();
  Register<UIM3VictorySummaryBase, UIM3SimpleVictorySummary, UIM3VictorySummary, UIM3VictorySummaryBonus, UILastLevel>();
}

}  // namespace game
