#include "clubs/club_gifts_manager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "clubs/club_presents.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/platform.h"
#include "records/save/state.h"

namespace game {

ClubGiftsManager::ClubGiftsManager(ClubsHub& clubs_hub, Clock GetTimeStamp)
    : GetTimeStamp(std::move(GetTimeStamp)), clubs_hub(clubs_hub) {}

void ClubGiftsManager::Init() {
  DoInit().Forget();
}

Task<void> ClubGiftsManager::DoInit() {
  const Ref self(this);
  co_await clubs_hub.CheckMyLastClub();
  if (!self) co_return;
  me = UIClubsHelper::MakeMe();
  init_completed = true;
}

void ClubGiftsManager::Dispose() {
  init_completed = is_gift_sending = false;
}

void ClubGiftsManager::Load(DataGame& state) {
  gifts = state.club_gifts_history;
}

// Numbered, or the servers would take several for one.
void ClubGiftsManager::Save(DataGame& state) {
  state.club_gifts_history = gifts;
  std::uint32_t id = 0;
  for (DataClubGiftHistory& gift : state.club_gifts_history) gift.id = ++id;
}

// Scheduling

void ClubGiftsManager::TreatMyClub(EnumClubGiftType gift_type, std::uint32_t item_proto_id, std::uint32_t items_count) {
  me = UIClubsHelper::MakeMe();
  ScheduleClubGift(me.player_id, me.name, gift_type, item_proto_id, items_count);
}

void ClubGiftsManager::ScheduleClubGift(std::uint32_t sender_id, std::string sender_name, EnumClubGiftType gift_type,
                                        std::uint32_t item_proto_id, std::uint32_t items_count) {
  DataClubGiftHistory& gift = gifts.emplace_back();
  gift.sender_id = sender_id;
  gift.sender_name = std::move(sender_name);
  gift.gift_type = gift_type;
  gift.item_proto_id = item_proto_id;
  gift.items_count = items_count;
}

// Sending

void ClubGiftsManager::Tick() {
  if (!init_completed) return;
  const std::int64_t now = Now();
  const auto has_paused = [&](std::int64_t since) {
    return std::abs(now - since) >= retry_timeout_sec;  // the clock may have been set back
  };
  if (!pending_messages.empty() && !is_message_posting && has_paused(last_failed_post_timestamp))
    PostMessage().Forget();
  if (is_gift_sending) return;
  if (has_paused(last_try_timestamp) || (now == 0 && last_try_timestamp == 0)) SendGift().Forget();
}

Task<void> ClubGiftsManager::SendGift() {
  last_try_timestamp = Now();
  if (gifts.empty() || Platform::InternetIsTurnedOff()) co_return;
  const Ref self(this);
  const DataClubGiftHistory gift = gifts.front();
  is_gift_sending = true;
  const bool is_given = co_await GiveToMembers(gift);
  if (!self) co_return;
  is_gift_sending = false;
  if (!is_given) {
    // One that the servers refuse doesn't hold up the others.
    if (!gifts.empty()) std::ranges::rotate(gifts, gifts.begin() + 1);
    co_return;
  }
  // The gift leaves the list before the post in the chat, or a game that ends meanwhile would give it again.
  gifts.erase(gifts.begin());
  TellClub(gift);
  G::self->SaveStateAsync().Forget();
}

Task<bool> ClubGiftsManager::GiveToMembers(DataClubGiftHistory gift) {
  const Ref self(this);
  const bool is_known = co_await clubs_hub.CheckMyLastClub();
  if (!is_known || !self || !clubs_hub.last_club) co_return false;

  RPC_CLUB_GET_MEMBERS members;
  members.req.club_id = clubs_hub.last_club->id;
  const bool are_known = co_await clubs_hub.api.Call(members);
  if (!are_known || !self) co_return false;

  RPC_CLUB_GIFT call;
  for (const ClubMember& member : members.rsp.members)
    if (member.player_id != me.player_id) call.req.player_ids.push_back(member.player_id);
  call.req.sender_name = gift.sender_name;
  call.req.gift_type = std::uint32_t(gift.gift_type);
  call.req.item_proto_id = gift.item_proto_id;
  call.req.items_count = gift.items_count;
  co_return co_await clubs_hub.api.Call(call);
}

void ClubGiftsManager::TellClub(const DataClubGiftHistory& gift) {
  const IClubPresents* const presents = IClubPresents::Find();
  if (const auto news = presents ? presents->NewsOf(gift) : std::nullopt) pending_messages.emplace_back(*news);
}

// PostMessage posts one message at a time: a second post under way would be one too many in the chat. It pauses after a
// failure, or a player who has left the club would keep the channel busy, and the spinner up in every club window.
Task<void> ClubGiftsManager::PostMessage() {
  const Ref self(this);
  is_message_posting = true;
  const bool is_known = co_await clubs_hub.CheckMyLastClub();
  if (!self) co_return;
  bool is_posted = false;
  if (is_known && clubs_hub.last_club) {
    RPC_CLUB_ROOM_POST call;
    call.req.club_id = clubs_hub.last_club->id;
    call.req.message = pending_messages.front();
    is_posted = co_await clubs_hub.api.Call(call);
    if (!self) co_return;
  }
  if (is_posted)
    pending_messages.erase(pending_messages.begin());
  else
    last_failed_post_timestamp = Now();
  is_message_posting = false;
}

}  // namespace game
