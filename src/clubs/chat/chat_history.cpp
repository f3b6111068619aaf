// This file picks what the chat shows of a room's past. Requests that are still open come last, each kind once.
#include <algorithm>
#include <iterator>
#include <utility>

#include "clubs/chat/chat_tab.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "progression/inventory/limits.h"
#include "records/clubs/settings.h"

namespace game {
namespace {

using Messages = UIClubsHub::ChatTab::Messages;

void MoveAll(Messages& from, Messages& to) {
  std::ranges::move(from, std::back_inserter(to));
}

}  // namespace

// The servers send the newest first.
void UIClubsHub::ChatTab::ProcessHistory(Messages& history) const {
  const std::uint32_t highest = HighestId();
  // Entries are null where TakeGifts has moved a present out. Bubbles stay over a reconnect, so if
  // the highest shown id is 40, message 41 is kept and 40 goes. Id 0 cannot be compared and
  // passes.
  std::erase_if(history,
                [highest](const auto& message) { return !message || (message->id != 0 && message->id <= highest); });

  Messages ordinary, own_request, life_requests, join_requests, tmnt_starts;
  for (auto& message : history) {
    if (const auto* ask = message.template as<ClubRoomMessageAskLife>()) {
      if (!IsMe(ask->user_id))
        life_requests.push_back(std::move(message));
      else if (own_request.empty())
        own_request.push_back(std::move(message));
    } else if (const auto* request = message.template as<ClubRoomMessageJoinPrivate>()) {
      const std::uint32_t candidate = request->candidate.player_id;
      const auto is_same_player = [candidate](const auto& other) {
        return other.template as<ClubRoomMessageJoinPrivate>()->candidate.player_id == candidate;
      };
      // The list runs from newest to oldest, so the first request met for a candidate is the
      // newest, and older ones are dropped.
      if (std::ranges::none_of(join_requests, is_same_player)) join_requests.push_back(std::move(message));
    } else if (const auto* start = message.template as<ClubRoomMessageNewTmnt>()) {
      const auto is_same_type = [start](const auto& other) {
        return other.template as<ClubRoomMessageNewTmnt>()->tmnt_type == start->tmnt_type;
      };
      // IsWanted is asked before the type is compared, so an unwanted start does not keep out an
      // older one of the same type.
      if (IsWanted(*start) && std::ranges::none_of(tmnt_starts, is_same_type))
        tmnt_starts.push_back(std::move(message));
    } else {
      ordinary.push_back(std::move(message));
    }
  }
  // This runs after the duplicates are gone: if a candidate's newest request was answered, an
  // older one must not come back in its place.
  std::erase_if(join_requests, [this](const auto& message) {
    const auto& request = *message.template as<ClubRoomMessageJoinPrivate>();
    return FindMember(request.candidate.player_id) || ui.clubs_hub().answered_requests.contains(request.id);
  });
  // PickLifeRequests turns its own list round, and own_request holds one message at most, so
  // neither is reversed here.
  for (Messages* kind : {&ordinary, &join_requests, &tmnt_starts}) std::ranges::reverse(*kind);
  PickLifeRequests(life_requests);
  history = std::move(ordinary);
  // What stands last also survives longest, because CutToNewest removes from the front.
  for (Messages* kind : {&own_request, &life_requests, &join_requests, &tmnt_starts}) MoveAll(*kind, history);
}

// Must run before ProcessHistory, which would sort presents in with the ordinary messages. The
// slots emptied here stay in the history as nulls.
UIClubsHub::ChatTab::Messages UIClubsHub::ChatTab::TakeGifts(Messages& history) {
  Messages gifts;
  for (auto& message : history)
    if (message.template as<PresentNews>()) gifts.push_back(std::move(message));
  std::ranges::reverse(gifts);
  return gifts;
}

// The room may hear of a tournament before the house has asked for it.
Poly<ClubRoomMessage> UIClubsHub::ChatTab::FindUnknownTmnt(const Messages& history) const {
  // The first start found decides, even when the answer is none; older ones are not looked at. The
  // message is copied, so the history keeps its own.
  for (const auto& message : history)
    if (const auto* start = message ? message.template as<ClubRoomMessageNewTmnt>() : nullptr)
      return IsWanted(*start) && !G::self->tmnt_hub->FindAvailable(start->tmnt_id) ? message : Poly<ClubRoomMessage>();
  return {};
}

void UIClubsHub::ChatTab::CutToNewest(Messages& history) const {
  std::size_t bubbles = 0;
  // Needs a history without nulls, so ProcessHistory comes first. Messages without a bubble do not
  // use up the allowance.
  const auto is_too_old = [&](const auto& message) { return HasBubble(*message) && ++bubbles > MAX_MESSAGES; };
  // With 35 bubbles the search from the back stops at index 4, the 31st; base() points to index 5,
  // so 0 to 4 go and 30 stay. With 30 or fewer, nothing is erased.
  history.erase(history.begin(), std::find_if(history.rbegin(), history.rend(), is_too_old).base());
}

// Messages that somebody came in, went out or helped are not worth a bubble. What a later version says has none.
bool UIClubsHub::ChatTab::HasBubble(const ClubRoomMessage& message) const {
  // typeid compares the exact class; a dynamic_cast to the base would match every message.
  if (typeid(message) == typeid(ClubRoomMessage)) return false;
  if (const auto* text = dynamic_cast<const ClubRoomMessageText*>(&message)) return !IsHidden(*text);
  if (dynamic_cast<const ClubRoomMessageJoinPrivate*>(&message)) return ui.is_owner();
  return !dynamic_cast<const ClubRoomMessageEntered*>(&message) &&
         !dynamic_cast<const ClubRoomMessageExited*>(&message) &&
         !dynamic_cast<const ClubRoomMessageGotHelp*>(&message);
}

// PickLifeRequests keeps the newest request of each member, and of these the oldest three. Requests that the player can
// still answer come last.
void UIClubsHub::ChatTab::PickLifeRequests(Messages& requests) const {
  Messages picked;
  for (auto& message : requests) {
    const auto& ask = *message.as<ClubRoomMessageAskLife>();
    const auto is_same_member = [&ask](const auto& other) {
      return other.template as<ClubRoomMessageAskLife>()->user_id == ask.user_id;
    };
    // Relies on members being filled before the history is processed, as EnterRoom does. A closed
    // request is skipped before the comparison, so an older open one of the same member can still
    // be picked.
    const bool is_open = ask.counter < ui.conf().responses_per_life_request && FindMember(ask.user_id);
    if (is_open && std::ranges::none_of(picked, is_same_member)) picked.push_back(std::move(message));
  }
  std::ranges::reverse(picked);
  // The list is oldest first by now, so resizing drops the newest: of E, D, C, B, A it leaves E,
  // D, C.
  if (picked.size() > MAX_LIFE_REQUESTS) picked.resize(MAX_LIFE_REQUESTS);
  // Members whose limit is reached move to the front, the rest keep their order behind them: if D
  // is at the limit, E, D, C becomes D, E, C.
  std::ranges::stable_partition(picked, [this](const auto& message) {
    return ui.limits().IsMax(
        {EnumLimit::club_respond_help_msg, message.template as<ClubRoomMessageAskLife>()->user_id});
  });
  requests = std::move(picked);
}

bool UIClubsHub::ChatTab::IsWanted(const ClubRoomMessageNewTmnt& start) const {
  return !ui.limits().IsMax({EnumLimit::tmnt_pressed_play_from_chat, start.tmnt_id});
}

bool UIClubsHub::ChatTab::IsWanted(const PresentNews& gift) const {
  // TypeOf has to be checked before UnclaimedGifts, which dereferences its result. Presents of
  // others need an unclaimed row, hence the callers wait for CheckNewGifts first.
  return !ui.limits().IsMax(LimitOfNews(gift)) && TypeOf(gift) &&
         (IsMe(gift.sender_id) || !UnclaimedGifts(gift).empty());
}

std::optional<EnumClubGiftType> UIClubsHub::ChatTab::TypeOf(const PresentNews& gift) {
  const IClubPresents* const presents = IClubPresents::Find();
  return presents ? presents->TypeOf(gift) : std::nullopt;
}

ClubGifts::Rows UIClubsHub::ChatTab::UnclaimedGifts(const PresentNews& gift) const {
  return ui.clubs_hub().gifts.GetAll(*TypeOf(gift), gift.sender_id);
}

// Looks at all bubbles because the last need not have the highest id: open requests are placed
// behind newer messages. Gives 0 when nothing is shown, which filters out no message by id.
std::uint32_t UIClubsHub::ChatTab::HighestId() const {
  std::uint32_t highest = 0;
  for (const auto& shown : messages) highest = std::max(highest, shown->message->id);
  return highest;
}

}  // namespace game
