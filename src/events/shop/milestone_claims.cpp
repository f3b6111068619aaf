/*
 * Gives the next reward of an event and, as a separate step, shows what it held. ClaimNextReward
 * changes the progress and the inventory and reports both as one analytics event; the index it
 * returns is what OpenReward takes. The other two functions walk the shop's items to gather its
 * decor and to tell whether a preview has something to show.
 */
#include "events/shop/milestone_claims.h"

#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "events/decor/decor_stage.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/items.h"
#include "records/progression/rewards.h"
#include "save/configs.h"

namespace game::GvntMilestones {

std::int32_t ClaimNextReward(GvntBase& gvnt, bool is_on_track) {
  GvntProgress& progress = gvnt.progress();
  // Read before the claim, which may move the counter; the analytics below read it afterwards on
  // purpose, as the order of the milestone.
  const std::int32_t index = progress.rewards_claimed;
  const auto* const next = progress.ClaimNextReward();
  if (!next) return -1;
  const SettledItems reward = *next;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntMilestoneReward>(gvnt);
  event.milestone_order = std::uint32_t(progress.rewards_claimed);
  GameAnalytics::EventBegin(event);
  if (is_on_track) {
    const SeparatedGvntItems items = GvntExtensions::SeparateAllGvntItems(reward, *gvnt.hub.configs);
    // The order of the lists is a priority, and just one item is tracked. A reward with an avatar
    // and a dress reports the dress.
    for (const auto* const list : {&items.festive_decor, &items.geo_society_decor, &items.dresses, &items.avatars})
      if (!list->empty()) {
        gvnt.TrackNewReward(list->front().proto_id);
        break;
      }
  }
  // The inventory and the campaign's addition both come between EventBegin and EventCommit, so
  // what they record can belong to this reward's event. Keep new grants inside that pair.
  gvnt.hub.inventory->Add(reward);
  if (is_on_track)
    gvnt.hub.conditional_rewards->TryApplyGvntReward(gvnt.info.type, gvnt.info.id,
                                                     std::uint32_t(progress.rewards_claimed));
  GameAnalytics::EventCommit();
  return index;
}

void OpenReward(const GvntBase& gvnt, const ConfGvntDecorShop& shop, std::int32_t index,
                std::function<void()> on_close) {
  SettledItems decor, other;
  // The index must have a reward, as the result is used without a test. The first festive decor
  // goes to the decor list and later ones to the others: a box, decor A, decor B and coins give A
  // on one side, B and coins on the other.
  for (const SettledItem& item : *gvnt.progress().GetRewardAt(index))
    if (!gvnt.hub.configs->Find<ProtoBoosterBox>(item.proto_id))  // they open at home
      (decor.empty() && gvnt.hub.configs->Find<ProtoFestiveDecor>(item.proto_id) ? decor : other).push_back(item);
  // A reward of boxes alone opens no window, so on_close runs here; otherwise whatever the caller
  // planned next would not happen.
  if (decor.empty() && other.empty()) return on_close ? on_close() : void();
  // Of five milestones, index 4 is the last, and its decor gets a preview.
  const bool is_last = index + 1 == std::ssize(shop.milestones);
  gvnt.ui_actions.MilestoneReward({.reward_index = index,
                                   .other = std::move(other),
                                   .decor = std::move(decor),
                                   .preview_decor = is_last,
                                   .on_close = std::move(on_close)});
}

std::vector<const ProtoFestiveDecor*> AllFestiveDecor(const GvntBase& gvnt, const ConfGvntDecorShop& shop) {
  std::vector<const ProtoFestiveDecor*> all;
  const auto take = [&](std::int32_t, std::uint32_t id, std::uint32_t, std::int64_t) {
    all.push_back(&gvnt.hub.configs->Get<ProtoFestiveDecor>(id));
    // True keeps the walk going, so that all the decor is gathered.
    return true;
  };
  GvntExtensions::ForeachAllItems(shop, *gvnt.hub.configs, take, 0, {&ProtoFestiveDecor::TABLE});
  return all;
}

bool HasPreview(const GvntBase& gvnt, const ConfGvntDecorShop& shop) {
  // One piece with a placeholder for its slot is enough, but the event must have a preview action
  // as well.
  const auto has_place = [](const ProtoFestiveDecor* decor) { return DecorStage::FindPlaceholder(decor->slot); };
  return gvnt.ui_actions.Has(gvnt.ui_actions.conf.full_decor_preview) &&
         std::ranges::any_of(AllFestiveDecor(gvnt, shop), has_place);
}

}  // namespace game::GvntMilestones
