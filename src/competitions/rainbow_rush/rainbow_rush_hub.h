// RainbowRushHub keeps the rainbow rushes that the servers hold, the races that the player has joined in them, and what
// was scored there.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "competitions/rainbow_rush/rainbow_rush.h"
#include "net/feature_gateways.h"
#include "net/server_clock.h"
#include "records/local/rush_hub.h"
#include "save/auto_increment_id_factory.h"
#include "save/local_persistent.h"
#include "save/persistent.h"

namespace game {

class Configs;

using RainbowRushAPI = FeatureAPI<Settings::RUSH_GATEWAY>;

class RainbowRushHub final : public Object, public IPersistent, public ILocalPersistent<RushHubLocalData> {
 public:
  RainbowRushHub(Configs& its_configs, std::unique_ptr<RainbowRushAPI> its_api);
  ~RainbowRushHub() override;
  const ConfRainbowRush& config() const;
  bool IsUnlocked() const;
  std::int32_t GetStatsABGroup() const;

  Task<bool> Sync(bool dev_skip_lock_check);
  Task<bool> JoinRace(RainbowRush& rush);   // and starts it
  Task<bool> LeaveRace(RainbowRush& rush);  // and closes it

  bool IsInRace() const;               // in any of them
  RainbowRush* FindAvailable() const;  // the one in which the player races, or else the first that is allowed
  RainbowRush* FindAllowed() const;    // the same, while it is active
  RainbowRush* FindAvailable(std::uint32_t id) const;
  const RushRace* GetRace(std::uint32_t rush_id, std::uint32_t race_id) const;
  std::uint32_t SecondsLeft(const Rush& info, std::uint32_t local_now) const;

  // Progress of the player
  void ChangePersonal(const DataRush& row);
  void AddScores(DataRushScore entry);  // numbers it
  std::vector<DataRushScore> GetMyScores(std::uint32_t rush_id, std::uint32_t race_id) const;
  std::vector<RushScoreRecord> FindUnsavedScores(std::uint32_t rush_id, std::uint32_t race_id) const;
  Task<bool> SyncScores();

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  std::string GetLocalKey() const override { return "rush_hub"; }
  RushHubLocalData GetDataToSave() override;
  void OnLoad(RushHubLocalData& cache) override;

  std::vector<RainbowRush*> available;  // in the servers' order
  std::vector<RushRace> races;

 private:
  void Apply(RPC_RSP_RUSH_SYNC reply);
  void TakeOver(std::vector<RushRace> listed);
  void Add(const Rush& info);
  void Confirm(const RushRace& race);

  Configs& configs;
  const std::unique_ptr<RainbowRushAPI> api;
  std::vector<std::unique_ptr<RainbowRush>> all;  // also those that are gone: a window or a level may still show one
  std::vector<DataRush> personal;
  std::vector<DataRushScore> scores;
  AutoIncrementIdFactory ids;
  ServerClock clock;
};

struct SideActivity MakeSideActivity(RainbowRushHub& hub);  // side_activity.cpp

}  // namespace game
