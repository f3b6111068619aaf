// Billing's log: lines for developers, and one analytics event for each step of a purchase.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "core/pref.h"
#include "records/shop/payments_enums.h"

namespace game {

class PlayerLifetimeTracker;

class Logger {
 public:
  virtual ~Logger() = default;
  virtual void Debug(const std::string& message) = 0;
  virtual void Warn(const std::string& message) = 0;
  virtual void Error(const std::string& message) = 0;
};

// Swallows all levels, so that a logger derived from it overrides just those it wants to pass on.
class NullLogger : public Logger {
 public:
  void Debug(const std::string&) override {}
  void Warn(const std::string&) override {}
  void Error(const std::string&) override {}
};

// Passes errors to the remote log without waiting for it; Debug and Warn stay silent.
class GameBillingLogger final : public NullLogger {
 public:
  void Error(const std::string& message) override;
};

class IProcessingLog {
 public:
  virtual ~IProcessingLog() = default;
  // The default for extra_info belongs to this declaration alone. A call through
  // BillingProcessingLog itself must pass the argument, since default arguments follow the static
  // type.
  virtual void LogStep(EnumBillingPaymentProcessingStep step, const std::string& extra_info = {}) = 0;
  virtual void SetPayload(const std::string& payload) = 0;
  virtual void SetOrderId(const std::string& order_id) = 0;
};

// Stands in where a log is required but no events are wanted.
class NullProcessingLog final : public IProcessingLog {
 public:
  void LogStep(EnumBillingPaymentProcessingStep, const std::string&) override {}
  void SetPayload(const std::string&) override {}
  void SetOrderId(const std::string&) override {}
};

// The purchase under way is kept in the preferences, so that steps after a restart belong to its sequence.
class BillingProcessingLog final : public IProcessingLog {
 public:
  // The tracker is held by reference and must outlive the log. GetTimeStamp is used just for
  // making payment ids.
  BillingProcessingLog(const PlayerLifetimeTracker& lifetime, std::function<std::uint32_t()> GetTimeStamp)
      : lifetime(lifetime), GetTimeStamp(std::move(GetTimeStamp)) {}

  void LogStep(EnumBillingPaymentProcessingStep step, const std::string& extra_info) override;
  // Takes effect from the next LogStep on and lasts until the next INITIATED step clears it.
  void SetPayload(const std::string& value) override { payload.Update(value); }
  void SetOrderId(const std::string& value) override { tx_id.Update(value); }
  // Not in the interface, because LogStep sets the SKU itself from the extra info of INITIATED.
  void SetSKU(const std::string& value) { sku.Update(value); }

 private:
  void NewPayment();
  std::uint32_t MakePaymentId() const;
  std::uint32_t GetCurrentId() { return std::uint32_t(id.Get()); }
  std::uint32_t GetCurrentTable() { return std::uint32_t(billing_table.Get()); }
  std::string GetCurrentSKU();
  std::string GetCurrentPayload();
  std::string GetCurrentOrderId();

  const PlayerLifetimeTracker& lifetime;
  const std::function<std::uint32_t()> GetTimeStamp;
  // These keys find the values again after a restart. Renaming one would cut a purchase under way
  // from its earlier steps.
  PrefInt id{"BillingProcessingLog_id"};
  PrefInt billing_table{"BillingProcessingLog_billing_table"};
  PrefString sku{"BillingProcessingLog_sku"};
  PrefString payload{"BillingProcessingLog_payload"};
  PrefString tx_id{"BillingProcessingLog_tx_id"};
};

}  // namespace game
