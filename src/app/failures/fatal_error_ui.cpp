/*
 * Shows a single dialog after a fatal failure, offering support and, except on iOS, a way to quit.
 * The game may have failed at any stage of its start, so the language and the game object are
 * checked before use.
 */
#include "app/failures/fatal_error_ui.h"

#include <utility>

#include "app/failures/native_popups.h"
#include "app/root.h"
#include "common/l.h"
#include "common/platform.h"
#include "engine/device/program.h"
#include "services/tech_support.h"

namespace game {

std::string FatalErrorUI::TxtTitle() {
  return L::T("Произошла ошибка");
}
std::string FatalErrorUI::TxtMessage() {
  return L::T(
      "Ой! Кажется, что-то пошло не так, и произошла ошибка. Попробуйте перезапустить игру. Если ошибка повторяется, "
      "свяжитесь со службой поддержки игры");
}
std::string FatalErrorUI::TxtContactSupport() {
  return L::T("Написать в поддержку");
}
std::string FatalErrorUI::TxtQuit() {
  return L::T("Выйти");
}

void FatalErrorUI::Show() {
  if (std::exchange(shown, true)) return;
  if (!L::IN_GAME) Root::LoadLanguage();  // the start failed before it came to that
  // The false says that this button doesn't finish the dialog: NativePopups shows it again once
  // the support window has closed.
  const NativePopups::Btn contact{TxtContactSupport(), ContactSupport, false};
  // RequestQuit is also the dismiss action, so the back key quits as the button does.
  if (Platform::IsiOS())  // an application can't close itself there
    NativePopups::ShowMessage(TxtTitle(), TxtMessage(), contact, nullptr);
  else
    NativePopups::ShowChoice(TxtTitle(), TxtMessage(), contact, {TxtQuit(), RequestQuit, true}, RequestQuit);
}

void FatalErrorUI::ContactSupport() {
  // Without tech support the press does nothing, and the popup returns a frame later.
  if (G::self && G::self->tech_support) G::self->tech_support->Contact(EnumTechSupportPlacement::FatalErrorDialog);
}

}  // namespace game
