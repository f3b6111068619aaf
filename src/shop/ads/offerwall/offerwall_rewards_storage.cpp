/*
 * Queues the reports of offerwall services in memory and mirrors the whole queue into one
 * preferences string, so that they outlive a restart. Reports join at the back and are claimed
 * from the front, and both operations save the queue after changing it. The rules are needed only
 * at the claim, where a stored report is turned into a result for the game.
 */
#include "shop/ads/offerwall/offerwall_rewards_storage.h"

#include <utility>

#include "core/log.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "engine/device/preferences.h"

namespace game {

OfferwallRewardsStorage::OfferwallRewardsStorage(std::shared_ptr<IOfferwallRules> offerwall_rules)
    : offerwall_rules(std::move(offerwall_rules)) {
  LoadLocal();
}

// Services also report that nothing was earned, or that an earning was taken back: there is nothing to congratulate on.
void OfferwallRewardsStorage::Store(const OfferwallSDKRewardResult& report) {
  // Only a successful report without a positive amount is dropped. A failed one is queued whatever
  // its amount.
  if (report.status == OfferwallSDKRewardResult::Status::Success && report.granted_reward_amount <= 0) return;
  pending_sdk_rewards.list.push_back(report);
  SaveLocal();
}

OfferwallRewardResult OfferwallRewardsStorage::ClaimPendingReward() {
  if (!HasPendingReward()) return OfferwallRewardResult::Unavailable();
  auto& list = pending_sdk_rewards.list;
  // A copy, because the erase below destroys the element.
  const OfferwallSDKRewardResult oldest = list.front();
  list.erase(list.begin());
  SaveLocal();
  return OfferwallRewardResult::FromSDKResult(oldest, *offerwall_rules);
}

void OfferwallRewardsStorage::LoadLocal() {
  pending_sdk_rewards = {};
  const std::string text = Preferences::Get().GetString(PendingSDKRewards::PREF_KEY);
  if (text.empty()) return;
  try {
    const Data stored = Data::Parse(text);
    // If an Error is thrown midway, the reports read before it stay in the list.
    for (const Data& report : stored["list"].Items())
      pending_sdk_rewards.list.push_back(OfferwallSDKRewardResult::FromData(report));
  } catch (const Error& error) {
    Log::Error(std::string("The offerwall's pending rewards can't be read: ") + error.what());
  }
}

// SaveLocal writes at once: a service reports a reward only once.
void OfferwallRewardsStorage::SaveLocal() const {
  Data list = Data::List();
  for (const OfferwallSDKRewardResult& report : pending_sdk_rewards.list) list.Add(report.ToData());
  Preferences::Get().SetString(PendingSDKRewards::PREF_KEY, Data::Record({{"list", list}}).Print());
  Preferences::Get().Flush();
}

}  // namespace game
