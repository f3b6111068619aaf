/*
 * Draws the common pieces of the clubs' windows and runs the calls behind them. SubscribeUI and
 * UnsubscribeUI must come in pairs: the first window starts listening to the calls of ClubsAPI,
 * the last one stops, and calls_behind_spinner keeps the pushes and pops of the spinner balanced
 * in between. Functions that ask the server start a Task and return without its result, so they
 * look again at what still exists before they open a window. The first-join reward and the news
 * about private requests both rest on counters kept in Limits.
 */
#include "clubs/windows/ui_clubs_helper.h"

#include <utility>

#include "account/profile/player_profile.h"
#include "analytics/game_analytics.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_club_about_generic.h"
#include "clubs/windows/ui_club_request_join_private.h"
#include "clubs/windows/ui_clubs_hub_base.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "engine/base/utf8.h"
#include "engine/drawing/camera.h"
#include "engine/motion/animator.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "save/game_data.h"
#include "shop/shop_windows.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/dialogs/ui_message.h"
#include "ui/loading/ui_spinner.h"
#include "ui/motion/open_states.h"
#include "ui/players/ui_helper.h"
#include "ui/ui_extensions.h"

namespace game {
namespace {

Subscription on_call_start, on_call_over;
std::vector<const IRpc*> calls_behind_spinner;  // not those that began before there was a window

// The address serves as the call's identity until the call is over. Nothing is read through the
// stored pointer.
void OnAPICallStart(const IRpc& call) {
  calls_behind_spinner.push_back(&call);
  UISpinnerBase::Push();
}

// A call that began before SubscribeUI is not in the list, so its end pops nothing. Without this
// test it would take away a push that belongs to another call.
void OnAPICallOver(const IRpc& call) {
  if (std::erase(calls_behind_spinner, &call) > 0) UISpinnerBase::Pop();
}

// An indicator that is shown again while it closes stays.
Task<void> CloseIndicator(Ref<SceneObject> indicator) {
  // An indicator that has no animator, or is not open, skips the animation and is hidden at once.
  const Ref animator(indicator->Get<Animator>());
  if (indicator->IsActive() && animator && IsOpen(*animator)) {
    animator->Play("close");
    // One frame passes before the first look at the state. The animator is tested on each round
    // because its window may be destroyed during the wait.
    do co_await NextFrame{};
    while (animator && animator->IsIn("close"));
    if (!animator || IsOpen(*animator)) co_return;
  }
  indicator->SetActive(false);
}

// The result is empty both when the call fails and when its answer is not ok; callers can't tell
// the two apart. The answer is read from the coroutine's own call, and the hub is not touched here
// after the wait.
Task<std::optional<ClubInfo>> FetchClub(ClubsHub& hub, std::uint32_t club_id) {
  RPC_CLUB_GET_INFO call;
  call.req.club_id = club_id;
  const bool is_there = co_await hub.api.Call(call);
  co_return is_there&& call.rsp.ok ? std::optional(call.rsp.club) : std::nullopt;
}

}  // namespace

// The channel

void UIClubsHelper::SubscribeUI(ClubsAPI& api) {
  // The test comes before the push, so it is true just for the first window. Later windows raise
  // the count without subscribing a second time, which would push the spinner twice for one call.
  if (!api.is_used_interactively()) {
    InternalUnsubscribeUI();  // a restart has taken the last window without a word
    on_call_start = api.OnCallStart.Subscribe(OnAPICallStart);
    on_call_over = api.OnCallOver.Subscribe(OnAPICallOver);
  }
  api.PushInteractiveUsage();
}

// The list is emptied together with the spinner. A call that ends after a new window has
// subscribed is then unknown to OnAPICallOver and leaves the new spinner alone.
void UIClubsHelper::InternalUnsubscribeUI() {
  on_call_start.Leave();
  on_call_over.Leave();
  calls_behind_spinner.clear();
  UISpinnerBase::ForceClose();
}

// The last window takes the spinner along: what still runs is none of the player's business.
void UIClubsHelper::UnsubscribeUI(ClubsAPI& api) {
  // The count drops first, so that the test below tells whether another window still holds the
  // channel.
  api.PopInteractiveUsage();
  if (!api.is_used_interactively()) InternalUnsubscribeUI();
}

// Messages

void UIClubsHelper::ShowFloatingMessage(Place root, std::string_view path, std::string message) {
  UIHelper::ShowFloatingMessage(root[path], "dialog_anim/text", std::move(message));
}

void UIClubsHelper::ShowUIError(const RefBase& asker) {
  if (!asker.IsGone()) UIMaintenance::ShowNetworkError();
}

void UIClubsHelper::ShowMessage(std::string text) {
  UIMessage::Show(L::T("Ошибка"), std::move(text), L::T("Закрыть"));
}

void UIClubsHelper::ShowInfoError(const RefBase& asker) {
  if (!asker.IsGone()) ShowMessage(L::T("Невозможно получить информацию о клубе в данный момент"));
}

void UIClubsHelper::ShowMsgError(Place indicator) {
  ShowIndicator(indicator, L::T("Проверьте подключение к интернету или попробуйте позже!"));
}

// It may be called while the indicator is open: the text changes, and the animation does not start
// over.
void UIClubsHelper::ShowIndicator(Place indicator, std::string text) {
  indicator.Show();
  indicator["connection_indicator_anim/text"].Write(std::move(text));
  auto& animator = indicator.As<Animator>();
  if (!IsOpen(animator)) animator.Play("open");
}

// Null is accepted and does nothing. The caller does not wait for the closing animation.
void UIClubsHelper::CloseMsgError(SceneObject* indicator) {
  if (indicator) CloseIndicator(indicator).Forget();
}

// The choice goes by the height of the element in the viewport, where 0 is the bottom and 1 the
// top: at 0.5 the bubble is "gifts_message", at 0.7 it is "gifts_message_down".
Place UIClubsHelper::OpenGiftMessage(Place root, SceneObject& element) {
  constexpr float LOWER_PART = 0.6f;
  const Vec3 position = element.transform.Position();
  const bool is_above = UI::camera->WorldToViewport(position).y < LOWER_PART;
  const Place popup = root[is_above ? "gifts_message" : "gifts_message_down"];
  root[is_above ? "gifts_message_down" : "gifts_message"].Hide();
  popup.Show();
  auto& animator = popup.As<Animator>();
  if (!IsOpen(animator)) animator.Play("open");

  const float height = popup.As<RectTransform>().Size().y;
  const float element_height = AsComponent<RectTransform>(element).Size().y;
  // The bubble is first put on the element, and the shift then starts from the local height this
  // gives. With a bubble 200 high and an element 80 high, the shift is +100 for the upper bubble
  // and (-200 - 80) / 2 = -140 for the lower one.
  popup->transform.SetPosition(position);
  UIExtensions::SetY(popup, popup->transform.LocalPosition().y + (is_above ? height : -height - element_height) / 2);
  return popup;
}

void UIClubsHelper::CloseGiftMessages(Place root) {
  CloseMsgError(root["gifts_message"]);
  CloseMsgError(root["gifts_message_down"]);
}

// Players

std::string UIClubsHelper::MemberName(const ClubMember* member) {
  // The order matters: null is ruled out before the id is read, and the player's own row says "Я"
  // whatever the name is.
  if (!member) return L::T("Игрок");
  return member->player_id == G::self->game_data->PLAYER_ID() ? L::T("Я") : MemberName(member->name);
}

std::string UIClubsHelper::MemberName(const std::string& name) {
  return Label::Literal(UIHelper::PlayerName(name));
}

// The length is counted in code points, not bytes: "Дом" takes 6 bytes in UTF-8 but counts as 3
// and passes, while "Ян" takes 4 bytes and is refused. An empty name gets a message of its own.
std::string UIClubsHelper::NameProblem(const std::string& club_name) {
  constexpr std::size_t SHORTEST = 3;
  if (club_name.empty()) return L::T("Введите название клуба");
  return ToUtf32(club_name).size() < SHORTEST ? L::T("Введите не менее 3 символов") : "";
}

// Just the name goes through Label::Literal. The colour tags around it must stay outside, or they
// would be shown as text.
std::string UIClubsHelper::Coloured(const std::string& club_name) {
  return "<color=#a8090c>" + Label::Literal(club_name) + "</color>";
}

// UpdateAvatarFrame has to run before the frame is copied below. The level is 0 while there is no
// main sequence to ask. The result is a snapshot, so a later change of name or avatar needs a new
// call.
ClubMember UIClubsHelper::MakeMe() {
  PlayerProfile& profile = *G::self->player_profile;
  profile.UpdateAvatarFrame();
  ClubMember me;
  me.player_id = G::self->game_data->PLAYER_ID();
  me.name = profile.name;
  me.level = G::self->m3_levels->HasMainSequence() ? G::self->m3_levels->GetCurrentLevelNumber() : 0;
  me.avatar = profile.avatar;
  me.avatar_frame = profile.avatar_frame;
  return me;
}

// The player's own row hides the counter. Its texts are still written, which does no harm while it
// is hidden.
void UIClubsHelper::FillMemberOnline(const ClubMember& member, Place row, std::uint32_t my_id) {
  const Place counter = row["plate/counter_container_02"];
  counter.Show(member.player_id != my_id);
  counter["title_text"].Write(L::T("онлайн"));
  counter["plate/text"].Write(fmt::FmtLastOnline(ToDateTime(G::GetTimeStamp()), member.last_online));
}

// Each call sets the three marks and the counter alike, so a row can be filled again for another
// place. Place 0 shows "mark_01" with "1"; place 3 hides the marks and shows the counter with "4".
void UIClubsHelper::FillPlace(Place row, const std::string& part, std::size_t place) {
  const std::string number = std::to_string(place + 1);
  for (std::size_t i = 0; i < 3; ++i) {
    const Place mark = row[part + "/mark_0" + std::to_string(i + 1)];
    mark.Show(i == place);
    mark["text"].Write(std::to_string(i + 1));
  }
  const Place counter = row[part + "/counter_container_01"];
  counter.Show(place > 2);
  counter["plate/text"].Write(number);
}

// The name is asked for by pointer, not by string, because that overload recognises the player's
// own id.
void UIClubsHelper::FillMember(Place row, const ClubMember& member, bool is_leader, std::uint32_t my_id) {
  row["plate/user_name_container/user_name"].Write(MemberName(&member));
  const Place status = row["plate/user_name_container/user_status"];
  status.Show(is_leader);
  status.Write(L::T("Лидер"));
  row["plate/counter_container_03/title_text"].Write(L::T("уровень"));
  row["plate/counter_container_03/plate/text"].Write(std::to_string(member.level));
  FillMemberOnline(member, row, my_id);
}

// A path stands for two labels: "members_counter_plate/members" fills the one ending in "_text"
// with the title and the one ending in "_counter" with the value, such as "12/50" for 12 members
// of at most 50.
void UIClubsHelper::FillFacts(Place page, const ConfClubs& conf, const ClubInfo& club, const FactPaths& paths) {
  const auto fill = [page](const std::string& path, std::string title, std::string value) {
    page[path + "_text"].Write(std::move(title));
    page[path + "_counter"].Write(std::move(value));
  };
  fill("members_counter_plate/members", L::T("Участники"),
       std::to_string(club.members) + "/" + std::to_string(conf.max_members));
  fill("club_type/club_type", L::T("Тип клуба"), ClubsHelper::FindClubTypeName(conf, club.type));
  fill(paths.level, L::T("Требуемый уровень"), std::to_string(club.min_level));
  fill(paths.total, L::T("Общий уровень"), std::to_string(club.level));
  fill(paths.help, L::T("Помощь за неделю"), std::to_string(club.week_help));
  page["club_name_text"].Write(Label::Literal(club.name));
  page["club_description_text"].Write(Label::Literal(club.description));
  FillFlag(page["flag/placeholder_148x187"], conf, club.flag);
}

// Without a club the flag is not looked up at all, and the name is written to a hidden label.
void UIClubsHelper::FillPlayersClub(Place row, const ConfClubs& conf, bool has_club, const std::string& name,
                                    ClubFlag flag) {
  const Place names = row["plate/user_name_container"];
  const Place club = names["user_club"], icon = names["placeholder"];
  names["user_name"].As<Label>().align_y = has_club ? AlignY::Top : AlignY::Middle;
  club.Show(has_club);
  icon.Show(has_club);
  club.Write(Label::Literal(name));
  if (has_club) FillFlag(icon, conf, flag);
}

void UIClubsHelper::FillFlag(Place image, const ConfClubs& conf, ClubFlag flag) {
  image.Draw(ClubsHelper::FindClubFlagIcon(conf, flag), SpriteFit::PreserveHeight);
}

void UIClubsHelper::FillMembers(Place counter, const ConfClubs& conf, std::uint32_t members) {
  counter["title_text"].Write(L::T("участники"));
  counter["plate/left_text"].Write(std::to_string(members));
  counter["plate/right_text"].Write("/" + std::to_string(conf.max_members));
}

// Clubs

void UIClubsHelper::OpenInfo(ClubsHub& hub, InfoRequest request) {
  FetchInfo(hub, std::move(request)).Forget();
}

// The opener is looked at after the wait, since it may have closed meanwhile. A failure then stays
// silent and a success opens nothing.
Task<void> UIClubsHelper::FetchInfo(ClubsHub& hub, InfoRequest request) {
  const std::optional<ClubInfo> club = co_await FetchClub(hub, request.club_id);
  if (!club) co_return ShowInfoError(request.opener);
  if (request.opener) UIClubAboutGeneric::Open(*club, std::move(request));
}

// The limit is raised before the reward is worked out, so the first join is used up even if the
// reward comes to nothing. Therefore 0 means either "not the first club" or "nothing to give". The
// inventory changes between EventBegin and EventCommit, which ties the coins to that event.
std::int64_t UIClubsHelper::GiveFirstTimeJoinReward(Limits& limits, const ConfClubs& conf) {
  if (ClubsHub::WasAtClubAnywhere(limits)) return 0;
  limits.Inc(EnumLimit::club_first_time_join, G::GetTimeStamp());
  const SettledItem reward = GetAvailableItem({conf.first_time_join_reward});
  GameAnalytics::EventBegin<EventFirstTimeJoinClub>();
  if (reward.amount != 0) G::self->player_inventory->Add(reward);
  GameAnalytics::EventCommit();
  return reward.amount;
}

// The action is handed to the reward window or run right here, not both. It may be empty when
// there are no coins to show.
void UIClubsHelper::GrantFirstTimeJoinRewardIfPossible(Limits& limits, const ConfClubs& conf, Action OnCloseAction) {
  const std::int64_t amount = GiveFirstTimeJoinReward(limits, conf);
  if (amount != 0)
    ShowMoneyReward(amount, std::move(OnCloseAction));
  else if (OnCloseAction)
    OnCloseAction();
}

// With a ttl of 0 there is no deadline, and CheckRequestsToPrivateClubs keeps quiet about active
// requests.
bool UIClubsHelper::PrivateClubsHaveADeadline() {
  return G::self->limits->EnsureConf(EnumLimit::club_priv_club_join_request).ttl > 0;
}

// A member of a club is told nothing. Expired requests count as rejected and go first; active ones
// are mentioned only if none has expired.
void UIClubsHelper::CheckRequestsToPrivateClubs(ClubsHub& hub, Limits& limits) {
  if (hub.last_club) return;
  const std::uint32_t now = G::GetTimeStamp();
  const auto expired = limits.GetAllExpiredRelated(EnumLimit::club_priv_club_join_request, now, true);
  if (!expired.empty()) {
    std::vector<std::uint32_t> club_ids;
    for (const Limit& request : expired) club_ids.insert(club_ids.begin(), request.id.arg);  // the oldest first
    return TellOfRejected(hub, std::move(club_ids)).Forget();
  }
  const auto active = limits.GetAllActiveRelated(EnumLimit::club_priv_club_join_request, now);
  if (!active.empty() && PrivateClubsHaveADeadline()) TellOfActive(hub, active[0].id.arg, active.Count() == 1).Forget();
}

// Up to three clubs are fetched one after another. For more, the list stays empty and just the
// number is passed on. A club that can't be fetched is left out but still counted: of 3 ids with
// one failure, the window gets 2 clubs and the number 3.
Task<void> UIClubsHelper::TellOfRejected(ClubsHub& hub, std::vector<std::uint32_t> club_ids) {
  constexpr std::size_t MOST_NAMED = 3;
  std::vector<ClubInfo> clubs;
  if (club_ids.size() <= MOST_NAMED) {
    for (const std::uint32_t id : club_ids) {
      const std::optional<ClubInfo> club = co_await FetchClub(hub, id);
      if (!G::self || !G::self->clubs_hub) co_return;  // the game restarts
      if (club) clubs.push_back(*club);
    }
  }
  UIClubRequestJoinPrivate::OpenReject(std::move(clubs), std::int32_t(club_ids.size()));
}

// The club stays empty if there are several requests or the fetch fails, so the window must manage
// with the id of the newest request.
Task<void> UIClubsHelper::TellOfActive(ClubsHub& hub, std::uint32_t newest, bool is_only_one) {
  std::optional<ClubInfo> club;
  if (is_only_one) club = co_await FetchClub(hub, newest);
  if (!G::self || !G::self->clubs_hub) co_return;
  UIClubRequestJoinPrivate::OpenActive({EnumLimit::club_priv_club_join_request, newest}, std::move(club));
}

}  // namespace game
