// An event's currency: offers multiply what levels pay, and the rest is turned into money at the end.
#pragma once

#include <cstdint>
#include <initializer_list>
#include <vector>

#include "events/gvnt_capabilities.h"

namespace game {

class GvntHub;
struct ItemAmount;

std::uint32_t GetCurrencyMultiplier(const IGvntCollectingCurrency& gvnt, const GvntHub& hub);  // 2 while an offer runs

struct MoneyRate {
  EnumStock currency;
  float to_money;  // for each unit
};
// False, and both lists empty, when there is nothing or it is worth nothing.
bool ConvertToMoney(const GvntHub& hub, std::initializer_list<MoneyRate> rates, std::vector<ItemAmount>& rewards,
                    std::vector<ItemAmount>& converted);

}  // namespace game
