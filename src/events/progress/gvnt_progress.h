// GvntProgress is what the player has made of one live event: the rewards claimed, all that was shown already, and the
// event's own times on this device.
#pragma once

#include <cstdint>
#include <memory>

#include "events/progress/gvnt_reward_steps.h"
#include "records/save/events.h"

namespace game {

struct GvntInfo;

class GvntProgress : public GvntRewardSteps {
 public:
  static constexpr std::int32_t BIT_INTRO = 0, BIT_OUTRO = 1, BIT_COMPLETE = 2, BIT_DURING = 3;

  GvntProgress(std::unique_ptr<IGvntProgressConf> conf, std::uint32_t gvnt_id, EnumGvntType type);
  GvntProgress(std::unique_ptr<IGvntProgressConf> conf, const DataGvntProgression& row);
  DataGvntProgression Save() const;

  std::int32_t GetCurrentProgress() const;
  bool IsProgressCompleted() const { return GetCurrentProgress() >= GetMaxProgress(); }
  std::int32_t GetTotalProgress() const { return GetTotalRewardsCount(); }
  const Rewards* GetLastReward() const { return GetRewardAt(GetRewardsCount() - 1); }
  bool ReachesNextReward() const { return IsEnoughForNextReward(GetCurrentProgress()); }  // not claimed yet
  bool HasNewProgress() const { return IsNews(GetCurrentProgress()); }
  const Rewards* ClaimNextReward();  // granting it is the caller's matter
  // HasGiven tells whether the player has the item from this event, and not from an earlier one of its kind.
  bool HasGiven(std::uint32_t item) const;

  void SetRewardShown(std::int32_t index);  // the progress that it needs was seen with it; -1: none was claimed
  float GetCurrentProgressPercent() const { return Share(GetCurrentProgress()); }
  float GetRewardProgressPercent(std::int32_t index) const {
    return GetRewardProgress(index) / float(GetMaxProgress());
  }

  // Items are known by their places in the event's shop.
  bool IsItemSeen(std::int32_t index) const { return Has(items_seen_mask, index); }
  void SetItemSeen(std::int32_t index, bool value) { Set(items_seen_mask, index, value); }
  bool IsMilestoneSeen(std::int32_t index) const { return Has(milestones_seen_mask, index); }
  void SetMilestoneSeen(std::int32_t index) { Set(milestones_seen_mask, index, true); }
  bool IsResourceSeen(std::int32_t index) const { return Has(resources_seen_mask, index); }
  void SetResourceSeen(std::int32_t index) { Set(resources_seen_mask, index, true); }
  bool IsCheckpointSeen(std::int32_t index) const { return Has(checkpoints_seen_mask, index); }
  void SetCheckpointSeen(std::int32_t index, bool value) { Set(checkpoints_seen_mask, index, value); }

  bool HasSeenIntro() const { return Has(cutscenes_mask, BIT_INTRO); }
  bool HasSeenOutro() const { return Has(cutscenes_mask, BIT_OUTRO); }
  bool HasSeenComplete() const { return Has(cutscenes_mask, BIT_COMPLETE); }
  bool HasSeenDuring(std::int32_t order) const { return Has(cutscenes_mask, BIT_DURING + order); }
  void SetSeenIntro(bool value) { Set(cutscenes_mask, BIT_INTRO, value); }
  void SetSeenOutro(bool value) { Set(cutscenes_mask, BIT_OUTRO, value); }
  void SetSeenComplete(bool value) { Set(cutscenes_mask, BIT_COMPLETE, value); }
  void SetSeenDuring(std::int32_t order, bool value) { Set(cutscenes_mask, BIT_DURING + order, value); }

  void ResetProgress() { rewards_claimed = progress_last_seen = 0; }
  void ResetItemsSeen() { items_seen_mask = 0; }
  void ResetMilestonesSeen() { milestones_seen_mask = 0; }
  void ResetResourcesSeen() { resources_seen_mask = 0; }
  void ResetCheckpointsSeen() { checkpoints_seen_mask = 0; }
  void ResetPeriodicRewardItemsSeen();  // they are new again

  // Times of the event; 0 for what hasn't happened.
  void RegisterStart(std::uint32_t stamp) { stime = stamp; }
  bool HasBeenStarted() const { return stime != 0; }
  std::uint32_t GetStartTime() const { return stime; }
  void RegisterFinish(std::uint32_t stamp) { ftime = stamp; }
  bool HasBeenFinished() const { return ftime != 0; }
  void MarkAsPrepared(std::uint32_t stamp) { sr_time = stamp; }
  bool HasPrepared() const { return sr_time != 0; }
  void SetProlongTime(std::uint32_t seconds);  // from now on
  std::uint32_t GetProlongTime() const { return prolong_ftime; }
  void SetAutoProlongTime(std::uint32_t seconds);
  std::uint32_t GetAutoProlongTime() const { return auto_prolong_ftime; }
  bool HasMoreTime() const { return GetEnd(0) != 0; }  // than the schedule says
  std::uint32_t GetEnd(std::uint32_t planned) const;   // with the time that was added to it
  void LayOver(GvntInfo& info) const;                  // which counts for less: time was added, or the player is done
  void UpdateLastPotsCheckTime();
  std::uint32_t GetLastPotsCheckTime() const { return last_pots_check_time; }
  void UpdateLastSeenStartTime();
  std::uint32_t GetLastSeenStartTime() const { return last_seen_start_stime; }
  void ConfirmEnding() { is_ending_confirmed = true; }

  const std::uint32_t gvnt_id;
  const EnumGvntType type;
  const std::unique_ptr<IGvntProgressConf> conf;
  bool is_ending_confirmed = false;
  std::uint64_t items_seen_mask = 0, milestones_seen_mask = 0, resources_seen_mask = 0, checkpoints_seen_mask = 0;
  std::uint64_t cutscenes_mask = 0;
  std::uint32_t last_pots_check_time = 0;
  std::uint32_t last_seen_start_stime = 0;  // since when the timed reward is offered
  std::uint32_t prolong_ftime = 0;          // the end of the time that was bought
  std::uint32_t auto_prolong_ftime = 0;     // the end of the shortest time that the event lasts
  std::uint32_t stime = 0, ftime = 0;
  std::uint32_t sr_time = 0;  // when it was prepared

 private:
  void FollowTheClockBack();
  void TakeBackUnclaimedRewards();

  // Bit 64 is bit 0 again.
  static bool Has(std::uint64_t mask, std::int32_t bit) { return (mask >> (bit & 63) & 1) != 0; }
  static void Set(std::uint64_t& mask, std::int32_t bit, bool value);
};

}  // namespace game
