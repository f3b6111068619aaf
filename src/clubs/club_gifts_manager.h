// ClubGiftsManager gives the player's whole club a present when the player buys the ticket of the running battle pass.
// The presents wait in the save until the servers have taken them, and a post in the club's chat tells of each.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "records/net/club_room_calls.h"
#include "records/save/clubs.h"
#include "save/persistent.h"

namespace game {

class BattlePassHub;
class ClubsHub;
class Configs;
struct PurchaseRequest;

class ClubGiftsManager final : public Object, public IPersistent {
 public:
  using Clock = std::function<std::uint32_t()>;

  ClubGiftsManager(Configs& configs, ClubsHub& clubs_hub, BattlePassHub& battle_pass_hub, Clock GetTimeStamp);

  void Init();
  void Tick();  // sends what waits, every now and then
  void Dispose();

  void ScheduleClubGift(std::uint32_t sender_id, std::string sender_name, EnumClubGiftType gift_type,
                        std::uint32_t item_proto_id, std::uint32_t items_count);
  void ScheduleBattlePassClubGiftForVip();
  std::int32_t HistoryGetCount() const { return std::int32_t(gifts.size()); }
  const DataClubGiftHistory& HistoryGetAt(std::int32_t i) const { return gifts.at(std::size_t(i)); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Task<void> DoInit();
  Task<void> OnBillingPurchase(std::vector<std::uint32_t> bought);
  Task<void> SendGift();
  Task<bool> GiveToMembers(DataClubGiftHistory gift);  // whether the servers have it
  Task<void> PostMessage();
  void TellClub(const DataClubGiftHistory& gift);
  std::int64_t Now() const { return GetTimeStamp ? GetTimeStamp() : 0; }

  Configs& configs;
  const Clock GetTimeStamp;
  ClubsHub& clubs_hub;
  BattlePassHub& battle_pass_hub;
  ClubMember me;
  const std::uint32_t retry_timeout_sec = 60;
  std::int64_t last_try_timestamp = 0;
  std::int64_t last_failed_post_timestamp = 0;
  bool init_completed = false;
  bool is_gift_sending = false;
  bool is_message_posting = false;
  std::vector<DataClubGiftHistory> gifts;               // the oldest first
  std::vector<Poly<ClubRoomMessage>> pending_messages;  // the same
  Subscription on_purchase;
};

struct SideActivity MakeSideActivity(ClubGiftsManager& gifts);  // side_activity.cpp

}  // namespace game
