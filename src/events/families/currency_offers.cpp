#include "events/families/currency_offers.h"

#include "engine/base/numbers.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "shop/offers.h"
#include "shop/offers/kinds/bonus_offers.h"

namespace game {

std::uint32_t GetCurrencyMultiplier(const IGvntCollectingCurrency& gvnt, const GvntHub& hub) {
  if (!hub.special_offers || !GvntExtensions::HasSpecialOfferGroupXMyltiply(gvnt)) return 1;
  const SpecialOffer* const offer = hub.special_offers->ActiveOfferFromGroup(gvnt.GetSpecialOfferGroupXMultiply());
  return dynamic_cast<const SpecialOfferGvntXMultiply*>(offer) ? 2 : 1;
}

bool ConvertToMoney(const GvntHub& hub, std::initializer_list<MoneyRate> rates, std::vector<ItemAmount>& rewards,
                    std::vector<ItemAmount>& converted) {
  rewards.clear();
  converted.clear();
  float worth = 0;
  for (const MoneyRate& rate : rates) worth += rate.to_money * float(hub.inventory->GetTotalAmount(rate.currency));
  const std::int64_t money = ToInt64(worth);
  if (money == 0) return false;
  rewards.push_back(IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), money));
  for (const MoneyRate& rate : rates)
    converted.push_back(
        IInventory::MakeItem(std::uint32_t(rate.currency), hub.inventory->GetTotalAmount(rate.currency)));
  return true;
}

}  // namespace game
