/*
 * Looks up the running offer for an event's currency, derives the level multiplier from it, and
 * prices leftover currency in money. The conversion only reads the inventory and fills the
 * caller's lists.
 */
#include "events/families/currency_offers.h"

#include "common/g.h"
#include "engine/base/numbers.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/inventory.h"
#include "shop/offers/kinds/bonus_offers.h"

namespace game {

// The capability interface is not derived from GvntBase, so a cross-cast reaches the event's type,
// which the search needs.
SpecialOfferGvntXMultiply* FindCurrencyOffer(const IGvntCollectingCurrency& gvnt) {
  const auto* const event = dynamic_cast<const GvntBase*>(&gvnt);
  if (!event || !G::self->special_offers || !GvntExtensions::HasSpecialOfferGroupXMyltiply(gvnt)) return nullptr;
  return SpecialOfferGvntXMultiply::FindRunning(gvnt.GetSpecialOfferGroupXMultiply(), event->info.type);
}

std::uint32_t GetCurrencyMultiplier(const IGvntCollectingCurrency& gvnt, const GvntHub& hub) {
  return hub.special_offers && FindCurrencyOffer(gvnt) ? 2 : 1;
}

// The worths are summed before the one conversion to a whole number, so fractions of several
// currencies add up: 3 units at 0.5 and 2 at 0.25 give 1.5 + 0.5 = 2.
void ConvertToMoney(const GvntHub& hub, std::initializer_list<MoneyRate> rates, SettledItems& rewards,
                    SettledItems& converted) {
  float worth = 0;
  for (const MoneyRate& rate : rates) worth += rate.to_money * float(hub.inventory->GetTotalAmount(rate.currency));
  const std::int64_t money = ToInt64(worth);
  if (money == 0) return;
  rewards.push_back(IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), money));
  for (const MoneyRate& rate : rates)
    converted.push_back(
        IInventory::MakeItem(std::uint32_t(rate.currency), hub.inventory->GetTotalAmount(rate.currency)));
}

}  // namespace game
