// RewardTrack is one of the two ways on which an event with quests gives its rewards for its currency: the main one, or
// that of the special shop, which begins anew from time to time. Both boards exchange through it.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "common/settled_items.h"
#include "engine/base/event.h"
#include "events/gvnt_capabilities.h"
#include "events/progress/gvnt_reward_steps.h"
#include "records/events/rewards.h"

namespace game {

class GvntProgress;
class GvntSpecialProgress;
class GvntWithQuestRewards;
class IInventory;

class RewardTrack {
 public:
  using Items = SettledItems;

  RewardTrack(GvntWithQuestRewards& gvnt, bool is_special);

  std::int32_t GetCurrentProgress() const;
  std::int32_t GetMaxProgress() const { return steps.GetMaxProgress(); }
  std::int32_t GetRewardsClaimed() const { return steps.GetRewardsClaimed(); }
  bool IsCompleted() const { return GetCurrentProgress() >= GetMaxProgress(); }
  Items GetNextReward() const;  // as far as this player can have it; nothing when all are claimed
  const Items& GetRewardAt(std::int32_t step) const { return *steps.GetRewardAt(step); }
  // GetNextRewardPrice returns null when all are claimed.
  const GvntRewardSteps::Price* GetNextRewardPrice() const { return steps.GetNextRewardPrice(); }
  bool CanExchange() const;
  // Exchange pays for the next reward and grants it. If the player can't pay, it returns nothing and changes nothing.
  std::optional<Items> Exchange(const std::string& shop_name) const;

  std::uint32_t GetSecondsBeforeReset() const;                // 0 on the main one
  bool WillReset() const;                                     // before the event is over
  Subscription OnReset(std::function<void()> handler) const;  // which the main one never does

  GvntWithQuestRewards& gvnt;
  const ConfGvntDecorShop& shop;
  const ItemTypes& item_types;  // what it is about, the most important first
  GvntProgress* const main;     // one of the two
  GvntSpecialProgress* const special;

 private:
  void TrackNewReward(const Items& reward) const;

  const GvntRewardSteps& steps;  // of main or special
};

}  // namespace game
