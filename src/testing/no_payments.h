// The payments of a player who has made none.
#pragma once

#include "shop/billing/user_rfm.h"

namespace game {

class NoPayments : public UserRFM {
 public:
  EnumPlayerRFMCategory GetCategory() const override { return EnumPlayerRFMCategory::Uncategorized; }
  std::int32_t GetTimeSinceMostRecentPayment() const override { return NO_RECENT_PAYMENTS; }
  std::int32_t GetTotalPaymentsCount() const override { return 0; }
  std::uint32_t GetGrossPaymentsSum() const override { return 0; }
};

}  // namespace game
