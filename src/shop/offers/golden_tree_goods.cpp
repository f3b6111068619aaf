#include "shop/offers/golden_tree_goods.h"

#include "common/g.h"
#include "progression/inventory/item_lists.h"
#include "records/events/rewards.h"
#include "save/configs.h"

namespace game {

std::optional<GoldenTreeGoods> GoldenTreeGoods::FindIn(const SettledItems& goods) {
  for (const ItemAmount& item : goods)
    if (const auto* const tree = G::self->conf->Find<ProtoGoldenTreeCoin>(item.proto_id))
      return GoldenTreeGoods{SeparateBoosterItems(goods).first, tree->daily_reward.amount, item.amount};
  return std::nullopt;
}

}  // namespace game
