/*
 * Puts up one native dialog, however often the failure is reported. Asking for support leaves it
 * open to return, while leaving and dismissing both request the quit.
 */
#include "app/fatal_error_ui.h"

#include "app/native_popups.h"
#include "common/g.h"
#include "common/l.h"
#include "engine/program.h"
#include "services/tech_support.h"

namespace game {

void FatalErrorUI::Show() {
  if (shown) return;
  shown = true;
  NativePopups::ShowChoice(
      L::T("Произошла ошибка"),
      L::T("Ой! Кажется, что-то пошло не так, и произошла ошибка. Попробуйте перезапустить игру. Если ошибка повторяется, "
           "свяжитесь со службой поддержки игры"),
      {L::T("Написать в поддержку"), ContactSupport, false}, {L::T("Выйти"), RequestQuit, true}, RequestQuit);
}

void FatalErrorUI::ContactSupport() {
  // The failure may come before G::self or its support exists; the button then does nothing.
  if (G::self && G::self->tech_support) G::self->tech_support->Contact(EnumTechSupportPlacement::FatalErrorDialog);
}

}  // namespace game
