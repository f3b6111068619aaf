// ResourcesLogReporter keeps in the save what the player has lately gained and spent, and by which action, so that the
// support can tell where something went.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "analytics/analytics_reporter.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "progression/conf_type_check.h"
#include "records/save/tracking.h"
#include "save/persistent.h"
#include "save/recent_rows.h"

namespace game {

struct AnalyticsResource;
struct ConfResourceLogReporter;

struct ResourceLogEntry {
  EnumResourceGameAction action;
  std::uint32_t item_id;  // bought coins under their own id
  std::int64_t change;
  std::string order_id;  // of the store, for a payment
  std::string path;      // empty for items that the statistics don't follow
};

class ResourcesLogReporter final : public AnalyticsReporter, public IPersistent {
 public:
  ResourcesLogReporter(std::uint32_t ttl, std::function<std::uint32_t()> GetTimeStamp,
                       const ConfResourceLogReporter& conf);

  void ReportEvent(AnalyticsEvent& event) override;
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  Event<const ResourceLogEntry&> OnNewEntry;
  bool login_mode = false;  // while the save is loaded

 private:
  std::string ResourcePath(const char* direction, const AnalyticsResource& resource, const std::string& path) const;
  void AddEntry(const ResourceLogEntry& entry);

  const ConfResourceLogReporter& conf;
  const ConfTypeCheck untracked_types;
  RecentRows<DataResourceLogItem> log;
};

}  // namespace game
