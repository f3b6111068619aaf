// MesaScheduler decides which mini-event starts, and when: at most one at a time, in their order, where its start
// condition holds. It also keeps the servers' schedule.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "net/content/dlc_dependencies.h"
#include "net/feature_gateways.h"
#include "net/server_list.h"
#include "records/local/mesa_hub.h"
#include "records/minievents/mini_events.h"
#include "records/net/mesa_info.h"
#include "save/local_persistent.h"
#include "world/quests/story_lock.h"

namespace game {

class Inventory;
class MesaBase;
class UIAttention;

using MesaAPI = FeatureAPI<Settings::MESA_GATEWAY>;

struct MesaSyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the servers' time
  std::vector<MesaInfo> available_mesas;
};

// IMesaScheduler is where the schedule comes from.
class IMesaScheduler {
 public:
  virtual ~IMesaScheduler() = default;
  virtual Task<MesaSyncStatus> Sync() = 0;
  virtual bool IsUnlocked(const MesaBase& mesa) const = 0;
};

class MesaSchedulerProd final : public IMesaScheduler {
 public:
  explicit MesaSchedulerProd(std::unique_ptr<ISimpleServerAPI> api);
  ~MesaSchedulerProd() override;
  Task<MesaSyncStatus> Sync() override;
  bool IsUnlocked(const MesaBase& mesa) const override;

 private:
  std::unique_ptr<ISimpleServerAPI> api;
};

// MesaSchedulerDemo is for presentations: it has one entry, which the preference store holds. It doesn't ask the
// servers.
class MesaSchedulerDemo final : public IMesaScheduler {
 public:
  static constexpr const char* PREF_KEY = "MesaScheduleDemo_Current";

  explicit MesaSchedulerDemo(std::function<std::uint32_t()> get_time_stamp);
  Task<MesaSyncStatus> Sync() override;
  bool IsUnlocked(const MesaBase& mesa) const override;  // it is the one to be shown

 private:
  std::vector<ConfMesaDemo> confs;
  const std::function<std::uint32_t()> GetTimeStamp;
};

class MesaScheduler final : public ILocalPersistent<MesaHubLocalData> {
 public:
  using TimeGetter = std::function<std::uint32_t()>;

  MesaScheduler(std::unique_ptr<IMesaScheduler> prod, std::unique_ptr<IMesaScheduler> demo, DLCDependencies* dlcs,
                TimeGetter get_time_stamp, Configs& configs, Inventory& player_inventory, UIAttention& ui_attention);

  void Register(MesaBase& mesa) { all.push_back(&mesa); }
  void AddFake(const ConfFakeMesa& fake) { fakes.push_back(&fake); }
  Task<bool> Sync();
  void Tick(bool start_allowed, bool restart_allowed);
  void AfterGameLoaded();

  bool HasAvailable(std::uint32_t id) const;
  std::uint32_t GetIdActiveAvailable(std::int32_t type) const;  // of the first entry that can be started; 0: none
  bool CanBeStarted(const MesaInfo& entry) const;               // by this player, as far as the servers are concerned
  MesaBase* FindMesaById(std::uint32_t id) const;
  bool HasActive() const;  // also one whose beginning or ending waits to be shown

  std::string GetLocalKey() const override { return "mesa_hub"; }
  MesaHubLocalData GetDataToSave() override;
  void OnLoad(MesaHubLocalData& data) override;

  Event<MesaBase&, bool> OnStart;  // whether it is a restart
  ServerClock clock;
  ServerList list;
  std::vector<MesaInfo> available;
  std::vector<MesaBase*> all;

 private:
  IMesaScheduler& GetImpl() const;
  const MesaInfo* FindEntryOf(const MesaBase& mesa) const;  // none: the mini-event keeps what it has
  bool StartNext();
  bool CheckStoryLock(const MesaBase& mesa);
  bool CheckDLC(const MesaBase& mesa);
  void GrantFakes();

  const std::unique_ptr<IMesaScheduler> prod, demo;
  std::vector<const ConfFakeMesa*> fakes;
  DLCDependencies* const dlcs;  // may be absent
  bool awaiting_dlcs = false;
  std::vector<std::uint32_t> without_content;  // could not be downloaded in this run of the game
  Subscription dlc_sync;
  const TimeGetter GetTimeStamp;
  Inventory& player_inventory;
  StoryLock<ConfMesa> story_lock;
  bool show_story_lock_wnd = true;
  UIAttention& ui_attention;
  const std::shared_ptr<const bool> alive_ = std::make_shared<const bool>();  // for a sync that comes late
};

}  // namespace game
