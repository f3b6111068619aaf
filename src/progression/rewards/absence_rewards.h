// AbsenceRewards welcomes a player who has been away. When each reward was last claimed stays on the device.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "records/local/absence_rewards.h"
#include "save/local_persistent.h"

namespace game {

class Configs;
class IInventory;
struct ConfAbsenceReward;
struct ConfAbsenceRewards;

struct AbsenceReward {
  const ConfAbsenceReward* conf;
  std::uint32_t last_claimed_time = 0;  // 0: never
};

class AbsenceRewards final : public ILocalPersistent<AbsenceRewardsLocalData> {
 public:
  static constexpr const char* LOCAL_STORAGE_KEY = "absence_rewards";
  static constexpr std::uint32_t FIRST_LEVEL = 17;  // earlier players get none, whatever the record says
  using Number = std::function<std::uint32_t()>;
  using ErrorAction = std::function<void(const std::string&)>;

  AbsenceRewards(Configs& configs, const ConfAbsenceRewards& conf, IInventory& inventory, Number m3_level,
                 Number time_getter, ErrorAction log_remote_error_action);

  void UpdateLastAbsenceTime(std::uint32_t game_stop_time);  // 0: the game has never stopped
  void OnPlayerIsHome() { has_come_home = true; }
  bool AwaitsPlayer() { return last_absence_time != 0 && !has_come_home && HaveRewardForAbsence(last_absence_time); }
  bool HaveRewardForAbsence(std::uint32_t time_interval) { return GetRewardForAbsence(time_interval) != nullptr; }
  bool TryClaimReward(SettledItems& claimed_reward);  // and grants it

  std::string GetLocalKey() const override { return LOCAL_STORAGE_KEY; }
  AbsenceRewardsLocalData GetDataToSave() override;
  void OnLoad(AbsenceRewardsLocalData& data) override;

 private:
  static bool Matcher(const ConfAbsenceReward& conf, std::uint32_t time_interval, std::uint32_t m3_level);
  AbsenceReward* GetRewardForAbsence(std::uint32_t time_interval);
  AbsenceReward* FindRewardById(const std::string& id);
  void ReportTooEarly(const AbsenceReward& reward, std::uint32_t now) const;

  Configs& configs;
  IInventory& inventory;
  const Number m3_level, time_getter;
  const ErrorAction log_remote_error_action;  // may be absent
  std::vector<AbsenceReward> rewards;
  std::uint32_t last_absence_time = 0;  // 0: none to reward
  bool has_come_home = false;           // since then
};

}  // namespace game
