#include "clubs/club_gifts_manager.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "clubs/club_presents.h"
#include "clubs/clubs_hub.h"
#include "clubs/windows/ui_clubs_helper.h"
#include "common/g.h"
#include "common/platform.h"
#include "records/net/club_calls.h"
#include "records/net/club_room_calls.h"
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
  if (!init_completed || is_gift_sending) return;
  const std::int64_t now = Now();
  const bool has_paused = std::abs(now - last_try_timestamp) >= retry_timeout_sec;  // the clock may have been set back
  if (has_paused || (now == 0 && last_try_timestamp == 0)) SendGift().Forget();
}

// SendGift gives the present to the members, and then tells the club's chat, where they take it. In between, the save
// keeps the row without its items: a game that ends there gives nothing twice, and still tells of it.
Task<void> ClubGiftsManager::SendGift() {
  last_try_timestamp = Now();
  if (gifts.empty() || Platform::InternetIsTurnedOff()) co_return;
  const Ref self(this);
  is_gift_sending = true;
  bool is_done = gifts.front().items_count == 0;
  if (!is_done) {
    is_done = co_await GiveToMembers(gifts.front());
    if (!self) co_return;
    if (is_done && !gifts.empty()) {
      gifts.front().items_count = 0;
      G::self->SaveStateAsync().Forget();
    }
  }
  if (is_done && !gifts.empty()) {
    is_done = co_await TellClub(gifts.front());
    if (!self) co_return;
  }
  is_gift_sending = false;
  if (gifts.empty()) co_return;
  if (!is_done) {
    // One that the servers refuse doesn't hold up the others.
    std::ranges::rotate(gifts, gifts.begin() + 1);
    co_return;
  }
  gifts.erase(gifts.begin());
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

Task<bool> ClubGiftsManager::TellClub(DataClubGiftHistory gift) {
  const IClubPresents* const presents = IClubPresents::Find();
  const auto news = presents ? presents->NewsOf(gift) : std::nullopt;
  // The members take a season's present from its news, so it waits until a season runs.
  if (!news) co_return gift.gift_type != EnumClubGiftType::GOLDEN_CARD_REWARD;
  const Ref self(this);
  const bool is_known = co_await clubs_hub.CheckMyLastClub();
  if (!is_known || !self || !clubs_hub.last_club) co_return false;
  RPC_CLUB_ROOM_POST call;
  call.req.club_id = clubs_hub.last_club->id;
  call.req.message = *news;
  co_return co_await clubs_hub.api.Call(call);
}

}  // namespace game
