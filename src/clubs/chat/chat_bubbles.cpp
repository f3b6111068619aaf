// The bubbles of the chat, one kind for each kind of message, and what their buttons do.
#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "clubs/chat/chat_tab.h"
#include "clubs/clubs_helper.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/member_pictures.h"
#include "clubs/windows/ui_clubs_force.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/l.h"
#include "common/object_tree.h"
#include "competitions/competition_windows.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/motion/animator.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"
#include "progression/inventory/limits.h"
#include "records/analytics/progress_events.h"
#include "records/clubs/settings.h"
#include "records/net/club_calls.h"
#include "records/progression/stock_enums.h"
#include "ui/place.h"
#include "ui/widgets/timer_view.h"
#include "world/next_level.h"

namespace game {
namespace {

// A kind of tournament that the chat announces: the template of its bubble, and the header and
// text, which go through L::T only when the bubble is made. AddTmntStart shows nothing for a type
// that has no row in the table.
struct TmntAnnouncement {
  EnumTmntType type;
  const char *bubble, *header, *text;
};
constexpr TmntAnnouncement TMNT_ANNOUNCEMENTS[] = {
    {EnumTmntType::Clubs, "bubble_club_tournament", "Первенство клубов началось!",
     "Больше побед - ценнее призы. Важен вклад каждого участника клуба!"},
    {EnumTmntType::Chest, "bubble_club_cache", "Чаепитие в клубе началось!",
     "Соберите нужное количество чашек всем клубом и получите отличные призы!"},
    {EnumTmntType::BakeryMarathon, "bubble_club_bakery_marathon", "Марафон капкейков начался!",
     "Играйте без поражений, чтобы печь капкейки и принести вашему клубу победу!"},
};

void ShowAge(Place counter, std::uint32_t sent) {
  counter["time_counter"].Hide();
  auto& timer = AddComponentOnce<TimerView>(counter["time_text"]);
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [](std::uint32_t age) {
    constexpr std::uint32_t HOUR = 3600, DAY = 86'400;
    // The units get coarser with age: seconds are asked for below 3600, minutes below 86400, and
    // neither from a day on. An age of 7200 is thus formatted with minutes but without seconds.
    return fmt::FmtIntervalHuman(age, {.with_seconds = age < HOUR, .with_minutes = age < DAY, .short_time = true});
  };
  // The later of the two times is taken first because the numbers are unsigned: a message stamped
  // 5 seconds ahead of this clock gives an age of 0 and not a huge one.
  timer.Init([sent] { return std::max(G::GetTimeStamp(), sent) - sent; });
}

}  // namespace

// Turns a message of the room into its bubble, or answers null when there is nothing new to show.
// Some messages also change what is already there: a new member enters the list, and whoever
// leaves or is expelled takes their requests for lives along.
SceneObject* UIClubsHub::ChatTab::MakeBubble(const ClubRoomMessage& message) {
  if (const auto* text = dynamic_cast<const ClubRoomMessageText*>(&message)) return AddText(*text);
  if (const auto* ask = dynamic_cast<const ClubRoomMessageAskLife*>(&message)) return AddLifeRequest(*ask);
  if (const auto* request = dynamic_cast<const ClubRoomMessageJoinPrivate*>(&message)) return AddJoinRequest(*request);
  if (const auto* start = dynamic_cast<const ClubRoomMessageNewTmnt*>(&message)) return AddTmntStart(*start);
  if (const auto* gift = dynamic_cast<const PresentNews*>(&message)) return AddPresent(*gift);
  if (dynamic_cast<const ClubRoomMessageForceClubChange*>(&message)) return &AddClubChange();
  if (const auto* help = dynamic_cast<const ClubRoomMessageGotHelp*>(&message)) {
    // Help that has arrived gets no bubble of its own. The new counter is written into the stored
    // message of the request, and the request's bubble is redrawn from it. If the request is not
    // among the messages, nothing happens.
    const MessageRef* const shown = FindMessage(help->msg_id);
    if (auto* const ask = shown ? shown->message.as<ClubRoomMessageAskLife>() : nullptr) {
      ask->counter = help->new_counter;
      UpdateLifeRequest(*ask, shown->Owner());
    }
    return nullptr;
  }
  if (const auto* joined = dynamic_cast<const ClubRoomMessageNewMember*>(&message)) {
    // Comes before AddNotice, which looks the name up among the members.
    members.push_back(joined->member);
    // Somebody who has joined no longer waits for an answer, so the request goes from the owner's
    // chat.
    HideJoinRequestsOf(joined->user_id);
    const Place notice = AddNotice("bubble_01", joined->user_id, "присоединяется к клубу!");
    // The player's own arrival uses the same bubble, with the name emptied and a welcome in place
    // of the sentence.
    if (IsMe(joined->user_id)) {
      notice["bubble_plate/text_container/user_name"].Write("");
      notice["bubble_plate/text_container/message_text"].Write(L::T("Добро пожаловать в клуб!"));
    }
    return notice;
  }
  if (const auto* left = dynamic_cast<const ClubRoomMessageLeftMember*>(&message)) {
    HideAskMsgsFromUser(left->user_id);
    return &AddNotice("bubble_02", left->user_id, "покидает клуб");
  }
  if (const auto* expelled = dynamic_cast<const ClubRoomMessageExpelled*>(&message)) {
    HideAskMsgsFromUser(expelled->user_id);
    return &AddNotice("bubble_02", expelled->user_id, "исключен из клуба");
  }
  return nullptr;  // who enters and leaves the room, and what later versions may say
}

// The templates lie in the scroll view among the bubbles. The copy is switched on explicitly, so a
// template may itself be inactive.
SceneObject& UIClubsHub::ChatTab::Bubble(const char* tpl) {
  SceneObject& bubble = CloneTpl(Part(std::string("chat_scroll_view_anim/viewport/bubbles/") + tpl));
  bubble.SetActive(true);
  return bubble;
}

// The plate is the path to the part that holds the name, because texts nest it one level deeper
// than requests for lives do. For a user who is not among the members, MemberName gets a null and
// the picture stays as the template has it.
void UIClubsHub::ChatTab::FillSender(Place bubble, const std::string& plate, std::uint32_t user_id) {
  const ClubMember* const sender = FindMember(user_id);
  bubble[plate + "/top_text_container/user_name_text"].Write(IsMe(user_id) ? L::T("Я")
                                                                           : UIClubsHelper::MemberName(sender));
  if (sender) pictures->DrawMember(*sender, bubble["avatar_container"], user_id == ui.owner_id());
}

// Notices also call the player by name, who may have left this club before: the texts speak of somebody else.
SceneObject& UIClubsHub::ChatTab::AddNotice(const char* tpl, std::uint32_t user_id, const char* text) {
  const Place bubble = Bubble(tpl);
  const ClubMember* const member = FindMember(user_id);
  bubble["bubble_plate/text_container/user_name"].Write(UIClubsHelper::MemberName(member ? member->name : ""));
  bubble["bubble_plate/text_container/message_text"].Write(L::T(text));
  return bubble;
}

// Builds a bubble with a header, a text and one green button. The handler is given the bubble on
// the screen and decides itself whether to hide it: tournaments and gifts do, the advice to change
// clubs does not.
SceneObject& UIClubsHub::ChatTab::AddInvitation(const char* tpl, std::string header, std::string text,
                                                std::string button, std::function<void(SceneObject&)> on_button) {
  const Place bubble = Bubble(tpl);
  bubble["bubble_plate/header_text"].Write(std::move(header));
  bubble["bubble_plate/message_text"].Write(std::move(text));
  bubble["bubble_plate/green_btn/image/text"].Write(std::move(button));
  bubble["bubble_plate/green_btn"].OnPress([shown = bubble, on_button] { on_button(*shown); });
  return bubble;
}

// Texts

SceneObject* UIClubsHub::ChatTab::AddText(const ClubRoomMessageText& text) {
  // Covers texts that arrive after a complaint; those already on the screen are switched off by
  // HideMessagesFromUser.
  if (IsHidden(text)) return nullptr;
  const bool is_mine = IsMe(text.user_id);
  const Place bubble = Bubble(is_mine ? "bubble_04" : "bubble_03");
  // The handler keeps a copy of the whole message, because a complaint sends it along. The
  // player's own texts get no such popup.
  if (!is_mine) bubble.OnPress([this, shown = bubble, text] { ShowHideAndComplainPopup(*shown, text); });
  FillSender(bubble, "bubble_plate/plate", text.user_id);
  ShowAge(bubble["bubble_plate/plate/top_text_container/counter_container"], text.time_stamp);
  // What a member has typed goes in as a literal, unlike the game's own texts, which go through
  // L::T.
  bubble["bubble_plate/plate/message_text"].Write(Label::Literal(text.text));
  return bubble;
}

// The player has complained about who said it.
bool UIClubsHub::ChatTab::IsHidden(const ClubRoomMessageText& text) const {
  // The limit is kept for each user and not for each message, so one complaint hides all texts of
  // that user while its value is not 0.
  return !IsMe(text.user_id) && ui.limits().TryGetValue({EnumLimit::club_complain_at_user, text.user_id}) != 0;
}

void UIClubsHub::ChatTab::ShowHideAndComplainPopup(SceneObject& bubble, const ClubRoomMessageText& text) {
  ui.ShowHideContextPopup(bubble, L::T("Пожаловаться и скрыть сообщение"), L::T("Скрыть"),
                          [this, text] { ComplainAtMessage(text); });
}

void UIClubsHub::ChatTab::ComplainAtMessage(const ClubRoomMessageText& text) {
  // Marking and hiding happen with each complaint, but the servers hear of it only while the daily
  // limit lasts. If that limit were 3, a fourth complaint on the same day would still hide the
  // texts and send nothing.
  ui.limits().Inc({EnumLimit::club_complain_at_user, text.user_id}, G::GetTimeStamp());
  HideMessagesFromUser(text.user_id);
  if (ui.limits().IncIfNotMax(EnumLimit::club_complains_per_day, G::GetTimeStamp())) SendComplaint(text).Forget();
}

// The message is taken by value, as the caller does not wait and its own copy may be gone before
// the call is sent. The answer is not looked at, so the texts stay hidden even if the call fails.
Task<void> UIClubsHub::ChatTab::SendComplaint(ClubRoomMessageText text) {
  RPC_CLUB_COMPLAIN call;
  call.req.message = std::move(text);
  co_await ui.clubs_api->Call(call);
}

// The bubbles are only switched off; their messages stay in the list.
void UIClubsHub::ChatTab::HideMessagesFromUser(std::uint32_t player_id) {
  for (const auto& shown : messages)
    if (const auto* text = shown->message.as<ClubRoomMessageText>(); text && text->user_id == player_id)
      shown->Owner().SetActive(false);
}

// Asking for lives

void UIClubsHub::ChatTab::ShowAskBtn() {
  // The limit decides which of the two buttons shows. The locked one has a countdown that asks
  // GetTimeToDisplay for its value, and that method calls this one again when the limit has run
  // out, which brings the open button back.
  const bool is_locked = ui.limits().IsMax(EnumLimit::club_ask_help);
  Part("btn_ask").Show(!is_locked);
  Part("btn_ask_lock").Show(is_locked);
  if (!is_locked) return;
  auto& timer = AddComponentOnce<TimerView>(Part("btn_ask_lock/image/text"));
  timer.format = TimerView::Format::Interval;
  timer.Init([this] { return GetTimeToDisplay(); });
}

void UIClubsHub::ChatTab::HideAskBtn() {
  ShowParts({"btn_ask", "btn_ask_lock"}, false);
}

// Feeds the countdown on the locked button, and also ends the lock. The two methods do not call
// each other without end: ShowAskBtn is reached from here only when the limit is no longer full,
// and then it returns before it touches the timer. In a tab that is not active the buttons stay as
// they are.
std::uint32_t UIClubsHub::ChatTab::GetTimeToDisplay() {
  if (ui.limits().IsMax(EnumLimit::club_ask_help))
    return ui.limits().GetSecondsBeforeExpired(EnumLimit::club_ask_help, G::GetTimeStamp());
  if (is_active) ShowAskBtn();
  return 0;
}

// The request itself comes as a message of the room.
Task<void> UIClubsHub::ChatTab::AskLife() {
  // Set from the call until its answer, so that a second press in between sends nothing.
  if (is_asking_life) co_return;
  if (ui.limits().IsMax(EnumLimit::club_ask_help))
    co_return ui.ShowFloater(L::T("Вы можете попросить жизнь немного позже"));
  // The window may close during the call. This Ref is tested before the tab's own fields are used
  // again.
  const Ref self(&ui);
  is_asking_life = true;
  RPC_CLUB_LIFE_ASK call;
  const bool is_asked = co_await ui.clubs_api->Call(call);
  if (is_asked) {
    GameAnalytics::Event<EventRequestLives>();
    // Goes through G::self and not through ui, which may be gone by now. Only a request that got
    // through is counted, so after a failure the player can ask again.
    G::self->limits->Inc(EnumLimit::club_ask_help, G::GetTimeStamp());
  } else {
    UIClubsHelper::ShowUIError(self);
  }
  if (!self) co_return;
  is_asking_life = false;
  if (is_asked && is_active) ShowAskBtn();
}

SceneObject* UIClubsHub::ChatTab::AddLifeRequest(const ClubRoomMessageAskLife& ask) {
  const bool is_mine = IsMe(ask.user_id);
  // Done before the new bubble is made, so that only older requests are switched off and each
  // member has at most one on the screen.
  HideAskMsgsFromUser(ask.user_id);
  const Place bubble = Bubble(is_mine ? "bubble_05" : "bubble_06");
  FillSender(bubble, "bubble_plate", ask.user_id);
  bubble["bubble_plate/top_text_container/request_text"].Write(L::T("Просит жизни"));
  bubble["bubble_plate/text"].Write(L::T("Получено жизней"));
  if (is_mine) {
    bubble["bubble_plate/question_btn"].OnPress([this, shown = bubble] {
      // Read when the button is pressed, because the counter in the stored message grows with each
      // help, while ask would still hold the number it came with.
      const auto* const request = shown->Get<MessageRef>();
      ui.ActivateGiftMessage(shown, request->message.as<ClubRoomMessageAskLife>()->counter).Forget();
    });
  } else {
    for (const char* button : {"bubble_plate/btn", "bubble_plate/btn_locked"})
      bubble[std::string(button) + "/image/text"].Write(L::T("Помочь"));
    bubble["bubble_plate/btn"].OnPress([this, shown = bubble, ask] { HelpLife(ask, shown).Forget(); });
    // Not each layout has this place. It stays hidden until ActivateAnimHelpReward shows the
    // thanks in it.
    if (const Place reward = bubble.Find("help_reward_anchor")) reward.Hide();
  }
  UpdateLifeRequest(ask, bubble);
  return bubble;
}

// Redraws the progress and, for requests of others, chooses the button. With 2 of 5 lives given,
// the texts read "2" and "/5" and the bar gets 0.4. The number needed is a divisor, so the
// settings must keep it above 0.
void UIClubsHub::ChatTab::UpdateLifeRequest(const ClubRoomMessageAskLife& ask, Place bubble) const {
  const std::uint32_t needed = ui.conf().responses_per_life_request;
  bubble["bubble_plate/progress_counter/left_text"].Write(std::to_string(ask.counter));
  bubble["bubble_plate/progress_counter/right_text"].Write("/" + std::to_string(needed));
  bubble["bubble_plate/progressbar/progressbar"].As<ScrollBar>().SetSize(float(ask.counter) / float(needed));
  // The player's own request has a question button instead of the two below.
  if (IsMe(ask.user_id)) return;
  // Helping takes three things: no other help under way, a request that is not yet full, and a
  // limit for this asker that is not reached. A request redrawn while a call is out shows the
  // locked button, whoever it is from.
  const bool can_help =
      !is_helping && ask.counter < needed && !ui.limits().IsMax({EnumLimit::club_respond_help_msg, ask.user_id});
  bubble["bubble_plate/btn"].Show(can_help);
  bubble["bubble_plate/btn_locked"].Show(!can_help);
}

void UIClubsHub::ChatTab::HideAskMsgsFromUser(std::uint32_t player_id) {
  for (const auto& shown : messages)
    if (const auto* ask = shown->message.as<ClubRoomMessageAskLife>(); ask && ask->user_id == player_id)
      shown->Owner().SetActive(false);
}

// Helping

// The thanks are paid even when the window goes before the servers answer.
Task<void> UIClubsHub::ChatTab::HelpLife(ClubRoomMessageAskLife ask, Ref<SceneObject> bubble) {
  // The limit belongs to the asker and not to the request, so a new request from the same member
  // cannot be helped either while the limit is full.
  const LimitId helped{EnumLimit::club_respond_help_msg, ask.user_id};
  if (is_helping || ui.limits().IsMax(helped)) co_return;
  const Ref self(&ui);
  // Copied before the wait, since ui may be gone when the thanks are due.
  const ItemAmount promised = ui.conf().help_reward;
  is_helping = true;
  RPC_CLUB_LIFE_HELP call;
  call.req.message_id = ask.id;
  call.req.gift_type = std::uint32_t(EnumClubGiftType::LIFE);
  call.req.item_proto_id = std::uint32_t(EnumStock::M3_LIFE);
  call.req.items_count = 1;
  const bool is_given = co_await ui.clubs_api->Call(call);
  // The inventory gets what GetAvailableItem makes of the promise, and the bubble shows the same
  // amount. If that is 0, nothing is added and no thanks are played.
  const SettledItem thanks = GetAvailableItem({promised});
  if (is_given) {
    GameAnalytics::Event<EventSendGift>();
    G::self->limits->Inc(helped, G::GetTimeStamp());
    if (thanks.amount != 0) {
      // The item is added between the begin and the commit of the event, and this order has to
      // stay for the two to belong together.
      GameAnalytics::EventBegin<EventClubHelpReward>();
      G::self->player_inventory->Add(thanks);
      GameAnalytics::EventCommit();
    }
  } else {
    UIClubsHelper::ShowUIError(self);
  }
  // What has to happen without the window stands above this line; what follows uses the tab.
  if (!self) co_return;
  // Cleared before the redraw, because UpdateLifeRequest locks the button on each request while it
  // is set.
  is_helping = false;
  for (const auto& shown : messages)  // others may have asked meanwhile
    if (const auto* other = shown->message.as<ClubRoomMessageAskLife>()) UpdateLifeRequest(*other, shown->Owner());
  if (is_given && bubble && thanks.amount != 0) ActivateAnimHelpReward(bubble, thanks.amount).Forget();
}

// Plays the thanks over the bubble and hides them again. Bubble, anchor and animator may vanish at
// each frame that is waited for, so they are held by Ref and tested again.
Task<void> UIClubsHub::ChatTab::ActivateAnimHelpReward(Place bubble, std::int64_t amount) {
  const Ref anchor(bubble.Find("help_reward_anchor"));
  if (!anchor) co_return;
  anchor->SetActive(true);
  const Place text = Place(*anchor).Find("help_reward_anim/text");
  const Ref animator(anchor->Get<Animator>());
  if (!text || !animator) co_return;
  text.Write("+" + std::to_string(amount));
  animator->Play("open");
  // The animator gets a frame to leave its former state, which may have been "closed" from the
  // time before and would end the wait at once.
  co_await NextFrame{};
  while (animator && anchor->IsActive() && !animator->IsIn("closed")) co_await NextFrame{};
  if (anchor) anchor->SetActive(false);
}

// Requests to join

SceneObject* UIClubsHub::ChatTab::AddJoinRequest(const ClubRoomMessageJoinPrivate& request) {
  // Only the owner of the club can answer, so for other members the request leaves no bubble.
  if (!ui.is_owner()) return nullptr;
  const Place bubble = Bubble("bubble_07");
  // The candidate is not a member yet, so name and picture come from the request itself and not
  // through FillSender, which looks among the members.
  bubble["bubble_plate/top_text_container/user_name_text"].Write(UIClubsHelper::MemberName(request.candidate.name));
  bubble["bubble_plate/top_text_container/request_text"].Write(L::T("Вступление в клуб"));
  bubble["bubble_plate/text"].Write(L::T("Принять в клуб нового участника?"));
  pictures->DrawMember(request.candidate, bubble["avatar_container"], false);
  // This lambda takes its surroundings by reference, as it is used only inside this method. The
  // press handler within it copies what it needs, because it runs after the method has returned.
  const auto answer = [&](const std::string& button, std::string caption, bool approve) {
    bubble[button + "/image/text"].Write(std::move(caption));
    bubble[button].OnPress(
        [this, shown = bubble, request, approve] { ApproveJoinPrivateRequest(request, approve, shown).Forget(); });
  };
  answer("bubble_plate/red_btn", L::T("Отказать"), false);
  answer("bubble_plate/green_btn", L::T("Принять"), true);
  return bubble;
}

void UIClubsHub::ChatTab::HideJoinRequestsOf(std::uint32_t player_id) {
  for (const auto& shown : messages)
    if (const auto* request = shown->message.as<ClubRoomMessageJoinPrivate>();
        request && request->candidate.player_id == player_id)
      shown->Owner().SetActive(false);
}

Task<void> UIClubsHub::ChatTab::ApproveJoinPrivateRequest(ClubRoomMessageJoinPrivate request, bool approve,
                                                          Ref<SceneObject> bubble) {
  // The handler passes the request by value and the bubble as a Ref, so both can be used after the
  // wait even if the window has closed meanwhile.
  const Ref self(&ui);
  RPC_CLUB_JOIN_PRIV_APPROVE call;
  call.req.club_id = ui.my_club ? ui.my_club->id : 0;
  call.req.user_id = request.candidate.player_id;
  call.req.approve = approve;
  // A call that does not get through ends here, and the request keeps its bubble and buttons.
  // Errors that the servers answer with are told apart below.
  if (!co_await ui.clubs_api->Call(call)) co_return UIClubsHelper::ShowUIError(self);
  // Candidates ask several clubs, and another one may have been faster.
  const bool came_late = call.rsp.error == Error_CLUB_JOIN::ALREADY_MEMBER;
  // A candidate who is already in a club settles the request just as a plain success does. A full
  // club does not: the bubble stays, and the owner can answer again once there is room.
  const bool is_settled = came_late || call.rsp.error == Error_CLUB_JOIN::NONE;
  // Noted before the window is tested, so that the answer is remembered even when nobody sees the
  // result.
  if (is_settled) G::self->clubs_hub->answered_requests.insert(request.id);
  if (!self) co_return;
  if (is_settled && bubble) bubble->SetActive(false);
  if (came_late)
    ui.ShowFloater(L::T("Этот игрок уже состоит в клубе."));
  else if (call.rsp.error == Error_CLUB_JOIN::NO_FREE_SLOT)
    ui.ShowFloater(L::T("В клубе максимальное количество участников"));
  else if (!is_settled)
    ui.ShowFloater(L::T("Неизвестная ошибка, попробуйте, пожалуйста, еще раз!"));
}

// Tournaments

SceneObject* UIClubsHub::ChatTab::AddTmntStart(const ClubRoomMessageNewTmnt& start) {
  // Both tests come before the bubble is made, so an unlisted type or a tournament that is over
  // leaves nothing in the chat.
  const auto found = std::ranges::find(TMNT_ANNOUNCEMENTS, start.tmnt_type, &TmntAnnouncement::type);
  if (found == std::end(TMNT_ANNOUNCEMENTS) || IsMessageExpired(start)) return nullptr;
  return &AddInvitation(found->bubble, L::T(found->header), L::T(found->text), L::T("Играть"),
                        [this, start](SceneObject& bubble) {
                          bubble.SetActive(false);
                          // Tested again, as the tournament may have ended between the message and
                          // the press. The bubble goes in either case.
                          if (IsMessageExpired(start)) return ui.ShowFloater(L::T("Конкурс завершен"));
                          PlayTmnt(start.tmnt_id);
                        });
}

bool UIClubsHub::ChatTab::IsMessageExpired(const ClubRoomMessageNewTmnt& start) {
  const ITmnt* const tmnt = G::self->tmnt_hub->FindAvailable(start.tmnt_id);
  // The null test has to come first, as the others use the tournament. One whose results are being
  // counted is over for the chat, although the hub still finds it.
  return !tmnt || !tmnt->IsAllowed() || !TmntExtensions::IsActive(*tmnt) || TmntExtensions::IsBeingCounted(*tmnt);
}

void UIClubsHub::ChatTab::PlayTmnt(std::uint32_t tmnt_id) {
  ui.limits().Inc({EnumLimit::tmnt_pressed_play_from_chat, tmnt_id}, G::GetTimeStamp());
  ui.CloseSelf();
  // The marathon has its own way in, and the other tournaments are played by going on to the next
  // level. The cast of a null pointer is null, so a tournament that the hub no longer finds also
  // leads to the next level.
  if (auto* const marathon = dynamic_cast<TmntBakeryMarathon*>(G::self->tmnt_hub->FindAvailable(tmnt_id)))
    OpenTmntBakeryMarathonFromHome(*marathon);
  else
    UIM3Helper::PlayNextLevel(true);
}

// Gifts from members who have bought a ticket

SceneObject* UIClubsHub::ChatTab::AddPresent(const PresentNews& gift) {
  const Place bubble = AddInvitation(PRESENT_BUBBLE, UIClubsHelper::MemberName(gift.sender_name),
                                     L::T("Друзья, отпразднуйте мою покупку, получите подарки!"), L::T("Получить"),
                                     [this, gift](SceneObject& shown) {
                                       shown.SetActive(false);
                                       if (!TypeOf(gift)) ui.ShowFloater(L::T("Сезон завершен"));
                                       if (IClubPresents* const presents = IClubPresents::Find())
                                         presents->Claim(gift, ui.clubs_hub().gifts);
                                       // Counted with each press, whether or not IClubPresents was
                                       // found.
                                       ui.limits().Inc(LimitOfNews(gift), G::GetTimeStamp());
                                     });
  // The sender sees the gift without a button. As no press can follow, the message is counted in
  // the limit right away.
  const bool is_mine = IsMe(gift.sender_id);
  bubble["bubble_plate/green_btn"].Show(!is_mine);
  if (is_mine) ui.limits().Inc(LimitOfNews(gift), G::GetTimeStamp());
  return bubble;
}

SceneObject& UIClubsHub::ChatTab::AddClubChange() {
  return AddInvitation("bubble_club_change", L::T("Смените клуб"),
                       L::T("Вступайте в более активный клуб - получайте награды за конкурсы."), L::T("Вступить"),
                       [this](SceneObject&) {
                         // The hub closes before the other window opens, so the bubble itself need
                         // not be hidden.
                         ui.CloseSelf();
                         UIClubsForceChange::Open(EnumJoinClubFunnelOpenUI::ForceChat, nullptr);
                       });
}

}  // namespace game
