// Sources of the list of battle passes: the servers, or, for presentations and without servers, the configuration.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <vector>

#include "engine/base/task.h"
#include "net/feature_gateways.h"
#include "records/battlepass/battle_pass.h"
#include "records/net/battle_pass_info.h"

namespace game {

class IQuestsRegistry;
class IRemoteSwitch;

using IBattlePassAPI = ISimpleServerAPI;
using BattlePassAPI = FeatureAPI<Settings::BATTLE_PASS_GATEWAY>;

struct BattlePassSyncStatus {
  bool success = false;
  std::uint32_t stamp = 0;  // the servers' time
  std::vector<BattlePassInfo> available;
};

class IBattlePassSchedule {
 public:
  virtual ~IBattlePassSchedule() = default;
  virtual Task<BattlePassSyncStatus> Sync() = 0;
  virtual bool IsUnlocked() const = 0;
};

class BattlePassScheduleProd final : public IBattlePassSchedule {
 public:
  BattlePassScheduleProd(std::unique_ptr<IBattlePassAPI> api, std::uint32_t min_level,
                         std::function<std::uint32_t()> GetCurrentLevelNumber);

  Task<BattlePassSyncStatus> Sync() override;
  bool IsUnlocked() const override;

 private:
  const std::unique_ptr<IBattlePassAPI> api;
  const std::uint32_t min_level;
  const std::function<std::uint32_t()> GetCurrentLevelNumber;
};

class BattlePassScheduleDemo final : public IBattlePassSchedule {
 public:
  static constexpr const char* PREF_KEY_CURRENT = "BattlePassScheduleDemo_CurrentBP";
  using GetQuests = std::function<const IQuestsRegistry*()>;  // both come and go with the story and the player
  using GetRemoteSwitch = std::function<const IRemoteSwitch*()>;

  // BattlePassScheduleDemo lets a season that was forced to start take the place of all others, and turns the demo mode
  // on for it.
  BattlePassScheduleDemo(std::vector<ConfBattlePassDemo> confs, GetQuests quests, GetRemoteSwitch remote_switch);

  Task<BattlePassSyncStatus> Sync() override;
  bool IsUnlocked() const override { return true; }
  void ForceStart(std::uint32_t proto_id, std::uint32_t duration);

  static std::optional<ConfBattlePassDemo> ExtractFromPrefs();
  static void SaveToPrefs(const std::optional<ConfBattlePassDemo>& conf);
  static std::uint32_t GetEndStamp(std::uint32_t start, const ConfBattlePassDemo& conf, const IRemoteSwitch* switches);

 private:
  bool IsHeldBack(const ConfBattlePassDemo& conf) const;

  std::vector<ConfBattlePassDemo> confs;
  const GetQuests quests;
  const GetRemoteSwitch remote_switch;
};

class BattlePassSchedule final : public IBattlePassSchedule {
 public:
  BattlePassSchedule(std::unique_ptr<BattlePassScheduleProd> prod, std::unique_ptr<BattlePassScheduleDemo> demo);

  Task<BattlePassSyncStatus> Sync() override { return GetImpl().Sync(); }
  bool IsUnlocked() const override { return GetImpl().IsUnlocked(); }
  IBattlePassSchedule& GetImpl() const;

  static bool IsBattlePassDemoMode();
  inline static bool battle_pass_force_demo = false;  // set by the demo schedule when it has something to run

  const std::unique_ptr<BattlePassScheduleProd> prod;
  const std::unique_ptr<BattlePassScheduleDemo> demo;
};

}  // namespace game
