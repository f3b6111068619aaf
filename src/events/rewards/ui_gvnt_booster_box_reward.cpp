#include "events/rewards/ui_gvnt_booster_box_reward.h"

#include "common/l.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "records/progression/rewards.h"

namespace game {

void UIGvntBoosterBoxReward::SafeStart() {
  reward = GvntDecorShop::OpenBox(*base_gvnt, *box_proto);
  UIGvntBox::SafeStart();
  SetMessage(L::T("Вы смогли получить дополнительную награду!"));
  SelectBox(GvntExtensions::GetBoosterBoxIndex(*base_gvnt, base_gvnt->hub, box_proto->id, BOOSTER_BOX_VARIANTS_AMOUNT));
  ShowRewards(reward);
}

void UIGvntBoosterBoxReward::Collect() {
  CloseWithFlightAndCards(reward, "close_reward", on_collect);
}

}  // namespace game
