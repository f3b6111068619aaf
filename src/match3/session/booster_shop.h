// Sells boosters for the player's money.
#pragma once

#include <cstdint>

#include "records/shop/shop.h"

namespace game {

class IInventory;

class BoosterShop {
 public:
  BoosterShop(IInventory& inventory, const ConfShopBooster& shop_conf) : inventory(inventory), conf(shop_conf) {}

  const ConfShopItemBooster* GetOffer(std::uint32_t booster_id) const;  // null when it is not sold
  bool ConfirmPurchase(const ConfShopItemBooster& offer);

  IInventory& inventory;
  const ConfShopBooster& conf;
};

}  // namespace game
