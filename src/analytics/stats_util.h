// What reports say about the player and the device.
#pragma once

#include <cstdint>
#include <string>

#include "common/g.h"
#include "core/pref.h"
#include "engine/base/error.h"
#include "records/analytics/level_events.h"
#include "records/analytics/settings.h"
#include "records/save/tracking_enums.h"
#include "save/configs.h"
#include "shop/billing.h"

namespace game {

class LevelSequence;
class UserRFM;

struct UserMetrics {
  LevelSequence* main_playthrough = nullptr;
  UserRFM* billing_stats = nullptr;
};
class UserSegmentation {
 public:
  UserSegmentation(const ConfAnalyticsUserSegmentation&, const UserMetrics&) {
  }  // stub: the player's cohort in each metric
};

class StatsUtil {
 public:
  static void ProvideMetrics(UserMetrics, UserSegmentation) {}  // stub: what the questions below are answered from
  static void SetScreen(EnumScreenFunnel) {}                    // stub: counts the time on each screen
  static void UI(std::string_view /*window*/, const std::string& /*layout*/, std::int32_t /*ab_group*/) {
  }                                                                          // stub: sends that it opened
  static bool IsQAUser() { return false; }                                   // stub: the player's role at the servers
  static std::uint32_t GetInGamePlayerId() { return 0; }                     // stub: the save's player
  static std::uint32_t GetMainPlaythroughM3LevelNumber() { return 1; }       // stub: the main sequence's place
  static std::uint32_t GetRegTime() { return 0; }                            // stub: when the player began; 0: unknown
  static std::uint8_t GetRFMCategory() { return 0; }                         // stub: how the player pays; 0: unknown
  static std::uint32_t GetMetricUint(EnumAnalyticsUserMetric) { return 0; }  // stub: the player's metrics
  static AnalyticsM3Level GetCurrentM3LevelInfo() { return {}; }             // stub: the level that is played
  static std::string GetM3SequenceName(std::uint32_t) { return {}; }         // stub: the sequence's record

  // Codes of at most 16 letters; empty before billing has begun, and for an unknown country.
  static std::string GetCurrencyCode() {
    return HasBilling() ? G::self->billing->user.GetUserCurrency().substr(0, 16) : "";
  }
  static std::string GetCountryCode() {
    return HasBilling() ? G::self->billing->user.GetUserCountry().substr(0, 16) : "";
  }

  // A record of the statistics' own store: none, or a failure, when it has no such one.
  static const ConfBase* ConfFind(std::uint32_t id) { return configs ? configs->Find<ConfBase>(id) : nullptr; }
  static const ConfBase& Conf(std::uint32_t id) {
    if (const ConfBase* record = ConfFind(id)) return *record;
    throw Error("Invalid config: " + std::to_string(id));
  }

  inline static Configs* configs = nullptr;
  inline static PrefString advertising_id{"StatsUtil_AdvertisingId"};
  inline static PrefString conf_bundle_version{"StatsUtil_ConfBundleVersion"};

 private:
  static bool HasBilling() { return G::self && G::self->billing; }
};

}  // namespace game
