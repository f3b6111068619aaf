/*
 * Lets the player name and set up a new club, then founds it on the server and charges for it. The
 * name field feeds club_name and the settings panel holds the rest; Create joins the two into one
 * request. Of four create buttons one is shown at a time, chosen by whether the name is valid and
 * whether the player has been in a club before. Inventory and limits change only after the server
 * has confirmed the club.
 */
#include "clubs/tabs/create_tab.h"

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/club_settings_panel.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "shop/shop_windows.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"

namespace game {

UIClubsHub::CreateTab::CreateTab(UIClubsHub& ui) : Tab(ui) {
  for (const char* path : {"btn_create", "btn_create_free", "btn_create_lock", "btn_create_free_lock"})
    SetupCreateBtn(path);
  const Place panel = Part("create_club");
  UIHelper::SetupInputPanel(
      panel, "club_name_plate", L::T("Название:"), L::T("Введите название клуба..."),
      [this](const std::string& name) { SubmitClubName(name); }, "", true);
  settings = &panel->GetOrAdd<ClubSettingsPanel>();
  ClubInfo club;
  club.flag = ClubFlag::Flag01;
  club.min_level = std::uint16_t(ui.conf().default_min_level);
  settings->Setup(club, [&ui](std::string message) { ui.ShowFloater(std::move(message)); });
}

std::string UIClubsHub::CreateTab::GetName() const {
  return L::T("Создать");
}

void UIClubsHub::CreateTab::SetupCreateBtn(const char* path) {
  const Place button = Part(path);
  button["image/txt1"].Write(L::T("Создать"));
  // The ending of the name decides what a press does: btn_create_lock tells what is wrong with the
  // name, btn_create founds the club.
  const bool is_locked = std::string_view(path).ends_with("_lock");
  button.OnPress([this, is_locked] {
    if (is_locked)
      ShowMessage();
    else
      Create().Forget();
  });
}

void UIClubsHub::CreateTab::Activate(bool on) {
  // Hidden whether the tab opens or closes, because it has no list; the join and members tabs show
  // these parts themselves.
  ShowParts({"scrolling_plate", "scrolling_plate_curtain"}, false);
  Part("create_club").Show(on);
  if (!on) return HideCreateBtn();
  UIClubsHelper::CloseMsgError(ui.connection_indicator());
  UpdateCreateBtn();
}

void UIClubsHub::CreateTab::SubmitClubName(const std::string& name) {
  club_name = name;
  UpdateCreateBtn();
}

void UIClubsHub::CreateTab::UpdateCreateBtn() {
  const bool was_at_club = ClubsHub::WasAtClubAnywhere(ui.limits());
  const bool is_named = UIClubsHelper::NameProblem(club_name).empty();
  // Zero is shown only for a first club that the player can't afford. With a price of 100 and 40
  // coins, a newcomer sees 0 and a former member 100; with 100 coins both see 100.
  const std::int64_t price = was_at_club || CanPay() ? ClubsHelper::AmountOf(ui.conf().creation_price) : 0;
  for (const char* button : {"btn_create", "btn_create_free", "btn_create_lock", "btn_create_free_lock"})
    if (const Place label = Part(button).Find("image/txt2")) label.Write(UIExtensions::FmtCoins(price));
  Part("btn_create").Show(is_named && was_at_club);
  Part("btn_create_free").Show(is_named && !was_at_club);
  Part("btn_create_lock").Show(!is_named && was_at_club);
  Part("btn_create_free_lock").Show(!is_named && !was_at_club);
}

void UIClubsHub::CreateTab::HideCreateBtn() {
  ShowParts({"btn_create", "btn_create_free", "btn_create_lock", "btn_create_free_lock"}, false);
}

void UIClubsHub::CreateTab::ShowMessage() {
  ui.ShowFloater(UIClubsHelper::NameProblem(club_name));
}

Task<void> UIClubsHub::CreateTab::Create() {
  const Ref self(&ui);
  // Settled before the call and used again after it, so a balance that changes during the wait
  // doesn't alter whether this club is charged for.
  const bool can_pay = CanPay();
  if (!can_pay && ClubsHub::WasAtClubAnywhere(ui.limits())) {
    // The bank may settle after the hub has closed, hence the check. The retry starts Create anew,
    // which looks at the balance again.
    const auto create = [this, self](const SettledItems&) {
      if (self) Create().Forget();
    };
    co_return OpenBank(create, nullptr);
  }
  ui.SendGameAnalyticsEvent(EnumJoinClubFunnelEvent::UIBtnCreate, std::int32_t(settings->club.type));
  RPC_CLUB_MAKE call;
  call.req.info = settings->club;
  // The panel doesn't know the typed name, so it is set on the copy in the request.
  call.req.info.name = club_name;
  call.req.info.lang = L::language();
  call.req.info.country = StatsUtil::GetCountryCode();
  call.req.owner = ui.me;
  const bool is_made = co_await ui.clubs_api->Call(call) && call.rsp.error == Error_CLUB_MAKE::NONE;
  if (!is_made && self) ui.TellFailure(call);  // the answer to an attempt before may have been lost
  if (!is_made) co_return;
  // Runs even if the hub closed during the call, since the club exists by now. It is static and
  // works through G::self, so it needs nothing of the tab.
  PayForClub(can_pay);
  if (!self) co_return;
  ui.SendGameAnalyticsEvent(EnumJoinClubFunnelEvent::Create, std::int32_t(call.req.info.type));
  ui.RefreshMembershipStatus().Forget();
}

bool UIClubsHub::CreateTab::CanPay() {
  const ItemAmount& price = G::self->clubs_hub->config().creation_price;
  // A price of zero is payable without a look at the inventory.
  return ClubsHelper::AmountOf(price) == 0 || G::self->player_inventory->Has(price);
}

// A player who can't pay for the first club owes nothing, and keeps the reward for it.
void UIClubsHub::CreateTab::PayForClub(bool can_pay) {
  G& g = *G::self;
  const ConfClubs& conf = g.clubs_hub->config();
  UIClubsHelper::GiveFirstTimeJoinReward(*g.limits, conf);
  if (can_pay) {
    GameAnalytics::EventBegin<EventCreateClub>();
    g.player_inventory->Spend(conf.creation_price);
    GameAnalytics::EventCommit();
  }
}

}  // namespace game
