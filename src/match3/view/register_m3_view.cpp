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
  WindowClass::Register<UIBoosterHint>();
  WindowClass::Register<UIBoosterPresentation>();
  WindowClass::Register<UIM3>();
  NeedsOpener::Add<UIBoosterHint, UIBoosterPresentation, UIM3>();
}

}  // namespace game
