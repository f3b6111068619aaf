/*
 * Opens the clubs hub when there is internet; otherwise a maintenance dialog tells the player to
 * check the connection, and wait_other_ui plays no part.
 */
#include "clubs/open_clubs.h"

#include "clubs/windows/ui_clubs_hub.h"
#include "common/l.h"
#include "common/platform.h"
#include "ui/dialogs/ui_maintenance.h"

namespace game {

void OpenClubsIfOnline(bool wait_other_ui) {
  if (Platform::InternetIsTurnedOff()) return TellClubsNeedConnection();
  UIClubsHub::Open(0, nullptr, wait_other_ui);
}

void TellClubsNeedConnection() {
  UIMaintenance::Show(L::T("Извините!"), L::T("Нет доступа к клубам. Пожалуйста, проверьте подключение к интернету."),
                      L::T("Ой! Кажется, что-то сломалось!"), nullptr, "", true);
}

}  // namespace game
