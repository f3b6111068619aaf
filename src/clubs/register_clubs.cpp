#include "clubs/register_clubs.h"

#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_club_about_mine.h"
#include "clubs/windows/ui_club_edit.h"
#include "clubs/windows/ui_club_exit.h"
#include "clubs/windows/ui_club_flag.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_club_invitation.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_club_search.h"
#include "clubs/windows/ui_club_send_life.h"
#include "clubs/windows/ui_club_transfer_club_ownership.h"
#include "clubs/windows/ui_clubs_announcement.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterClubs() {
  WindowClass::Register<UIClubAboutGeneric>();
  WindowClass::Register<UIClubAboutMine>();
  WindowClass::Register<UIClubEdit>();
  WindowClass::Register<UIClubExit>();
  WindowClass::Register<UIClubFlag>();
  WindowClass::Register<UIClubGifts>();
  WindowClass::Register<UIClubInvitation>();
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::ACCEPT);
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::ACTIVE);
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::REJECT);
  WindowClass::Register<UIClubSearch>();
  WindowClass::Register<UIClubSendLife>();
  WindowClass::Register<UIClubTransferClubOwnership>();
  WindowClass::Register<UIClubsAnnouncement>();
  WindowClass::Register<UIClubsForce>(UIClubsForce::CHANGE);
  WindowClass::Register<UIClubsForce>(UIClubsForce::JOIN);
  WindowClass::Register<UIClubsHub>();
  NeedsOpener::Add<UIClubInvitation>();
}

}  // namespace game
