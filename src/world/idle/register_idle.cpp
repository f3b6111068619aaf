#include "world/idle/register_idle.h"

#include "progression/lives/ui_add_lives.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/hud/mail/ui_mail.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

void RegisterIdle() {
  WindowClass::Register<UIAddLives>();
  WindowClass::Register<UIIdleHud>();
  WindowClass::Register<UIMail>();
  NeedsOpener::Add<UIIdleHud, UIMail>();
}

}  // namespace game
