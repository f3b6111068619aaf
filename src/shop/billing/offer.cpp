/*
 * Builds packs and works out what they give, with coins treated apart from other rewards.
 */
#include "shop/billing/offer.h"

#include <algorithm>

#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/item_lists.h"

namespace game {

Offer::Offer(std::string sku, std::uint32_t usd_price, std::uint32_t usual_usd_price, std::string local_price,
             std::vector<ItemAmount> rewards, bool allow_empty_reward)
    : sku(std::move(sku)),
      local_price(std::move(local_price)),
      usd_price(usd_price),
      usual_usd_price(usual_usd_price),
      rewards(std::move(rewards)),
      allow_empty_reward(allow_empty_reward) {}

// Goes through the other constructor, so the discount, group, origin table and profit text start
// at their defaults. A new field is not copied unless it is added here.
Offer::Offer(const Offer& other)
    : Offer(other.sku, other.usd_price, other.usual_usd_price, other.local_price, other.rewards,
            other.allow_empty_reward) {}

SettledItems Offer::GetGoods() const {
  return SeparateAvailableItems(rewards);
}

// With rewards of 5 boosters and 100 coins this gives the coins, whatever their place in the list.
// Without rewards it gives zero coins, so callers need no check.
ItemAmount Offer::GetMainReward() const {
  if (rewards.empty()) return IInventory::MakeItem(HARD_CURRENCY_ID, 0);
  const auto coins = std::ranges::find(rewards, HARD_CURRENCY_ID, &ItemAmount::proto_id);
  return coins != rewards.end() ? *coins : rewards.front();
}

std::int64_t Offer::GetCoins() const {
  return SeparateBoosterItems(GetGoods()).first;
}

std::int64_t Offer::GetHardCurrencyAmount() const {
  const ItemAmount main = GetMainReward();
  return main.proto_id == HARD_CURRENCY_ID ? main.amount : 0;
}

}  // namespace game
