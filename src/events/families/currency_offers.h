// An event's currency: offers multiply what levels pay, and the rest is turned into money at the end.
#pragma once

#include <cstdint>
#include <initializer_list>

#include "common/settled_items.h"
#include "events/gvnt_capabilities.h"

namespace game {

class GvntHub;
class SpecialOfferGvntXMultiply;
struct ItemAmount;

// FindCurrencyOffer returns the running offer that doubles what levels pay for the event, or null.
SpecialOfferGvntXMultiply* FindCurrencyOffer(const IGvntCollectingCurrency& gvnt);
std::uint32_t GetCurrencyMultiplier(const IGvntCollectingCurrency& gvnt, const GvntHub& hub);  // 2 while it runs

struct MoneyRate {
  EnumStock currency;
  float to_money;  // for each unit
};
// ConvertToMoney adds to both lists, unless there is nothing, or it is worth nothing.
void ConvertToMoney(const GvntHub& hub, std::initializer_list<MoneyRate> rates, SettledItems& rewards,
                    SettledItems& converted);

}  // namespace game
