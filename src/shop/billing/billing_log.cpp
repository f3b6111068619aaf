/*
 * Sends one analytics event for each step of a purchase, filled with what the preferences hold at
 * that moment. INITIATED starts a new sequence and wipes the old values, and later steps reuse
 * what is stored. A payload or order id must therefore be set before the step that should report
 * it.
 */
#include "shop/billing/billing_log.h"

#include "analytics/game_analytics.h"
#include "analytics/measurements/lifetime_tracker.h"
#include "analytics/stats_util.h"
#include "assets/files/hash.h"
#include "core/log.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "engine/base/random.h"
#include "records/analytics/shop_events.h"

namespace game {

namespace {

constexpr std::size_t LONGEST_EXTRA_INFO = 256;
constexpr std::size_t LONGEST_LOGGED_ID = 128;

}  // namespace

void GameBillingLogger::Error(const std::string& message) {
  Log::ErrorRemote(message).Forget();
}

void BillingProcessingLog::LogStep(EnumBillingPaymentProcessingStep step, const std::string& extra_info) {
  auto event = GameAnalytics::MakeEvent<EventBillingPaymentProcessingLog>();
  event.extra_info = Truncate(extra_info, LONGEST_EXTRA_INFO);
  // For INITIATED the extra info is the SKU. NewPayment has to come first, because it empties the
  // stored SKU.
  if (step == EnumBillingPaymentProcessingStep::INITIATED) {
    NewPayment();
    SetSKU(event.extra_info);
  }
  event.sequence_id = GetCurrentId();
  event.step = std::int32_t(step);
  event.lifetime_sec = lifetime.GetAccumulatedInGameLifeTime();
  event.session_number = lifetime.GetSessionNumber();
  event.sku = GetCurrentSKU();
  event.billing_table = GetCurrentTable();
  event.payload = GetCurrentPayload();
  event.tx_id = GetCurrentOrderId();
  GameAnalytics::Event(std::move(event));
}

void BillingProcessingLog::NewPayment() {
  id.Update(std::int32_t(MakePaymentId()));
  billing_table.Update(std::int32_t(StatsUtil::billing_table_id));
  SetSKU("");
  SetPayload("");
  SetOrderId("");
}

std::uint32_t BillingProcessingLog::MakePaymentId() const {
  // The random number keeps two payments with the same time stamp apart, save for a collision of
  // the hash.
  return Hash::CRC28(Format("{0}.{1}", {GetTimeStamp(), Random::Shared().Range(0.f, 1.f)}));
}

std::string BillingProcessingLog::GetCurrentSKU() {
  // Cut only on the way into the event; the preference keeps its longer text.
  return Truncate(sku.Get(), LONGEST_LOGGED_ID);
}

std::string BillingProcessingLog::GetCurrentPayload() {
  return Truncate(payload.Get(), LONGEST_LOGGED_ID);
}

std::string BillingProcessingLog::GetCurrentOrderId() {
  return Truncate(tx_id.Get(), LONGEST_LOGGED_ID);
}

}  // namespace game
