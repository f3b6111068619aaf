/*
 * Derives the player's payment figures and category from the payments history. UserRFMHistoryBased
 * leaves the category to its algorithm: one averages recent prices, the other asks the personal
 * offers first and falls back on that average.
 */
#include "shop/billing/user_rfm.h"

#include <algorithm>

#include "common/g.h"
#include "engine/base/numbers.h"
#include "shop/billing/payments_history.h"
#include "shop/offers.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"

namespace game {

std::int32_t UserRFMHistoryBased::GetTimeSinceMostRecentPayment() const {
  const DataClientPayment payment = GetMostRecentPayment();
  // The id 0 marks the empty record that GetMostRecentPayment returns for an empty history.
  if (payment.id == 0) return NO_RECENT_PAYMENTS;
  // A payment may be stamped ahead of the clock: at time 100 a stamp of 105 gives -5, which is
  // raised to 0.
  return std::max(std::int32_t(GetTimeStamp() - payment.stamp), 0);
}

std::int32_t UserRFMHistoryBased::GetTotalPaymentsCount() const {
  return history.GetPaymentsCount();
}

std::uint32_t UserRFMHistoryBased::GetGrossPaymentsSum() const {
  return history.GetGrossPaymentsSum();
}

DataClientPayment UserRFMHistoryBased::GetMostRecentPayment() const {
  const auto& rows = history.GetHistory();
  // Searches all rows, so their order does not matter here; an empty list has no maximum to
  // dereference.
  return rows.empty() ? DataClientPayment() : *std::ranges::max_element(rows, {}, &DataClientPayment::stamp);
}

EnumPlayerRFMCategory RFMBasedOnSpending::GetCategoryForHistory(const PaymentsHistory& history) const {
  const float average = GetAverageSpending(history.GetHistory());
  // No payments, or only free ones, give an average of 0 and so StarterPack.
  return average <= 0 ? EnumPlayerRFMCategory::StarterPack : GetCategoryBySpending(std::uint32_t(ToInt64(average)));
}

float RFMBasedOnSpending::GetAverageSpending(const std::vector<DataClientPayment>& rows) {
  const std::size_t count = std::min<std::size_t>(3, rows.size());
  float sum = 0;
  // Takes the last rows by position, so the newest must stand at the end. Prices 2, 10, 20, 30
  // average to 20, a SuperWhale. The start index cannot wrap, as count never exceeds the size.
  for (std::size_t index = rows.size() - count; index < rows.size(); ++index) sum += float(rows[index].price);
  return count == 0 ? 0 : sum / float(count);
}

EnumPlayerRFMCategory RFMBasedOnSpending::GetCategoryBySpending(std::uint32_t average_check) {
  // Each limit belongs to the higher category: 5 is already a Dolphin and 15 a Whale.
  if (average_check < 5) return EnumPlayerRFMCategory::Minnow;
  if (average_check < 15) return EnumPlayerRFMCategory::Dolphin;
  return average_check < 20 ? EnumPlayerRFMCategory::Whale : EnumPlayerRFMCategory::SuperWhale;
}

EnumPlayerRFMCategory RFMBasedOnSpecialOffersPool::GetCategoryForHistory(const PaymentsHistory& history) const {
  const EnumPlayerRFMCategory category = CategoryFromOffersPool();
  // Uncategorized means that the offers have no view of the player.
  return category != EnumPlayerRFMCategory::Uncategorized ? category : fallback.GetCategoryForHistory(history);
}

EnumPlayerRFMCategory RFMBasedOnSpecialOffersPool::CategoryFromOffersPool() {
  if (!G::InGame() || !G::self->special_offers) return EnumPlayerRFMCategory::Uncategorized;
  const auto* const personal = G::self->special_offers->GetSubManager<SpecialOffersSubManagerForYou>();
  return personal ? personal->player_rfm : EnumPlayerRFMCategory::Uncategorized;
}

}  // namespace game
