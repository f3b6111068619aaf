/*
 * Puts the main and the special progress of an event behind one set of calls. The constructor
 * picks the shop, the item types and the progress for the chosen track, and exactly one of main
 * and special is set from then on. Questions common to both go through steps; the rest branch on
 * the pointer that is set. Exchange checks first, then spends, moves the track on and grants, all
 * between the begin and the commit of one analytics event.
 */
#include "events/boards/reward_track.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "events/families/gvnt_with_quest_rewards.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/progress/gvnt_special_progress.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/live_event_events.h"
#include "save/configs.h"
#include "world/festival/festival_zone_registry.h"

namespace game {

// steps is bound from main or special, so it must stay declared after both: fields are initialised
// in the order of their declaration.
RewardTrack::RewardTrack(GvntWithQuestRewards& gvnt, bool is_special)
    : gvnt(gvnt),
      shop(is_special ? gvnt.hub.configs->Get<ConfGvntDecorShop>(gvnt.GetSpecialShopId()) : gvnt.shop),
      item_types(is_special ? GvntWithQuestRewards::GetSpecialShopItemTypes() : gvnt.GetShopItemTypes()),
      main(is_special ? nullptr : &gvnt.progress()),
      special(is_special ? &gvnt.hub.special_progress->GetProgress(gvnt) : nullptr),
      steps(main ? static_cast<const GvntRewardSteps&>(*main) : *special) {}

std::int32_t RewardTrack::GetCurrentProgress() const {
  return main ? main->GetCurrentProgress() : special->GetCurrentProgress();
}

RewardTrack::Items RewardTrack::GetNextReward() const {
  const Items* const reward = steps.GetNextReward();
  return reward ? *reward : Items();
}

bool RewardTrack::CanExchange() const {
  const auto* const price = GetNextRewardPrice();
  return steps.GetNextReward() && price && gvnt.hub.inventory->Has(*price);
}

std::optional<RewardTrack::Items> RewardTrack::Exchange(const std::string& shop_name) const {
  if (!CanExchange()) return std::nullopt;
  // Reward and price are copied before the claim, because once the track has moved on the same
  // getters answer for the step after.
  const Items reward = GetNextReward();
  const GvntRewardSteps::Price price = *GetNextRewardPrice();
  auto event = GameAnalytics::MakeEventGvnt<EventGvntExchangeReward>(gvnt);
  // Rewards are counted from 1 here: with two claimed, this exchange reports 3.
  event.reward_order = std::uint32_t(GetRewardsClaimed() + 1);
  event.shop_name = shop_name;
  GameAnalytics::EventBegin(event);
  IInventory& inventory = *gvnt.hub.inventory;
  inventory.Spend(price);
  if (main)
    main->ClaimNextReward();
  else
    special->ClaimNextReward();
  TrackNewReward(reward);
  inventory.Add(reward);
  GameAnalytics::EventCommit();
  for (const ItemAmount& item : GvntExtensions::SeparateAllGvntItems(reward, *gvnt.hub.configs).geo_society_decor)
    G::self->festival_zones->WelcomePiece(item.proto_id);
  return reward;
}

// Reports one item at most: the first match in the order of item_types. A reward with none of
// these types is not reported.
void RewardTrack::TrackNewReward(const Items& reward) const {
  for (const RecordTable* type : item_types)
    if (const ItemAmount* item = GvntExtensions::CheckNodeReward(reward, *gvnt.hub.configs, {type}))
      return gvnt.TrackNewReward(item->proto_id);
}

std::uint32_t RewardTrack::GetSecondsBeforeReset() const {
  return special ? special->GetSecondsBeforeReset() : 0;
}

bool RewardTrack::WillReset() const {
  return special && special->WillReset();
}

// On the main track the handler is dropped and an empty Subscription comes back, so a caller
// needn't ask which track it has.
Subscription RewardTrack::OnReset(std::function<void()> handler) const {
  return special ? special->OnReset.Subscribe(std::move(handler)) : Subscription();
}

}  // namespace game
