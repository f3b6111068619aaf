// The club's icon: one face for members, one for everybody else.
#include "clubs/club_windows.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "progression/inventory/limits.h"
#include "ui/place.h"
#include "world/hud/ui_idle_hud.h"

namespace game {

void UIIdleHud::InitClubIcon() {
  const Place icon = BottomPanel()["club_icon_anchor/club_icon_anim"];
  club_opened_button = icon["club_icon_opened"];
  club_closed_button = icon["club_icon_closed"];
  for (const Place face : {club_opened_button.Get(), club_closed_button.Get()}) {
    face.Hide();
    ShowMark(face["club_icon_mark"], false);
  }
  club_opened_button.OnPress(OnOpenedClubClick);
  club_closed_button.OnPress(OnClosedClubClick);
}

// CheckClubsAvailability hides the closed icon where nothing is behind it.
void UIIdleHud::CheckClubsAvailability() {
  const ClubsHub& clubs = *G::self->clubs_hub;
  const bool opened = clubs.AreClubsUnlocked(*levels_manager) && clubs.last_club;
  club_opened_button.Show(opened);
  club_closed_button.Show(!opened && clubs.HasClubsToJoin());
}

void UIIdleHud::CheckClubNotification() {
  const ClubsHub& clubs = *G::self->clubs_hub;
  Limits& limits = *G::self->limits;
  if (club_opened_button->IsActiveSelf())
    ShowMark(club_opened_button["club_icon_mark"], clubs.HasJoinedPrivateClub(limits) || clubs.HasNewMessages());
  if (club_closed_button->IsActiveSelf())
    ShowMark(club_closed_button["club_icon_mark"], clubs.BecameAvailable(*levels_manager, limits, G::GetTimeStamp()));
}

void UIIdleHud::CheckMyLastClub() {
  const ClubsHub& clubs = *G::self->clubs_hub;
  if (!clubs.HasClubs() || !clubs.last_club || clubs.last_club->flag == last_flag_club) return;
  last_flag_club = clubs.last_club->flag;
  club_opened_button["image"].Draw(ClubsHelper::FindClubFlagIcon(clubs.config(), *last_flag_club),
                                   SpriteFit::PreserveHeight);
}

void UIIdleHud::OnOpenedClubClick() {
  OpenClubsIfOnline(true);
}

void UIIdleHud::OnClosedClubClick() {
  const G& g = *G::self;
  const bool knows_clubs =
      g.clubs_hub->WasAtClubAnywhere(*g.limits) || g.limits->HasAnyRelated(EnumLimit::club_priv_club_join_request);
  if (g.clubs_hub->AreClubsUnlocked(*g.m3_levels) && knows_clubs)
    OpenClubsIfOnline(true);
  else
    AnnounceClubs(true);
}

}  // namespace game
