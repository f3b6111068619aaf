/*
 * Registers UIIdleHud as an untinted window of type HUD, with its prefab, and adds it to
 * NeedsOpener.
 */
#include "world/idle/register_idle.h"

#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

void RegisterIdle() {
  WindowClass::Register<UIIdleHud>({.prefab = "ui/idle_screen", .type = UIType::HUD, .has_tint = false});
  NeedsOpener::Add<UIIdleHud>();
}

}  // namespace game
