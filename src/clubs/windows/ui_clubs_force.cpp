/*
 * Offers a list of clubs to join, or to change to, under two window names that share one class.
 * Opening is skipped while clubs are locked and otherwise waits for the HUD. Start builds the
 * player's data, writes the texts and lets ListClubs fill the rows; a row opens the club's page,
 * with this window as its opener and hub. OnJoinComplete ends the path by closing the window and
 * handling the first-join reward, which leads on to the hub.
 */
#include "clubs/windows/ui_clubs_force.h"

#include <utility>

#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/club_entry.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

const std::string FORCE_PANEL = "object_anchor/object_anim/";
const std::string INDICATOR = "object_anchor/connection_indicator";
constexpr std::int32_t NO_CLUB_TYPE = -1;

Task<void> OpenWhenAtHome(const char* name, EnumJoinClubFunnelOpenUI from, std::function<void()> and_then) {
  // Looks again once per frame until the HUD is there. The hub is tested after each wait, because
  // it can vanish in between.
  while (UIClubsHub::HudNotExists()) {
    co_await NextFrame{};
    if (!G::self->clubs_hub) co_return;  // the game restarts
  }
  const auto init = [from, and_then](UIClubsForce& window) {
    window.open_ui_analytics_event = from;
    window.AddCloseCb(and_then);
  };
  UI::OpenAsync<UIClubsForce>(WindowClass::Named(name), {.init = init}).Forget();
}

// `and_then` also runs when the window stays closed, so that its caller can go on.
void OpenUnlessLocked(const char* name, EnumJoinClubFunnelOpenUI from, std::function<void()> and_then) {
  if (!UIClubsHubBase::TellIfLocked()) return OpenWhenAtHome(name, from, std::move(and_then)).Forget();
  if (and_then) and_then();
}

}  // namespace

void UIClubsForceJoin::Open(std::function<void()> and_then) {
  OpenUnlessLocked(UIClubsForce::JOIN, EnumJoinClubFunnelOpenUI::ForceJoin, std::move(and_then));
}

void UIClubsForceChange::Open(EnumJoinClubFunnelOpenUI open_ui_analytics_event, std::function<void()> and_then) {
  OpenUnlessLocked(UIClubsForce::CHANGE, open_ui_analytics_event, std::move(and_then));
}

void UIClubsForce::Start() {
  UIClubsHubBase::Start();
  // ListClubs sends me.level and OpenInfoClub passes me on, so it has to be set before either
  // runs.
  me = UIClubsHelper::MakeMe();
  Part(FORCE_PANEL + "no_clubs").Hide();
  Part(FORCE_PANEL + "no_clubs/text").Write(L::T("К сожалению, сейчас нет подходящих клубов."));
  Part(INDICATOR).Hide();
  Part(FORCE_PANEL + "close_btn").OnPress([this] { CloseSelf(); });
  InitText();
  Part(FORCE_PANEL + "clubs_list_scroll_view/viewport/bubbles/bubble").Hide();
  ListClubs().Forget();
  UIClubsHelper::CheckRequestsToPrivateClubs(*G::self->clubs_hub, *G::self->limits);
  SendGameAnalyticsEvent(EnumJoinClubFunnelEvent::UIShow, NO_CLUB_TYPE);
}

void UIClubsForce::InitText() {
  const ClubsHub& hub = *G::self->clubs_hub;
  // Being opened for a change is not enough: without a last_club there is no name for the text
  // below, and the window speaks of joining instead.
  const bool has_club = is_change() && hub.last_club;  // who has left it for another may still be on the way
  Part(FORCE_PANEL + "title/text").Write(L::T(has_club ? "Смените клуб" : "Вступить в клуб"));
  const std::int64_t first_reward = GetAvailableItem({hub.config().first_time_join_reward}).amount;
  // A player who is changing clubs gets no reward text. For a reward of 100, has_reward is true
  // only if has_club is false and the player was never in a club; otherwise text_top_change is
  // shown.
  const bool has_reward = first_reward != 0 && !has_club && !ClubsHub::WasAtClubAnywhere(*G::self->limits);
  Part(FORCE_PANEL + "text_top_enter").Show(has_reward);
  Part(FORCE_PANEL + "text_top_change").Show(!has_reward);
  Part(FORCE_PANEL + "text_top_enter/text")
      .Write(
          L::T("Получайте жизни от других участников клуба,\nпризы в конкурсах и <sprite=0><color=#a8090c>{0}</color> "
               "прямо сейчас",
               {first_reward}));
  Part(FORCE_PANEL + "text_top_change/text")
      .Write(has_club
                 ? L::T("В вашем клубе {0} сейчас мало активных игроков. Переходите в более активный клуб, играйте и "
                        "получайте награды за клубные конкурсы. /note {0} - club name",
                        {UIClubsHelper::Coloured(hub.last_club->name)})
                 : L::T("Получайте жизни от других участников и призы в конкурсах!"));
}

Task<void> UIClubsForce::ListClubs() {
  const Ref self(this);
  RPC_CLUB_LIST call;
  call.req.min_level = me.level;
  call.req.lang = L::language();
  const bool are_there = co_await clubs_api->Call(call);
  if (!self) co_return;
  if (!are_there) co_return UIClubsHelper::ShowMsgError(Part(INDICATOR));
  const std::optional<ClubInfo>& own = G::self->clubs_hub->last_club;
  // The player's own club is removed before the rows are made and before the test for an empty
  // list. With own club 7, a reply of 5 and 7 gives one row, and a reply of only 7 shows
  // "no_clubs".
  if (own) std::erase_if(call.rsp.clubs, [id = own->id](const ClubInfo& club) { return club.id == id; });
  for (const ClubInfo& club : call.rsp.clubs) AddClubEntry(club);
  Part(FORCE_PANEL + "no_clubs").Show(call.rsp.clubs.empty());
}

void UIClubsForce::AddClubEntry(const ClubInfo& club) {
  // The handler copies the club, because the reply it comes from is gone once ListClubs has
  // finished.
  ClubEntry::Add(Part(FORCE_PANEL + "clubs_list_scroll_view/viewport/bubbles/bubble"), club,
                 [this, club] { OpenInfoClub(club); });
}

void UIClubsForce::OpenInfoClub(const ClubInfo& club) {
  // The exchange returns the old flag and clears it. The first press thus sends UIBtnInfoOnce and
  // UIBtnInfo, and later presses send UIBtnInfo alone.
  if (std::exchange(is_first_show_club_info, false))
    SendGameAnalyticsEvent(EnumJoinClubFunnelEvent::UIBtnInfoOnce, NO_CLUB_TYPE);
  SendGameAnalyticsEvent(EnumJoinClubFunnelEvent::UIBtnInfo, std::int32_t(club.type));
  UIClubsHelper::OpenInfo(*G::self->clubs_hub, {.opener = this,
                                                .club_id = club.id,
                                                .me = me,
                                                .ui_hub = this,
                                                .open_ui_analytics_event = open_ui_analytics_event,
                                                .force_exit = is_change()});
}

// The window closes before the reward is dealt with, so the hub does not open on top of it. The
// callback captures nothing and can therefore run after this window is gone.
void UIClubsForce::OnJoinComplete() {
  CloseSelf();
  UIClubsHelper::GrantFirstTimeJoinRewardIfPossible(*G::self->limits, G::self->clubs_hub->config(),
                                                    [] { UIClubsHub::Open(); });
}

}  // namespace game
