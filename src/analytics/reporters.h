// Where events go: the maker's own statistics and outside services.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

class ServerAPI;
struct AnalyticsEvent;

class NStatsEventWriterLive {
 public:
  void Pause(bool) {}  // stub: the maker's first statistics service
};
class NStatsAnalyticsReporter {
 public:
  void CustomEvent(std::string_view /*path*/, std::int32_t /*count*/ = 1) {}  // stub: the same
};

class InHouseAnalyticsReporter {
 public:
  static std::unique_ptr<InHouseAnalyticsReporter> CreateDefault(const std::string& /*url*/,
                                                                 const std::string& /*token*/, ServerAPI&,
                                                                 bool /*allow_expedited_events*/) {
    return std::make_unique<InHouseAnalyticsReporter>();
  }
  void Tick() {}                              // stub: the maker's own statistics
  void Suspend() {}                           // stub: the same
  void ReportEvent(const AnalyticsEvent&) {}  // stub: the same
};

class ResourcesLogReporter {
 public:
  // An item's gain or loss: the action, the item, how much, the order that paid for it, and where in the game.
  Event<std::int32_t, std::uint32_t, std::int64_t, const std::string&, const std::string&> OnNewEntry;
  bool login_mode = false;  // stub: the log of gains and spendings
};

class AppsFlyerBridge {};  // stub: where players come from
class DevToDevAnalytics {
 public:
  void Init() {}               // stub: the same
  void UpdateUserProfile() {}  // stub: a second statistics service
};
class CombinedAnalytics {};  // stub: hands each event to all of these

class UAInfoProvider {
 public:
  void Tick() {}  // stub: asks where the player came from
};

struct AppInstallTracker {
  static void TrackIfNecessary() {}  // stub: reports the first start
};

}  // namespace game
