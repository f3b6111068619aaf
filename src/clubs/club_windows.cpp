/*
 * Gives other features a plain function for each club window or row that they need, so that they
 * don't depend on the windows' own headers. Two of them decide something first: OpenClubsIfOnline
 * looks at the connection, and TryOpenFreeLives at the player's lives and mail. The rest pass
 * their arguments on, and the callbacks are moved rather than copied.
 */
#include "clubs/club_windows.h"

#include <utility>

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_gifts.h"
#include "clubs/windows/ui_club_invitation.h"
#include "clubs/windows/ui_club_transfer_club_ownership.h"
#include "clubs/windows/ui_clubs_announcement.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "progression/inventory/stock_regenerators.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "ui/dialogs/ui_maintenance.h"

namespace game {

void OpenClubs(bool wait_other_ui) {
  UIClubsHub::Open({.wait_other_ui = wait_other_ui});
}

void OpenClubsIfOnline(bool wait_other_ui) {
  if (Platform::InternetIsTurnedOff()) return TellClubsNeedConnection();
  OpenClubs(wait_other_ui);
}

void TellClubsNeedConnection() {
  UIMaintenance::Show(L::T("Извините!"), L::T("Нет доступа к клубам. Пожалуйста, проверьте подключение к интернету."),
                      L::T("Ой! Кажется, что-то сломалось!"), nullptr, "", true);
}

void AnnounceClubs(bool wait_other_ui) {
  UIClubsAnnouncement::Open(wait_other_ui);
}

void OpenClubGifts() {
  UIClubGifts::Open();
}

bool TryOpenFreeLives() {
  const G& g = *G::self;
  const PeriodicRegenerator& lives = *g.player_lives;
  // With a maximum of five, for example, three lives pass this test, while five or none end it
  // here.
  if (lives.IsMax() || lives.IsUnlimited() || lives.GetCurrentValue() == 0) return false;
  const bool has_some =
      g.clubs_hub->gifts.HasUnclaimedLifes() || g.rewarded_ads->IsReady(EnumAdPlacement::ClubsLivesInbox);
  // A ready ad is enough even if no gift holds a life. Without clubs to join, neither opens the
  // inbox.
  if (!has_some || !g.clubs_hub->HasClubsToJoin()) return false;
  OpenClubGifts();
  return true;
}

void OpenClubPage(UIWindowBase& opener, std::uint32_t club_id) {
  UIClubsHelper::InfoRequest request;
  // The request holds a bare pointer to the opener, which has to live as long as the request is in
  // use.
  request.opener = &opener;
  request.club_id = club_id;
  request.me = UIClubsHelper::MakeMe();
  UIClubsHelper::OpenInfo(*G::self->clubs_hub, std::move(request));
}

void UrgeToJoinClub(std::function<void()> and_then) {
  UIClubsForceJoin::Open(std::move(and_then));
}

void UrgeToChangeClub(EnumJoinClubFunnelOpenUI opened_from, std::function<void()> and_then) {
  UIClubsForceChange::Open(opened_from, std::move(and_then));
}

void ShowClubInvitation(const DataClubInvite& invite, std::function<void()> on_close) {
  UIClubInvitation::Open(invite, std::move(on_close));
}

void ShowClubTransfer(EnumPendingPurpose purpose, std::function<void()> on_close) {
  UIClubTransferClubOwnership::Open(purpose, std::move(on_close));
}

void ShowPlayersClub(SceneObject& row, const ConfClubs& conf, bool has_club, const std::string& name, ClubFlag flag) {
  UIClubsHelper::FillPlayersClub(row, conf, has_club, name, flag);
}

}  // namespace game
