// BattlePassPartRewards is the track of a season: a row that everybody earns with medals and a row for those who hold
// the season's golden ticket. Each reward goes from locked over unlocked to claimed. The track says what medals unlock
// and what still waits for its time; whoever claims a reward grants it.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "common/settled_items.h"
#include "records/save/progress.h"
#include "records/shared/shared.h"

namespace game {

class IInventory;
struct DataGame;
struct ProtoBattlePassPartRewards;
struct ProtoBattlePassRewardForMedals;

// BattlePassReward is a step of a row.
struct BattlePassReward {
  using State = EnumBattlePassRewardState;

  bool IsLocked() const { return state == State::LOCKED && price.amount > 0; }
  bool IsClaimed() const;  // also one that gives nothing, once it is reached
  bool IsUnlocked() const { return (state == State::UNLOCKED || price.amount == 0) && !IsClaimed(); }
  State GetState() const;
  std::uint32_t GetTimeLeft(std::uint32_t stamp) const { return unlock_time < stamp ? 0 : unlock_time - stamp; }
  SettledItem item() const;       // the first that is available, or an empty one
  ItemAmount shown_item() const;  // also once it was taken, and is no more available

  bool ApplyState(bool is_vip_player, std::uint32_t unlock_stamp);  // whether an unlock was pending

  std::int32_t index = 0;
  bool is_vip = false;
  ItemAmount price;  // in medals
  State state = State::LOCKED;
  bool is_auto = false;                 // claimed without a tap
  bool reopen = false;                  // can be won again and again: the super box
  std::uint32_t unlock_time = 0;        // it can't be claimed earlier
  State pending_state = State::LOCKED;  // UNLOCKED: reached, but not shown yet; CLAIMED: shown
  std::vector<ItemAmount> items;
};

// ClaimedReward is what the player got for a step.
struct ClaimedReward {
  SettledItem item;
  SettledItems given;  // the item, or all that was in it if it is a booster box
};

class BattlePassPartRewards {
 public:
  static constexpr float NO_NEXT_REWARD = 10;  // what bars show when the track has come to its end

  // A season may have no track; then there is nothing to win.
  BattlePassPartRewards(const ProtoBattlePassPartRewards* conf, const IInventory& inventory);

  bool IsVip() const;
  std::uint32_t GetVipProtoId() const;
  std::int64_t GetMedalAmount() const;
  std::uint32_t GetMedalProtoId() const;
  std::size_t GetColorCount() const;
  std::size_t GetColorIndex(std::int32_t reward_index) const;

  // The super box is the last reward of the golden row, beyond the end of the other.
  bool HasSuperBox() const;
  bool IsSuperBoxReady() const;
  bool NeedsMedalsBeyondTheEnd() const;  // for the super box
  bool TakesMedals() const;              // a complete track does so only for its super box

  // GetUnlockProgress counts the regular rewards that are reached, and open at this time.
  std::uint32_t GetUnlockProgress(std::uint32_t stamp, bool ignore_timestamp) const;
  bool IsAllRewardsUnlocked(std::uint32_t stamp, bool ignore_timestamp) const;
  bool IsMaxProgress() const { return !regular_rewards.empty() && !regular_rewards.back().IsLocked(); }
  // Only holders of the ticket get what is in the golden row, and they never wait.
  bool IsDue(const BattlePassReward& reward, std::uint32_t stamp) const;
  bool HasUnclaimedRewards(std::uint32_t stamp) const;
  bool HasRewardsForTicket() const;  // the ticket would bring some at once
  // The main window opens by itself until it has unlocked all that it can, and claimed what needs no tap.
  bool HasRewardsReadyToUnlock(std::int64_t medals, std::uint32_t stamp) const;
  // UpdateRewardsStates unlocks the rewards that the medals reach, and PendingState only marks them. Both return the
  // medals that this costs.
  std::int64_t UpdateRewardsStates(std::int64_t medals, std::uint32_t stamp);
  std::int64_t PendingState(std::int64_t medals);

  // Rewards that wait for their time. Holders of the ticket never wait.
  std::uint32_t GetNextUnlockTime(std::uint32_t stamp) const;  // of the next one that is unlocked
  std::vector<const BattlePassReward*> GetRegularRewardsWithUnlockTime(std::uint32_t stamp) const;
  std::uint32_t GetTimeToUnlockNextReward(std::uint32_t stamp) const;  // of these; or 0
  std::size_t GetAllWithUnlockTimeCount(std::uint32_t stamp) const {
    return GetRegularRewardsWithUnlockTime(stamp).size();
  }
  const BattlePassReward* GetFirstUnlockWithTimer(std::uint32_t stamp) const;  // whoever the player is

  // Bars show these values for so many medals.
  std::int32_t GetNextRewardIndex(std::int64_t medals, bool cap) const;
  float GetAmountBetweenRewards(std::int64_t medals) const;
  float GetPriceToNextReward(std::int64_t medals) const;
  float GetAmountToNextReward(std::int64_t medals) const;
  float GetProgressToNextReward(std::int64_t medals) const;

  void LoadReward(const DataGame& state, std::uint32_t battle_pass_id, std::uint32_t stamp);
  void SaveReward(DataGame& state, std::uint32_t battle_pass_id, std::uint32_t& row_id) const;

  ItemAmount GetShownItem(const BattlePassReward& reward) const;

  std::vector<BattlePassReward> regular_rewards, vip_rewards;

 private:
  // Step is the step that so many medals have reached.
  struct Step {
    std::size_t index;
    float price, medals;  // of this step alone
  };

  std::vector<BattlePassReward> MakeRow(const std::vector<ProtoBattlePassRewardForMedals>& rewards, bool is_vip) const;
  bool HasAbsolutePrices() const;
  std::optional<Step> FindStep(std::int64_t medals, std::size_t first) const;
  std::int64_t SyncState(std::int64_t medals_left);
  void SetUnlockTime(BattlePassReward& reward, std::uint32_t stamp);
  void CutUnlockTimes(std::uint32_t stamp);

  std::vector<DataBattlePassReward> without_step;  // an update has cut the track short, and another may mend that
  const ProtoBattlePassPartRewards* const conf;    // may be absent
  const IInventory& inventory;
};

}  // namespace game
