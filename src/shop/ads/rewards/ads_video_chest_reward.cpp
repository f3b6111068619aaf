/*
 * Pays one item for each successful video and adds a random prize when the counter fills.
 * HandleImpressionSuccess leads the way: TryTakeReward makes the items and moves the counter, then
 * the inventory gets them within an analytics event. The lists of items depend on the player's
 * test group. Init must come before, because it picks the limit that holds the counter.
 */
#include "shop/ads/rewards/ads_video_chest_reward.h"

#include <algorithm>
#include <utility>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "engine/base/error.h"
#include "engine/base/random.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/reward_events.h"
#include "records/shop/ads.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

std::unique_ptr<AdsVideoChestReward> AdsVideoChestReward::Create(Environment environment) {
  return std::make_unique<AdsVideoChestReward>(std::move(environment));
}

AdsVideoChestReward::AdsVideoChestReward(Environment environment)
    : AdsProgressiveReward(std::move(environment)),
      ads_conf(SettingsOf<ConfRewardedAdsSettings>(env.conf, "@marketing/ads_settings")),
      ad_watched_switch(env.limits, EnumLimit::ads_video_chest_ad_watched, env.time_getter) {}

// Groups -1 and 0 count in the usual limit, groups from 1 up in the test's own. The group is kept
// for the analytics event.
void AdsVideoChestReward::Init() {
  ab_group_index = GetABGroupIndex();
  AdsProgressiveReward::Init(ab_group_index < 1 ? EnumLimit::ads_video_chest_total
                                                : EnumLimit::ads_video_chest_total_ab_test);
}

SettledItems AdsVideoChestReward::GenerateReward() {
  // The item is read before the step, as the counter is its index: with a total of 3, the videos
  // pay items 0, 1 and 2, and the third also resets the counter and brings the prize.
  std::vector<ItemAmount> reward{GetImpressionReward()};
  IncProgress(1);
  if (ProgressIsReached()) {
    ResetProgress();
    if (const SettledItems prizes = GetLastRewards(); !prizes.empty())
      reward.push_back(prizes[std::size_t(Random::Shared().Range(0, std::int32_t(prizes.size())))]);
  }
  return Inventory::OpenBoosterBoxIfExists(reward, env.conf);
}

// Unlike the base, this does not wait for a full counter, and it returns true for each video.
bool AdsVideoChestReward::TryTakeReward(SettledItems& reward) {
  reward = GenerateReward();
  ConsiderWatch();
  return true;
}

void AdsVideoChestReward::ConsiderWatch() {
  if (!ad_watched_switch.IsOn()) ad_watched_switch.Set();
}

// The items are made before the event begins, but added to the inventory inside it. The callback
// runs after the commit, so what it does is not part of the event.
void AdsVideoChestReward::HandleImpressionSuccess(const AdShowResult& result, AdsVideoChestReward& chest,
                                                  IInventory& inventory,
                                                  const std::function<void(const SettledItems&)>& on_granted) {
  SettledItems reward;
  chest.TryTakeReward(reward);
  EventRewardedAdImpression event = GameAnalytics::MakeAdEvent(result);
  event.ab_group_index = chest.ab_group_index;
  GameAnalytics::EventBegin(event);
  inventory.Add(reward);
  GameAnalytics::EventCommit();
  on_granted(reward);
}

bool AdsVideoChestReward::HasReward() const {
  return !SeparateAvailableItems(ResolveConfChestReward(ads_conf.ads_chest_reward).items).empty();
}

// HasReward makes the same check without throwing, so ask it first.
SettledItems AdsVideoChestReward::GetImpressionRewards() const {
  SettledItems items = SeparateAvailableItems(ResolveConfChestReward(ads_conf.ads_chest_reward).items);
  if (items.empty()) throw Error("The chest of advertisements pays nothing for a video");
  return items;
}

SettledItems AdsVideoChestReward::GetLastRewards() const {
  return SeparateAvailableItems(ResolveConfChestReward(ads_conf.ads_chest_last_reward).items);
}

// The index wraps round: with 3 items, 4 gives item 1. An empty list has thrown before the
// division.
SettledItem AdsVideoChestReward::GetImpressionReward(std::uint32_t index) const {
  const SettledItems rewards = GetImpressionRewards();
  return rewards[index % rewards.size()];
}

// A group without a list of its own gets the usual rewards: with 2 lists, group 1 takes the second
// and group 2 falls back. The result refers into the spec and must not outlive it.
const ConfAdChestReward& AdsVideoChestReward::ResolveConfChestReward(const ConfAdChestRewardSpec& spec) const {
  const std::int32_t group = spec.ab_test != 0 ? env.ab_testing.GetGroupFromConf(spec.ab_test) : -1;
  return group >= 0 && std::cmp_less(group, spec.ab_rewards.size()) ? spec.ab_rewards[std::size_t(group)]
                                                                    : spec.rewards;
}

}  // namespace game
