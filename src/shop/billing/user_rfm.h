// UserRFM sorts the player by how lately, how often and how much they have paid.
#pragma once

#include <cstdint>
#include <functional>
#include <limits>
#include <memory>
#include <vector>

#include "records/offers/base_enums.h"

namespace game {

class PaymentsHistory;
struct DataClientPayment;

class UserRFM {
 public:
  static constexpr std::int32_t NO_RECENT_PAYMENTS = std::numeric_limits<std::int32_t>::min();

  virtual ~UserRFM() = default;
  virtual EnumPlayerRFMCategory GetCategory() const = 0;
  virtual std::int32_t GetTimeSinceMostRecentPayment() const = 0;  // seconds
  virtual std::int32_t GetTotalPaymentsCount() const = 0;
  virtual std::uint32_t GetGrossPaymentsSum() const = 0;
};

class UserRFMHistoryBased final : public UserRFM {
 public:
  class IAlgorithm {
   public:
    virtual ~IAlgorithm() = default;
    virtual EnumPlayerRFMCategory GetCategoryForHistory(const PaymentsHistory& history) const = 0;
  };

  UserRFMHistoryBased(const PaymentsHistory& history, std::function<std::uint32_t()> GetTimeStamp,
                      std::unique_ptr<IAlgorithm> algorithm)
      : history(history), GetTimeStamp(std::move(GetTimeStamp)), algorithm(std::move(algorithm)) {}

  EnumPlayerRFMCategory GetCategory() const override { return algorithm->GetCategoryForHistory(history); }
  std::int32_t GetTimeSinceMostRecentPayment() const override;
  std::int32_t GetTotalPaymentsCount() const override;
  std::uint32_t GetGrossPaymentsSum() const override;
  DataClientPayment GetMostRecentPayment() const;  // with the id 0 when there is none

 private:
  const PaymentsHistory& history;
  const std::function<std::uint32_t()> GetTimeStamp;
  const std::unique_ptr<IAlgorithm> algorithm;
};

// RFMBasedOnSpending goes by the last three payments, also those that failed.
class RFMBasedOnSpending final : public UserRFMHistoryBased::IAlgorithm {
 public:
  EnumPlayerRFMCategory GetCategoryForHistory(const PaymentsHistory& history) const override;
  static float GetAverageSpending(const std::vector<DataClientPayment>& rows);
  static EnumPlayerRFMCategory GetCategoryBySpending(std::uint32_t average_check);
};

// RFMBasedOnSpecialOffersPool takes the view that the personal offers have of the player, once they have one.
class RFMBasedOnSpecialOffersPool final : public UserRFMHistoryBased::IAlgorithm {
 public:
  EnumPlayerRFMCategory GetCategoryForHistory(const PaymentsHistory& history) const override;
  static EnumPlayerRFMCategory CategoryFromOffersPool();

 private:
  RFMBasedOnSpending fallback;
};

}  // namespace game
