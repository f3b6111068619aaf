// ClubGiftsManager gives the player's whole club the presents that come with some purchases (club_presents.h). They
// wait in the save until the servers have taken them and a post in the club's chat has told of them.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "records/net/clubs.h"
#include "records/save/clubs.h"
#include "save/persistent.h"

namespace game {

class ClubsHub;

class ClubGiftsManager final : public Object, public IPersistent {
 public:
  using Clock = std::function<std::uint32_t()>;

  ClubGiftsManager(ClubsHub& clubs_hub, Clock GetTimeStamp);

  void Init();
  void Tick();  // sends what waits, every now and then
  void Dispose();

  void TreatMyClub(EnumClubGiftType gift_type, std::uint32_t item_proto_id, std::uint32_t items_count);
  void ScheduleClubGift(std::uint32_t sender_id, std::string sender_name, EnumClubGiftType gift_type,
                        std::uint32_t item_proto_id, std::uint32_t items_count);
  std::int32_t HistoryGetCount() const { return std::int32_t(gifts.size()); }
  const DataClubGiftHistory& HistoryGetAt(std::int32_t i) const { return gifts.at(std::size_t(i)); }

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Task<void> DoInit();
  Task<void> SendGift();
  Task<bool> GiveToMembers(DataClubGiftHistory gift);  // whether the servers have it
  Task<bool> TellClub(DataClubGiftHistory gift);       // whether the chat has heard all that it is to hear
  std::int64_t Now() const { return GetTimeStamp ? GetTimeStamp() : 0; }

  const Clock GetTimeStamp;
  ClubsHub& clubs_hub;
  ClubMember me;
  const std::uint32_t retry_timeout_sec = 60;
  std::int64_t last_try_timestamp = 0;
  bool init_completed = false;
  bool is_gift_sending = false;
  std::vector<DataClubGiftHistory> gifts;  // the oldest first
};

struct SideActivity MakeSideActivity(ClubGiftsManager& gifts);  // side_activity.cpp

}  // namespace game
