// Schedules that tell the derby hub which derbies there are, and run its races: the servers, or a derby on the device
// alone (derby_schedule_local.h).
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "net/simple_server_api.h"
#include "records/net/race_calls.h"

namespace game {

class Derby;
class Race;

struct DerbySyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the schedule's own time, or 0
  std::vector<DerbyInfo> derby;
};
struct RaceJoinStatus {
  bool success = false;
  std::uint32_t stamp = 0;
  RaceInfo race_info;
};
struct RaceUpdateStatus {
  bool success = false;
  std::uint32_t stamp = 0;
  RaceSummary race_summary;
};

// IRaceAPI reads what is handed over before its first wait, since a sync may replace it.
class IRaceAPI {
 public:
  virtual ~IRaceAPI() = default;
  virtual Task<RaceJoinStatus> Join(const Derby& derby) = 0;
  virtual Task<RaceUpdateStatus> Update(const Race& race) = 0;  // tells the player's score, and asks for all others
};

class IDerbySchedule {
 public:
  virtual ~IDerbySchedule() = default;
  virtual Task<DerbySyncStatus> Sync() = 0;
  virtual IRaceAPI& GetRaceAPI() = 0;
};

class RemoteRaceAPI final : public IRaceAPI {
 public:
  explicit RemoteRaceAPI(ISimpleServerAPI& api) : api(api) {}

  Task<RaceJoinStatus> Join(const Derby& derby) override;
  Task<RaceUpdateStatus> Update(const Race& race) override;

 private:
  ISimpleServerAPI& api;
};

class RemoteDerbySchedule final : public IDerbySchedule {
 public:
  RemoteDerbySchedule(ISimpleServerAPI& api, std::unique_ptr<IRaceAPI> race_api)
      : api(api), race_api(std::move(race_api)) {}

  Task<DerbySyncStatus> Sync() override;
  IRaceAPI& GetRaceAPI() override { return *race_api; }

 private:
  ISimpleServerAPI& api;
  const std::unique_ptr<IRaceAPI> race_api;
};

}  // namespace game
