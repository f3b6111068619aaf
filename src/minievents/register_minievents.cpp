#include "minievents/register_minievents.h"

#include "minievents/windows/ui_mesa_avatar_reward.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterMiniEvents() {
  WindowClass::Register<UIMesaAvatarPreview>();
  WindowClass::Register<UIMesaAvatarReward>();
  RegisterAdvent();
  RegisterFosterKid();
  RegisterHoroscope();
  RegisterJigsaw();
  RegisterNestling();
  RegisterSerial();
}

}  // namespace game
