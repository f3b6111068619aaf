// GvntSpecialProgress is the player's way through the special shop of an event, which opens when its main rewards are
// won and begins anew from time to time.
#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>

#include "events/progress/gvnt_reward_steps.h"
#include "events/progress/gvnt_special_progress_conf.h"
#include "records/save/events.h"
#include "save/persistent.h"

namespace game {

class GvntProgressTracker;
class IGvnt;

class GvntSpecialProgress : public GvntRewardSteps {
 public:
  GvntSpecialProgress(GvntSpecialProgressTracker& tracker, std::unique_ptr<IGvntSpecialProgressConf> conf,
                      const DataGvntSpecialProgression& row);
  DataGvntSpecialProgression Save() const;

  std::int32_t GetCurrentProgress();
  bool IsProgressCompleted() { return GetCurrentProgress() >= GetMaxProgress(); }
  bool ReachesNextReward() { return IsEnoughForNextReward(GetCurrentProgress()); }  // not claimed yet
  bool HasNewProgress() { return IsNews(GetCurrentProgress()); }
  const Rewards& ClaimNextReward();  // past the last one: that one again; granting it is the caller's matter
  Rewards ClaimReachedRewards();     // all that are not claimed yet, with their boxes opened
  float GetCurrentProgressPercent() { return Share(GetCurrentProgress()); }

  void Reset();
  void ResetProgressIfNecessary();
  std::uint32_t GetSecondsBeforeReset() const;
  bool WillReset() const;  // before the event is over

  const std::uint32_t gvnt_id;
  const EnumGvntType type;
  const std::unique_ptr<IGvntSpecialProgressConf> conf;
  Event<> OnReset;

 private:
  bool IsEnabled() const;

  GvntSpecialProgressTracker& tracker;
};

class GvntSpecialProgressTracker final : public IPersistent {
 public:
  GvntSpecialProgressTracker(Configs& configs, GvntProgressTracker& gvnt_progress)
      : configs(configs), gvnt_progress(gvnt_progress) {}

  GvntSpecialProgress& GetProgress(const GvntBase& gvnt);  // made when there is none
  bool HasSeenComplete(const IGvnt& gvnt) const;           // its main rewards are won, and the player knows
  void ResetProgress(std::uint32_t gvnt_id);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;  // also of events that nobody has asked for

 private:
  std::unique_ptr<IGvntSpecialProgressConf> CreateConf(const GvntBase& gvnt, std::uint32_t last_reset_time);
  std::vector<std::uint32_t> GetAcceptedCurrencies(const ConfBase& gvnt, const ConfGvntDecorShop& shop) const;

  Configs& configs;
  GvntProgressTracker& gvnt_progress;
  std::map<std::uint32_t, DataGvntSpecialProgression> gvnt_id_2_data_map;  // saved, and not asked for yet
  std::deque<GvntSpecialProgress> progresses;                              // they stay where they are
};

}  // namespace game
