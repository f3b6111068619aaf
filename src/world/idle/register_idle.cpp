#include "world/idle/register_idle.h"

#include "progression/lives/ui_add_lives.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/hud/mail/ui_mail.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

void RegisterIdle() {
  WindowClass::Register<UIAddLives>({.prefab = "ui/more_lives"});
  WindowClass::Register<UIIdleHud>({.prefab = "ui/idle_screen", .type = UIType::HUD, .has_tint = false});
  WindowClass::Register<UIMail>({.prefab = "ui/letter_user_screen", .has_tint = false});
  NeedsOpener::Add<UIIdleHud, UIMail>();
}

}  // namespace game
