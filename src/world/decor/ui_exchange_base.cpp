#include "world/decor/ui_exchange_base.h"

#include "core/log.h"
#include "progression/inventory/inventory.h"
#include "records/shop/shop.h"
#include "ui/ui_extensions.h"

namespace game {

void UIExchangeBase::Init() {
  inventory = G::self->player_inventory.Get();
}

bool UIExchangeBase::ItemAlreadyPurchased(std::uint32_t item_id) const {
  return inventory->GetTotalAmount(item_id) > 0;
}

void UIExchangeBase::CheckPurchase(const ConfShopItemBase& shop_item, const OnPurchase& on_purchase) const {
  if (ItemAlreadyPurchased(shop_item.item.proto_id)) return on_purchase(shop_item, PurchaseResult::AlreadyPurchased);
  if (inventory->Has(EnumStock::MONEY, shop_item.price)) return on_purchase(shop_item, PurchaseResult::Success);
  Log::Error("Not enough money!");
  on_purchase(shop_item, PurchaseResult::NoMoney);
}

bool UIExchangeBase::DoPurchase(const ConfShopItemBase& shop_item) {
  return inventory->Exchange(shop_item);
}

void UIExchangeBase::ShowPrice(Place plate, const ConfShopItemBase& shop_item) const {
  const Place tag = plate["price"];
  tag.Show(shop_item.price > 0 && !ItemAlreadyPurchased(shop_item.item.proto_id));
  tag["txt"].Write(UIExtensions::FmtCoins(shop_item.price));
  tag["too_dear"].Show(!inventory->Has(EnumStock::MONEY, shop_item.price));
}

}  // namespace game
