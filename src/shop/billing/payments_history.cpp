/*
 * Keeps the player's ledger of payments and answers questions about it. A purchase finds its row
 * by SKU and order id, then by payload, and gets a new row when neither matches; status, result
 * and stamp are then written into that row. The sums, counts and medians read the same vector and
 * pass each row through ShouldCountPayment. Rows are only appended, so the newest is at the back,
 * and the searches for it rely on this order.
 */
#include "shop/billing/payments_history.h"

#include <algorithm>
#include <charconv>
#include <numeric>

#include "core/text/format.h"
#include "records/save/state.h"
#include "shop/billing/billing.h"

namespace game {

// Walks back from the newest row, since one SKU can have many rows. An empty value is no wildcard:
// it matches rows whose field is empty, so a caller must rule that out where it matters.
std::optional<std::size_t> PaymentsHistory::FindNewest(const std::string& sku, std::string DataClientPayment::*field,
                                                       const std::string& value) const {
  // The test comes before the decrement, so the unsigned index runs from size() - 1 down to 0 and
  // never wraps; an empty ledger skips the body.
  for (std::size_t index = payments.size(); index-- > 0;)
    if (payments[index].sku == sku && payments[index].*field == value) return index;
  return std::nullopt;
}

// Gives an index and not a reference, because NewPayment may move the vector's elements. When it
// has to make a row, it needs request.offer.
std::size_t PaymentsHistory::RetrieveRelevantPendingPaymentIdx(const PurchaseRequest& request) {
  if (const auto index = FindNewest(request.sku, &DataClientPayment::order_id, request.transaction_id)) {
    Billing::logger->Debug(Format("Found payment {0} by order id '{1}'", {*index, request.transaction_id}));
    return *index;
  }
  // The payload is the second key, for a row whose stored order id differs from the request's. An
  // empty payload would match unrelated rows without one, so such a match is dropped.
  if (const auto index = FindNewest(request.sku, &DataClientPayment::payload, request.payload);
      index && !request.payload.empty()) {
    Billing::logger->Debug(Format("Found payment {0} by payload '{1}'", {*index, request.payload}));
    return *index;
  }
  Billing::logger->Debug("Pending payment not found, creating new one");
  NewPayment(request);
  return payments.size() - 1;
}

// The offer must be set, for its price and gems are copied into the row. The reference returned is
// good only until the next append or Load.
const DataClientPayment& PaymentsHistory::NewPayment(const PurchaseRequest& request) {
  DataClientPayment payment;
  payment.id = ids.NextId();
  payment.status = EnumClientPaymentStatus::PENDING;
  payment.order_id = request.transaction_id;
  payment.sku = request.sku;
  payment.price = request.offer->usd_price;
  payment.gems = std::uint32_t(request.offer->GetHardCurrencyAmount());
  payment.stamp = Now();
  payment.player_gross = GetGrossPaymentsSum();
  return payments.emplace_back(std::move(payment));
}

void PaymentsHistory::UpdatePendingPaymentStatus(const PurchaseRequest& request, EnumClientPaymentStatus status) {
  const std::size_t index = RetrieveRelevantPendingPaymentIdx(request);
  DataClientPayment& payment = payments[index];
  // Summed before the status changes, so a row that was still pending is not in its own total:
  // with 499 and 999 counted earlier, a purchase of 199 stores 1498, not 1697.
  payment.player_gross = GetGrossPaymentsSum();
  payment.payload = request.payload;
  payment.status = status;
  payment.qa_role = GetQARole ? GetQARole() : EnumQAUserRole::Unknown;
  // A row found by its payload takes the order id here, which lets IsGranted and later updates
  // find it by that id.
  payment.order_id = request.transaction_id;
  payment.stamp = Now();
  payment.result = request.result;
}

void PaymentsHistory::CompletePendingPayment(const PurchaseRequest& request) {
  UpdatePendingPaymentStatus(request, EnumClientPaymentStatus::COMPLETE);
}

// A late failure does not take back an order that was granted: it would be granted again.
void PaymentsHistory::UpdateBillingResultInPayment(const PurchaseRequest& request) {
  // Without an offer the lookup could not make a missing row.
  if (!request.offer || request.transaction_id.empty() || IsGranted(request)) return;
  const std::size_t index = RetrieveRelevantPendingPaymentIdx(request);
  payments[index].result = request.result;
}

void PaymentsHistory::MarkGranted(const PurchaseRequest& request) {
  // The search comes first because CompletePendingPayment would make a row where there is none.
  if (FindNewest(request.sku, &DataClientPayment::order_id, request.transaction_id)) CompletePendingPayment(request);
}

bool PaymentsHistory::IsGranted(const PurchaseRequest& request) const {
  const auto index = FindNewest(request.sku, &DataClientPayment::order_id, request.transaction_id);
  if (!index || request.transaction_id.empty()) return false;
  // The status alone is not enough: CompletePendingPayment copies the request's result, which may
  // be a failure.
  return payments[*index].status == EnumClientPaymentStatus::COMPLETE && ShouldCountPayment(payments[*index]);
}

bool PaymentsHistory::ShouldCountPayment(const DataClientPayment& payment) {
  using enum EnumClientPaymentStatus;
  return (payment.status == COMPLETE || payment.status == VERIFIED) && payment.result == EnumBillingPaymentResult::OK;
}

std::uint32_t PaymentsHistory::GetGrossPaymentsSum() const {
  std::uint32_t sum = 0;
  for (const DataClientPayment& payment : payments)
    if (ShouldCountPayment(payment)) sum += payment.price;
  return sum;
}

std::int32_t PaymentsHistory::GetPaymentsCount() const {
  return std::int32_t(std::ranges::count_if(payments, ShouldCountPayment));
}

std::vector<std::uint32_t> PaymentsHistory::PricesBetween(std::uint32_t t1, std::uint32_t t2) const {
  std::vector<std::uint32_t> prices;
  for (const DataClientPayment& payment : payments)
    if (ShouldCountPayment(payment) && t1 < payment.stamp && payment.stamp < t2) prices.push_back(payment.price);
  return prices;
}

std::uint32_t PaymentsHistory::GetLatestPaymentsSum(std::uint32_t t1, std::uint32_t t2) const {
  const std::vector<std::uint32_t> prices = PricesBetween(t1, t2);
  return std::accumulate(prices.begin(), prices.end(), 0u);
}

std::uint32_t PaymentsHistory::GetMedianPaymentsInInterval(std::uint32_t t1, std::uint32_t t2) const {
  return GetMedian(PricesBetween(t1, t2));
}

// Takes a copy, as it has to sort. With an odd count both indices are the same; with an even one
// the two middle values are averaged, rounding down and without overflow: 100, 199, 500, 999 give
// midpoint(199, 500) = 349. No values give 0.
std::uint32_t PaymentsHistory::GetMedian(std::vector<std::uint32_t> values) {
  if (values.empty()) return 0;
  std::ranges::sort(values);
  return std::midpoint(values[(values.size() - 1) / 2], values[values.size() / 2]);
}

// The newest counted payment that reaches the limit, not the smallest: after 999, 499 and 199, a
// limit of 400 gives 499. Zero means there is none.
std::uint32_t PaymentsHistory::GetLastPaymentAboveOrEqualThis(std::uint32_t above_this) const {
  for (auto payment = payments.rbegin(); payment != payments.rend(); ++payment)
    if (ShouldCountPayment(*payment) && payment->price >= above_this) return payment->price;
  return 0;
}

std::uint32_t PaymentsHistory::GetTimeSinceLastPayment() const {
  if (payments.empty()) return 0;
  const std::uint32_t now = Now();
  // The stamp is capped at the present, so a clock set back gives 0 and not a huge unsigned
  // number: now 1000 and stamp 1300 make 1000 - 1000.
  return now - std::min(payments.back().stamp, now);
}

std::string PaymentsHistory::GetSKUByOrderId(const std::string& order_id) const {
  const auto found = std::ranges::find(payments, order_id, &DataClientPayment::order_id);
  return found != payments.end() ? found->sku : "";
}

std::int32_t PaymentsHistory::GetHighestOrderNumber() const {
  std::int32_t highest = 0;
  for (const DataClientPayment& payment : payments) {
    const char* const end = payment.order_id.data() + payment.order_id.size();
    std::int32_t number = 0;
    // The whole id must be digits, so "12ab" is left out. An empty id, or a number too large for
    // 32 bits, also stops at the end but leaves `number` at 0, and so can't raise the maximum.
    if (std::from_chars(payment.order_id.data(), end, number).ptr == end) highest = std::max(highest, number);
  }
  return highest;
}

void PaymentsHistory::Load(DataGame& state) {
  payments = state.client_payments;
  // NewPayment draws its ids from this factory, so it has to be shown the saved ones before a row
  // is added.
  for (const DataClientPayment& payment : payments) ids.Recognize(payment.id);
}

void PaymentsHistory::Save(DataGame& state) {
  state.client_payments = payments;
}

}  // namespace game
