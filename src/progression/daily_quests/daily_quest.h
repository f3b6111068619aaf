// DailyQuest is one running quest: chips of one kind, gathered in won levels, reach a chain of reward steps.
//
// A step is granted when the total reaches it, and collected when the HUD's bar has handed it to the player.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/progression/daily_quests.h"

namespace game {

struct DataDailyQuest;

class DailyQuest {
 public:
  enum class State : std::int32_t { Active = 0, EndedByTime = 1, EndedAllRewardsGranted = 2 };

  // A granted step.
  struct ItemAmountWithIndex {
    static SettledItems ToItemAmountList(const std::vector<ItemAmountWithIndex>& steps);

    SettledItem item_amount;  // the first of its alternatives that is available
    std::uint32_t index = 0;
  };

  static constexpr std::uint32_t NEWBIE_ID = 0, NEWBIE_ROW_ID = 0xFFFFFFFF;

  DailyQuest(std::uint32_t id, const ConfDailyQuest& conf, std::uint32_t start_stamp, std::uint32_t duration);
  DailyQuest(std::uint32_t id, const ConfDailyQuest& conf, std::uint32_t start_stamp, std::uint32_t duration,
             const DataDailyQuest& data);

  // IsFarAhead knows a quest of the timetable that was begun while the player's clock was days ahead. It is over, for
  // it would keep all others waiting until its day comes.
  static bool IsFarAhead(std::uint32_t start_stamp, std::uint32_t duration, std::uint32_t time_stamp) {
    return start_stamp > time_stamp && start_stamp - time_stamp > duration;
  }

  void CollectChips(std::uint32_t amount, bool with_x2);
  void Update(std::uint32_t time_stamp);
  // FollowTheClockBack is for a player whose clock was ahead when the quest began: it begins now.
  void FollowTheClockBack(std::uint32_t time_stamp);
  bool HasRewardToCollect() const { return rewards_collected < rewards_granted; }
  void MarkRewardsAsCollected() { rewards_collected = rewards_granted; }
  void ResetLastCollectedChipsAmount() { last_collected_chips_amount = collected_chips_amount; }
  bool NeedSave() const { return state == State::Active || HasRewardToCollect(); }
  bool FullyEnded() const { return !NeedSave(); }
  DataDailyQuest ToData(std::uint32_t player_id) const;

  std::uint32_t GetChipProtoId() const { return conf->chip; }
  std::string GetIcon() const;
  std::string GetFailedBubbleIcon() const;
  std::uint32_t RewardsCount() const { return std::uint32_t(conf->rewards.size()); }
  const ConfDailyQuestReward& GetRewardByIndex(std::uint32_t index) const { return conf->rewards.at(index); }

  // The step that is being worked on, or else the last.
  const ConfDailyQuestReward& GetCurrentReward() const { return StepOrLast(rewards_granted); }
  std::string GetCurrentRewardIcon() const;
  std::uint32_t GetCurrentRewardCollectedChipsAmount() const;

  // The step that the bar still shows.
  const ConfDailyQuestReward& GetCurrentRewardToCollect() const { return StepOrLast(rewards_collected); }
  std::uint32_t GetRewardToCollectCollectedChipsAmount() const;
  std::uint32_t GetCurrentRewardToCollectMaxChipsAmount() const { return GetCurrentRewardToCollect().collect_amount; }
  std::uint32_t GetCurrentRewardToCollectMaxChipsAmount(std::uint32_t reward_index) const;
  std::uint32_t GetRewardCollectedChipsAmount(std::uint32_t reward_index, std::uint32_t chips_collected) const;

  // Granted and not yet collected.
  std::vector<ItemAmountWithIndex> GetGrandedRewards() const;
  std::vector<const ConfDailyQuestReward*> GetGrandedConfDailyQuestRewards() const;

  const std::uint32_t id;  // of its item in the timetable
  const ConfDailyQuest* const conf;
  std::uint32_t start_stamp, end_stamp;
  std::uint32_t remaining_time;
  State state = State::Active;
  std::uint32_t rewards_granted = 0, rewards_collected = 0;
  std::uint32_t collected_chips_amount = 0;
  std::uint32_t last_collected_chips_amount = 0;  // as far as the bar has shown it
  bool last_collected_with_x2 = false;
  Event<> OnRewardGranted;  // at each collection, once for every step reached so far

 private:
  void UpdateRewardsGranted(bool init);
  const ConfDailyQuestReward& StepOrLast(std::uint32_t index) const;
  std::uint32_t ChipsBefore(std::uint32_t step) const;  // what the steps before it need
};

// DailyQuestConfExtensions tells what windows show of a step.
namespace DailyQuestConfExtensions {
ItemAmount GetAvailableReward(const ConfDailyQuestReward& reward);
const ConfBase* GetConf(const ConfDailyQuestReward& reward);
std::string GetRewardName(const ConfDailyQuestReward& reward, bool short_time);  // a box has none
std::string GetIcon(const ConfDailyQuestReward& reward);
}  // namespace DailyQuestConfExtensions

}  // namespace game
