// NStatsAnalyticsReporter counts events by their paths, and once more each resource that they move, by the player's
// place in the levels.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "analytics/analytics_reporter.h"
#include "analytics/lines/nstats_writer.h"
#include "engine/base/task.h"
#include "progression/conf_type_check.h"

namespace game {

struct ConfNStatsAnalyticsReporter;
struct EventBillingPayment;

class NStatsAnalyticsReporter final : public AnalyticsReporter {
 public:
  using Resources = IEventWriter::Resources;

  NStatsAnalyticsReporter(IEventWriter& writer, const ConfNStatsAnalyticsReporter& conf);
  ~NStatsAnalyticsReporter() override { tracking.Cancel(); }

  void ReportEvent(AnalyticsEvent& event) override;  // takes the untracked resources out of it, for all reporters
  void SetCustomUserProperty(std::string_view key, const PropertyValue& value) override;

  // CustomEvent is for what has no event of its own.
  void CustomEvent(const std::string& path, const Resources& received = {}, const Resources& spent = {},
                   std::int64_t count = 1, const Resources& temp_resources_in = {});

 private:
  struct Exchange {
    std::string path;
    Resources received, spent, temporary;
  };

  void WriteFollowUps(const AnalyticsEvent& event);
  void Payment(const EventBillingPayment& event);
  void WritePayment(const EventBillingPayment& event);
  void CountPayment(const std::string& what, const std::string& arg, std::int64_t count);

  Task<void> TrackWhenMetricsAreReady();
  void TrackResourcesByLevel(const Exchange& exchange);
  void TrackTempResourcesByLevel(const Exchange& exchange);
  void Track(const char* kind, const AnalyticsResource& resource, const std::string& path);

  IEventWriter& writer;
  const ConfTypeCheck untracked_types;
  oakstats::Fields CustomUserProperties;
  std::vector<Exchange> untold;  // their lines need the player's place
  Task<void> tracking;
};

}  // namespace game
