#include "minievents/register_minievents.h"

#include "minievents/advent/ui_mesa_advent_side_windows.h"
#include "minievents/foster_kid/ui_mesa_foster_kid_side_windows.h"
#include "minievents/horoscope/ui_mesa_horoscope_side_windows.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/sequence/ui_mesa_sequence_windows.h"
#include "minievents/serial/ui_mesa_serial_rewards.h"
#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "minievents/windows/ui_mesa_replay_window.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterMiniEvents() {
  WindowClass::Register<UIMesaAvatarPreview>({.prefab = "ui/event/_shared/reward_avatar", .type = UIType::DIALOG});
  WindowClass::Register<UIMesaAvatarReward>({.prefab = SharedLayouts::AVATAR_REWARD, .type = UIType::DIALOG});
  RegisterAdvent();
  RegisterFosterKid();
  RegisterHoroscope();
  RegisterJigsaw();
  RegisterNestling();
  RegisterSerial();
  NeedsOpener::Add<UIMesaReplayWindow, UIMesaAddLives, UIMesaAdventFinishConfirmation, UIMesaAdventGuide,
                   UIMesaAdventNotEnoughCurrency, UIMesaFosterKidRestart, UIMesaHoroscopeFinish, UIMesaHoroscopeIntro,
                   UIMesaHoroscopeStart, UIMesaJigsawMilestone, UIMesaJigsawVictoryConfirmation, UIMesaLivesRestored,
                   UIMesaSerialApplyCumulativeRewards, UIMesaSerialCumulativeRewards>();
}

}  // namespace game
