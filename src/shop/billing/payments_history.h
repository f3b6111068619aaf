// PaymentsHistory is the player's saved payments, one row for each order. Sums and counts take only those that went
// through.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "records/save/shop.h"
#include "save/auto_increment_id_factory.h"
#include "save/persistent.h"

namespace game {

struct PurchaseRequest;

class PaymentsHistory final : public IPersistent {
 public:
  // The way of a payment
  std::size_t RetrieveRelevantPendingPaymentIdx(const PurchaseRequest& request);  // found or made
  void SavePendingPayment(const PurchaseRequest& request) { RetrieveRelevantPendingPaymentIdx(request); }
  const DataClientPayment& NewPayment(const PurchaseRequest& request);
  void UpdatePendingPaymentStatus(const PurchaseRequest& request, EnumClientPaymentStatus status);
  void CompletePendingPayment(const PurchaseRequest& request);
  void UpdateBillingResultInPayment(const PurchaseRequest& request);

  // The mark goes into the same save as the goods. Purchases that the servers restore have no row, and get none.
  void MarkGranted(const PurchaseRequest& request);
  bool IsGranted(const PurchaseRequest& request) const;  // never without an order id

  // Questions; both ends of an interval are left out
  static bool ShouldCountPayment(const DataClientPayment& payment);
  const std::vector<DataClientPayment>& GetHistory() const { return payments; }
  std::uint32_t GetGrossPaymentsSum() const;
  std::int32_t GetPaymentsCount() const;
  std::uint32_t GetLatestPaymentsSum(std::uint32_t t1, std::uint32_t t2) const;
  std::uint32_t GetMedianPaymentsInInterval(std::uint32_t t1, std::uint32_t t2) const;
  static std::uint32_t GetMedian(std::vector<std::uint32_t> values);
  std::uint32_t GetLastPaymentAboveOrEqualThis(std::uint32_t above_this) const;
  std::uint32_t GetTimeSinceLastPayment() const;  // of the newest row, whatever became of it
  std::string GetSKUByOrderId(const std::string& order_id) const;
  std::int32_t GetHighestOrderNumber() const;  // of the order ids that are plain numbers

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  std::function<std::uint32_t()> GetTimeStamp;
  std::function<EnumQAUserRole()> GetQARole;

 private:
  std::optional<std::size_t> FindNewest(const std::string& sku, std::string DataClientPayment::*field,
                                        const std::string& value) const;
  std::vector<std::uint32_t> PricesBetween(std::uint32_t t1, std::uint32_t t2) const;
  std::uint32_t Now() const { return GetTimeStamp ? GetTimeStamp() : 0; }

  AutoIncrementIdFactory ids;
  std::vector<DataClientPayment> payments;  // the oldest first
};

}  // namespace game
