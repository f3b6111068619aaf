#include "events/rewards/ui_gvnt_booster_box_reward.h"

#include "analytics/game_analytics.h"
#include "common/l.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/random_reward_generator.h"
#include "records/analytics/live_event_events.h"
#include "records/progression/rewards.h"

namespace game {

void UIGvntBoosterBoxReward::SafeStart() {
  ApplyBoxRewardToUser();
  UIGvntBox::SafeStart();
  SetMessage(L::T("Вы смогли получить дополнительную награду!"));
  SelectBox(GvntExtensions::GetBoosterBoxIndex(*base_gvnt, base_gvnt->hub, box_proto->id, BOOSTER_BOX_VARIANTS_AMOUNT));
  ShowRewards(reward);
}

void UIGvntBoosterBoxReward::ApplyBoxRewardToUser() {
  IInventory& inventory = *base_gvnt->hub.inventory;
  auto event = GameAnalytics::MakeEventGvnt<EventGvntMysteryBoxOpen>(*base_gvnt);
  event.proto_id = box_proto->id;
  GameAnalytics::EventBegin(event);
  // Without the box there is nothing in it: it may have been opened meanwhile.
  if (inventory.Spend(box_proto->id, 1)) reward = RandomRewardGenerator::Generate(box_proto->reward);
  inventory.Add(reward);
  GameAnalytics::EventCommit();
}

void UIGvntBoosterBoxReward::Collect() {
  CloseWithFlightAndCards(reward, "close_reward", on_collect);
}

}  // namespace game
