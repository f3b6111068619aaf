#include "match3/view/register_m3_view.h"

#include "engine/scene/component_class.h"
#include "match3/view/board_focus.h"
#include "match3/view/panels/ui_booster_hint.h"
#include "match3/view/panels/ui_booster_presentation.h"
#include "match3/view/ui_chip.h"
#include "match3/view/ui_m3.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterM3View() {
  ComponentClass::Register<BoardFocus>();
  ComponentClass::Register<ChipInfo>();
  WindowClass::Register<UIM3>({.prefab = "ui/m3", .sorting_layer = "HUD M3", .type = UIType::NONE, .has_tint = false});
  NeedsOpener::Add<UIBoosterHint, UIBoosterPresentation, UIM3>();
  const WindowClass::BesideTheStory here;  // a level goes on without what explains boosters
  WindowClass::Register<UIBoosterHint>({.prefab = "ui/help_boosters_screen", .type = UIType::NONE, .has_tint = false});
  WindowClass::Register<UIBoosterPresentation>({.prefab = "ui/booster_presentation"});
}

}  // namespace game
