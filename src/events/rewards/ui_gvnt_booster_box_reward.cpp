#include "events/rewards/ui_gvnt_booster_box_reward.h"

#include <utility>

#include "common/l.h"
#include "events/families/decor_shop_event.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "records/progression/rewards.h"

namespace game {

void UIGvntBoosterBoxReward::SafeStart() {
  is_open = true;
  reward = GvntDecorShop::OpenBox(*base_gvnt, *box_proto);
  UIGvntBox::SafeStart();
  SetMessage(L::T("Вы смогли получить дополнительную награду!"));
  SelectBox(GvntExtensions::GetBoosterBoxIndex(*base_gvnt, base_gvnt->hub, box_proto->id, BOOSTER_BOX_VARIANTS_AMOUNT));
  ShowRewards(reward);
}

void UIGvntBoosterBoxReward::Collect() {
  CloseWithFlightAndCards(reward, "close_reward", std::exchange(on_collect, nullptr));
}

// A box that the window can't show is opened all the same, or it would come again at every return home.
void UIGvntBoosterBoxReward::OnClose() {
  if (!std::exchange(is_open, true)) GvntDecorShop::OpenBox(*base_gvnt, *box_proto);
  if (const Action go_on = std::exchange(on_collect, nullptr)) go_on();
  UIGvntBox::OnClose();
}

}  // namespace game
