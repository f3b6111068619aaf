// GvntWinStreaksRewards gives for a won level the more, the more levels were won in a row. A level that is left
// unfinished counts as lost. How the reward is granted is the event's matter.
#pragma once

#include <optional>

#include "events/families/gvnt_with_level_rewards.h"
#include "events/gvnt_capabilities.h"
#include "progression/inventory/limits.h"

namespace game {

class GvntWinStreaksRewards : public GvntWithLevelRewards, public IActivityWithM3LosableReward {
 public:
  using Entry = ConfGvntM3ExtraRewardEntry;
  static constexpr EnumLimit WIN_STREAKS_PROGRESS_LIMIT = EnumLimit::gvnt_m3_win_streaks;

  GvntWinStreaksRewards(GvntHub& hub, const GvntInfo& info, const ConfGvntBase& base_config, std::uint32_t m3_rewards);

  std::uint32_t GetCurrentProgress() const { return current_progress; }  // the streak that the next level counts with
  std::uint32_t GetLastProgress() const { return last_progress; }        // before the last win
  std::uint32_t GetMaxProgress() const { return max_progress; }          // the one with the best reward
  void ResetWinStreaksProgress();

  // PickCurrentLevelReward returns an empty list when there is no level.
  Items PickCurrentLevelReward(std::uint32_t streak) const;
  Items PickCurrentReward() const { return PickCurrentLevelReward(current_progress); }
  bool IsReadyToReward() const;  // the windows around a level show what it brings
  const std::vector<ItemAmount>& PickLevelReward(M3LevelOfDifficulty difficulty, std::uint32_t streak) const;
  // PickMainReward chooses the item that windows show of a reward. Its amount is 0 where a win gives nothing.
  ItemAmount PickMainReward(M3LevelOfDifficulty difficulty, std::uint32_t streak) const;
  const Entry* FindRewardSpec(M3LevelOfDifficulty difficulty, std::uint32_t streak) const;  // none when none fits
  // FindStreakFor returns the first streak that earns so many of an item, or nothing when none does. The level is one
  // that pays `now` at this streak; those of other difficulties may give more of the same item.
  std::optional<std::uint32_t> FindStreakFor(std::int64_t amount, const ItemAmount& now, std::uint32_t streak) const;
  std::uint32_t GetRewardProgress(M3LevelOfDifficulty difficulty, std::uint32_t streak) const;
  std::uint32_t GetNextRewardProgress(M3LevelOfDifficulty difficulty, std::uint32_t streak) const;

  bool HasM3LosableReward() const override { return IsOfUse() && !PickCurrentReward().empty(); }
  std::string GetM3LosableRewardIcon() const override;
  std::int64_t GetM3LosableRewardAmount() const override { return 0; }
  virtual std::string GetLossWinStreaksReward(std::int64_t amount) const = 0;

  const ItemAmount* RewardPopupGet() const;
  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession& session) override;

  bool NeedShowUI() const override { return new_resources_was_earned; }
  void SetUISeen() override { new_resources_was_earned = false; }

 protected:
  void OnLevelStart() override;
  void OnLevelFinished() override;
  void OnLevelLoss() override { ResetWinStreaksProgress(); }

 private:
  bool IsInSequence() const;  // a level runs, and it belongs to a sequence

  LimitProgressAdapter win_streak_progress;  // kept in the save, except while a level runs
  std::uint32_t current_progress, last_progress = 0;
  const std::uint32_t max_progress;
};

}  // namespace game
