// The windows of the jigsaws: a few classes, and a row for each theme.
#include "minievents/jigsaw/ui_mesa_jigsaw.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_side_windows.h"
#include "minievents/jigsaw/ui_mesa_jigsaw_x2.h"
#include "minievents/register_minievents.h"
#include "ui/windows/window_class.h"

namespace game {
namespace {

// A window without a name is skipped, which is how a theme goes without an intro or an ending.
template <class Window>
void Register(const MesaJigsawTheme::Window& window, const MesaJigsawTheme& theme, UIType type = UIType::WINDOW) {
  if (!window.name.empty()) WindowClass::Register<Window>(window.name, theme, {.prefab = window.layout, .type = type});
}

// MesaUIJigsaw opens the main window as a UIMesaJigsawBase and finds it by theme.main.name, so
// either class chosen here must fit that base and be registered under that name.
void RegisterTheme(const MesaJigsawTheme& theme) {
  if (theme.is_double)
    Register<UIMesaJigsawX2>(theme.main, theme);
  else
    Register<UIMesaJigsaw>(theme.main, theme);
  Register<UIMesaJigsawLossConfirmation>(theme.loss, theme);
  Register<UIMesaJigsawIntro>(theme.intro, theme);
  Register<UIMesaJigsawLocation>(theme.ending, theme);
  Register<UIMesaJigsawMilestone>(theme.milestone, theme, UIType::DIALOG);
}

}  // namespace

// The victory confirmation stands outside the loop because it takes no theme: one registration
// serves all jigsaws, and it is opened by its class, not by a name.
void RegisterJigsaw() {
  for (const MesaJigsawTheme& theme : JigsawThemes()) RegisterTheme(theme);
  WindowClass::Register<UIMesaJigsawVictoryConfirmation>(
      {.prefab = "ui/event/puzzle/01_pillow/puzzle_pillow_intro", .has_tint = false, .is_modal = true});
}

}  // namespace game
