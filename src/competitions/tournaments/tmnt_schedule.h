// Schedules that tell the hub which tournaments there are and how the player stands: from the servers, or from a
// simulation on the device (tmnt_schedule_demo.h).
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "competitions/tournaments/tmnt.h"
#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/record.h"
#include "records/save/competitions.h"

namespace game {

using TmntAPI = FeatureAPI<Settings::TMNT_GATEWAY, 8>;

struct TmntSyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the schedule's own time
  std::vector<TmntInfo> available_tmnt;
  std::vector<Poly<TmntPlace>> places;
  std::vector<DataTmntReward> rewards;
};

struct TmntRatingsStatus {
  bool success = false;
  std::uint32_t stamp = 0;
  Poly<TmntRatings> ratings;  // may be none
};

class ITmntSchedule {
 public:
  using Metrics = std::vector<DataTmntMetric>;
  using GetMetrics = std::function<void(Metrics&)>;
  using MarkMetrics = std::function<void(const Metrics&)>;

  virtual ~ITmntSchedule() = default;
  virtual Task<TmntSyncStatus> Sync() = 0;
  virtual Task<TmntRatingsStatus> GetRatings(const ITmnt& tmnt) = 0;
  virtual bool IsUnlocked() const = 0;  // for players of this level
  // The first fills a list with what the schedule does not know yet, the second is told what it knows now.
  virtual void Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) = 0;
};

class TmntScheduleProd final : public ITmntSchedule {
 public:
  TmntScheduleProd(TmntAPI& api, std::uint32_t min_level, std::function<std::uint32_t()> get_level)
      : api(api), min_level(min_level), GetCurrentLevelNumber(std::move(get_level)) {}

  Task<TmntSyncStatus> Sync() override;
  Task<TmntRatingsStatus> GetRatings(const ITmnt& tmnt) override;
  bool IsUnlocked() const override { return GetCurrentLevelNumber() >= min_level; }
  void Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) override;

 private:
  TmntAPI& api;
  const std::uint32_t min_level;
  const std::function<std::uint32_t()> GetCurrentLevelNumber;
  GetMetrics get_unsent_metrics_cb;
  MarkMetrics mark_sent_metrics_cb;
};

// Asks the one or the other, as the game runs now.
class TmntSchedule final : public ITmntSchedule {
 public:
  TmntSchedule(std::unique_ptr<ITmntSchedule> prod, std::unique_ptr<ITmntSchedule> demo)
      : prod(std::move(prod)), demo(std::move(demo)) {}

  Task<TmntSyncStatus> Sync() override { return GetImpl().Sync(); }
  Task<TmntRatingsStatus> GetRatings(const ITmnt& tmnt) override { return GetImpl().GetRatings(tmnt); }
  bool IsUnlocked() const override { return GetImpl().IsUnlocked(); }
  void Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) override {
    prod->Init(get_unsent_metrics, mark_sent_metrics);
    demo->Init(get_unsent_metrics, mark_sent_metrics);
  }

 private:
  ITmntSchedule& GetImpl() const;

  const std::unique_ptr<ITmntSchedule> prod, demo;
};

}  // namespace game
