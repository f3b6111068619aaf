/*
 * Looks up clubs by a typed title and lists them in rows that lead to a club's page. FindClub
 * keeps the server's reply in last_search, ShowItems turns it into rows, and Enter hands a copy to
 * ShowClub and closes the window. If the player leaves the page without joining, ShowClub calls
 * Open with that copy, and Start shows the same results without a new search. Both server calls go
 * through the hub's clubs_api, so the window needs a living hub.
 */
#include "clubs/windows/ui_club_search.h"

#include <utility>

#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "clubs/windows/ui_clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "records/net/club_calls.h"
#include "ui/place.h"
#include "ui/players/ui_helper.h"
#include "ui/ui.h"

namespace game {
namespace {

const std::string SEARCH_PANEL = "club_search_pivot/club_search_anim/";
const std::string LIST = SEARCH_PANEL + "clubs_list_scroll_view/viewport/";

}  // namespace

void UIClubSearch::Open(UIClubsHub& ui_hub, std::vector<ClubInfo> last_search) {
  const auto init = [hub = Ref(&ui_hub), last_search = std::move(last_search)](UIClubSearch& window) {
    window.ui_hub = hub;
    window.last_search = last_search;
  };
  UI::OpenAsync<UIClubSearch>({.init = init}).Forget();
}

void UIClubSearch::Start() {
  Part(SEARCH_PANEL + "title/text").Write(L::T("Найти клуб"));
  for (const char* part : {"club_dialog_pivot", "connection_indicator"}) Part(SEARCH_PANEL + part).Hide();
  Part(SEARCH_PANEL + "close_btn").OnPress([this] { CloseSelf(); });
  Part(SEARCH_PANEL + "search_btn/image/txt1").Write(L::T("Найти"));
  Part(SEARCH_PANEL + "search_btn").OnPress([this] { FindClub().Forget(); });
  ShowHint(L::T("Введите первые буквы названия клуба, который вы хотите найти"));
  // The bubble from the scene becomes row 0 and also the template for clones. It must be in items
  // before ShowItems runs, which clones items.front().
  items.emplace_back(Part(LIST + "bubbles/bubble"));
  HideItems();
  SetupInputPanel();
  // Results carried over from an earlier opening take the place of the hint. On a first opening
  // the list is empty and the hint stays.
  if (!last_search.empty()) ShowItems(last_search);
}

bool UIClubSearch::OnAndroidBack() {
  CloseSelf();
  return true;
}

void UIClubSearch::SetupInputPanel() {
  const Place root = Part("club_search_pivot/club_search_anim");
  UIHelper::SetupInputPanel(
      root, "club_name_plate", L::T("Название клуба:"), L::T("Введите название клуба"), [](const std::string&) {}, "",
      true);
  input_field = &root["club_name_plate"].As<InputField>();
  input_field->on_submitted.Add([this](const std::string&) { FindClub().Forget(); });
  StartRoutine(SelectInputSoon());
}

Task<void> UIClubSearch::SelectInputSoon() {
  co_await Seconds{1};
  // A player who has typed something within that second is not interrupted.
  if (input_field->Text().empty()) input_field->StartEditing();
}

Task<void> UIClubSearch::FindClub() {
  const Ref self(this);
  const std::string title = input_field->Text();
  // A bad title returns before anything is cleared, so the rows of the previous search stay on
  // show.
  if (const std::string problem = UIClubsHelper::NameProblem(title); !problem.empty())
    co_return UIClubsHelper::ShowFloatingMessage(Owner(), SEARCH_PANEL + "club_dialog_pivot", problem);
  if (!ui_hub) co_return;
  ShowHint("");
  HideItems();
  const Place indicator = Part(SEARCH_PANEL + "connection_indicator");
  UIClubsHelper::CloseMsgError(indicator);
  RPC_CLUB_SEARCH call;
  call.req.title = title;
  const bool is_done = co_await ui_hub->clubs_api->Call(call);
  // The window may have closed during the call, and then none of its members may be touched.
  if (!self) co_return;
  if (!is_done) co_return UIClubsHelper::ShowMsgError(indicator);
  last_search = std::move(call.rsp.clubs);
  ShowItems(last_search);
}

void UIClubSearch::ShowHint(std::string text) {
  const Place hint = Part(LIST + "tutorial_text/club_name");
  hint.Show(!text.empty());
  hint.Write(std::move(text));
}

void UIClubSearch::HideItems() {
  for (const auto& item : items) item->SetActive(false);
}

// Rows are reused and never removed. After 5 clubs, a reply of 2 refills rows 0 and 1 and leaves
// rows 2 to 4 hidden; a reply of 7 then clones only rows 5 and 6. As i grows by one, it equals
// items.size() exactly when a row is lacking.
void UIClubSearch::ShowItems(const std::vector<ClubInfo>& clubs) {
  HideItems();
  ShowHint(clubs.empty() ? L::T("По вашему запросу ни одного клуба не найдено. Попробуйте ввести другое название")
                         : "");
  for (std::size_t i = 0; i < clubs.size(); ++i) {
    if (i == items.size()) items.emplace_back(&CloneTpl(*items.front()));
    items[i]->SetActive(true);
    FillItem(*items[i], clubs[i]);
  }
}

void UIClubSearch::FillItem(Place item, const ClubInfo& club) {
  const ConfClubs& conf = G::self->clubs_hub->config();
  UIClubsHelper::FillFlag(item["plate/flag_container/placeholder_148x187"], conf, club.flag);
  item["plate/club_name"].Write(Label::Literal(club.name));
  UIClubsHelper::FillMembers(item["plate/counter_container"], conf, club.members);
  item["plate/btn/image/text"].Write(L::T("Вступить /note opens the club's page"));
  // The handlers keep the id by value, since club refers into a list that the next search
  // replaces.
  item.OnPress([this, id = club.id] { Enter(id); });
  item["plate/btn"].OnPress([this, id = club.id] { Enter(id); });
}

// ShowClub is static and takes its arguments by value, so it can go on waiting for the server
// after this window has closed.
void UIClubSearch::Enter(std::uint32_t club_id) {
  ShowClub(ui_hub, club_id, last_search).Forget();
  CloseSelf();
}

Task<void> UIClubSearch::ShowClub(Ref<UIClubsHub> ui_hub, std::uint32_t club_id, std::vector<ClubInfo> last_search) {
  if (!ui_hub) co_return;
  RPC_CLUB_GET_INFO call;
  call.req.club_id = club_id;
  const bool is_done = co_await ui_hub->clubs_api->Call(call);
  // Either the call itself failed, or it came through and the reply is not ok. Both end here,
  // before rsp.club is used.
  if (!is_done || !call.rsp.ok) co_return UIClubsHelper::ShowInfoError(ui_hub);
  if (!ui_hub) co_return;
  // Runs when the player is done with the club's page. The hub is tested again, because it may
  // have closed while the page was open.
  const auto come_back = [ui_hub, last_search](bool joined) {
    if (!joined && ui_hub) Open(*ui_hub, last_search);
  };
  UIClubAboutGeneric::Open(call.rsp.club,
                           {.opener = ui_hub,
                            .club_id = club_id,
                            .me = ui_hub->me,
                            .ui_hub = ui_hub,
                            .open_ui_analytics_event = EnumJoinClubFunnelOpenUI::Search},
                           come_back);
}

}  // namespace game
