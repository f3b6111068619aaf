#include "match3/session/booster_shop.h"

#include "analytics/game_analytics.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"

namespace game {

const ConfShopItemBooster* BoosterShop::GetOffer(std::uint32_t booster_id) const {
  for (const ConfShopItemBooster& offer : conf.items)
    if (offer.item.proto_id == booster_id && IsAvailableByCondition(offer.item)) return &offer;
  return nullptr;
}

// A purchase that fails leaves its event open: the next one to begin discards it.
bool BoosterShop::ConfirmPurchase(const ConfShopItemBooster& offer) {
  GameAnalytics::EventBegin(GameAnalytics::MakeEventBooster<EventPurchaseBooster>(offer.item.proto_id));
  if (!inventory.Exchange(offer)) return false;
  GameAnalytics::EventCommit();
  return true;
}

}  // namespace game
