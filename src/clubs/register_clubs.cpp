/*
 * Ties the club window classes to the prefabs they are built from and to their options, such as
 * type, sorting layer and uniqueness. Some entries share a prefab, so a window is told apart by
 * its class, or by class and state, and not by its prefab.
 */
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
  WindowClass::Register<UIClubAboutGeneric>({.prefab = "ui/club_about_scroll", .type = UIType::DIALOG});
  WindowClass::Register<UIClubAboutMine>({.prefab = "ui/club_about", .type = UIType::DIALOG});
  WindowClass::Register<UIClubEdit>({.prefab = "ui/club_transform", .type = UIType::DIALOG});
  // NONE is written out here and for the flag window; entries without a type take whatever the
  // options struct has as its default.
  WindowClass::Register<UIClubExit>({.prefab = "ui/club_exit", .type = UIType::NONE});
  WindowClass::Register<UIClubFlag>({.prefab = "ui/club_simbol", .type = UIType::NONE});
  WindowClass::Register<UIClubGifts>({.prefab = "ui/club_gifts", .type = UIType::DIALOG});
  WindowClass::Register<UIClubInvitation>({.prefab = "ui/club_invite_friends"});
  // One class is registered once for each of three states, and all three are built from the same
  // prefab.
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::ACCEPT, {.prefab = "ui/club_invitation"});
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::ACTIVE, {.prefab = "ui/club_invitation"});
  // Of the three states, only this one turns uniqueness off; the other two keep the default.
  WindowClass::Register<UIClubRequestJoinPrivate>(UIClubRequestJoinPrivate::REJECT,
                                                  {.prefab = "ui/club_invitation", .is_unique = false});
  WindowClass::Register<UIClubSearch>(
      {.prefab = "ui/club_search", .sorting_layer = "Settings", .type = UIType::DIALOG});
  WindowClass::Register<UIClubSendLife>({.prefab = "ui/club_send_life", .type = UIType::DIALOG});
  WindowClass::Register<UIClubTransferClubOwnership>({.prefab = "ui/club_leader"});
  // Shares its prefab with UIClubGifts, so a change to that prefab reaches both windows.
  WindowClass::Register<UIClubsAnnouncement>({.prefab = "ui/club_gifts"});
  WindowClass::Register<UIClubsForce>(UIClubsForce::CHANGE, {.prefab = "ui/club_presentation"});
  WindowClass::Register<UIClubsForce>(UIClubsForce::JOIN, {.prefab = "ui/club_presentation"});
  WindowClass::Register<UIClubsHub>({.prefab = "ui/club_screen"});
  // This is a second step on top of the registration above, and the invitation is the one window
  // here that takes it.
  NeedsOpener::Add<UIClubInvitation>();
}

}  // namespace game
