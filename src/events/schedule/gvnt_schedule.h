// Schedules that tell the hub which live events the player has: from the servers, or from the configuration where there
// are none. The player's own changes to an event, such as bought time or an early end, are laid over both.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/events/base.h"
#include "records/net/gvnt_info.h"

namespace game {

class IQuestsRegistry;
class IRemoteSwitch;

using GvntAPI = FeatureAPI<Settings::GVNT_GATEWAY>;

struct GvntSyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the schedule's own time
  std::vector<GvntInfo> available_gvnt;
};

class IGvntSchedule {
 public:
  virtual ~IGvntSchedule() = default;
  virtual Task<GvntSyncStatus> Sync() = 0;
  virtual bool IsUnlocked() const = 0;  // for players of this level
};

class GvntScheduleProd final : public IGvntSchedule {
 public:
  GvntScheduleProd(std::unique_ptr<GvntAPI> api, std::uint32_t min_level,
                   std::function<std::uint32_t()> GetCurrentLevelNumber);
  ~GvntScheduleProd() override;

  Task<GvntSyncStatus> Sync() override;
  bool IsUnlocked() const override { return GetCurrentLevelNumber() >= min_level; }

 private:
  const std::unique_ptr<GvntAPI> api;
  const std::uint32_t min_level;
  const std::function<std::uint32_t()> GetCurrentLevelNumber;
};

// Every event of the list runs from now on, and every sync begins it anew. Each event lasts for the min_duration of its
// kind.
class GvntScheduleDemo final : public IGvntSchedule {
 public:
  using GetQuests = std::function<IQuestsRegistry*()>;
  using GetSwitch = std::function<IRemoteSwitch*()>;

  // GvntScheduleDemo makes the game run by this schedule from now on, if it has any events.
  GvntScheduleDemo(std::vector<ConfGvntDemo> configured, GetQuests quests, GetSwitch remote_switch);

  Task<GvntSyncStatus> Sync() override;
  bool IsUnlocked() const override { return true; }

 private:
  bool IsListed(const ConfGvntDemo& conf) const;
  std::uint32_t GetEndStamp(std::uint32_t start, const ConfGvntDemo& conf) const;
  GvntInfo MakeInfo(const ConfGvntDemo& conf, std::uint32_t now) const;

  std::vector<ConfGvntDemo> confs;
  const GetQuests quests;
  const GetSwitch remote_switch;
};

// Asks the one or the other, as the game runs now.
class GvntSchedule final : public IGvntSchedule {
 public:
  GvntSchedule(std::unique_ptr<IGvntSchedule> prod, std::unique_ptr<IGvntSchedule> demo, bool (*is_demo_mode)())
      : prod(std::move(prod)), demo(std::move(demo)), is_demo_mode(is_demo_mode) {}

  Task<GvntSyncStatus> Sync() override { return GetImpl().Sync(); }
  bool IsUnlocked() const override { return GetImpl().IsUnlocked(); }

 private:
  IGvntSchedule& GetImpl() const { return is_demo_mode() ? *demo : *prod; }

  const std::unique_ptr<IGvntSchedule> prod, demo;
  bool (*const is_demo_mode)();
};

}  // namespace game
