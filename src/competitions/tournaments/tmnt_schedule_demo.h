// A tournament that runs on the device alone: this schedule plays the servers' part. A record in the preferences says
// which, and while there is one no other tournaments are asked for.
#pragma once

#include <functional>
#include <optional>

#include "competitions/tournaments/tmnt_schedule.h"
#include "engine/scene/object.h"
#include "records/competitions/tournaments.h"
#include "records/local/tmnt_demo.h"

namespace game {

class TmntScheduleDemo final : public Object, public ITmntSchedule {
 public:
  static constexpr const char* CONF_KEY = "TmntScheduleDemo_Current";
  static constexpr const char* DATA_KEY = "TmntScheduleDemo_Current_Data";
  using GetId = std::function<std::uint32_t()>;

  // TmntScheduleDemo makes the game run by this schedule from now on, if there is something to run.
  TmntScheduleDemo(ConfTmnt& config, GetId get_player_id, GetId get_club_id);

  Task<TmntSyncStatus> Sync() override;
  Task<TmntRatingsStatus> GetRatings(const ITmnt& tmnt) override;
  bool IsUnlocked() const override { return true; }
  void Init(GetMetrics get_unsent_metrics, MarkMetrics mark_sent_metrics) override;

 private:
  TmntInfo MakeInfo() const;
  Metrics TakeNewMetrics();
  void Score(const Metrics& metrics);
  std::uint32_t PointsOf(const DataTmntMetric& metric) const;
  static void AddScore(std::vector<EntityScore>& scores, std::uint32_t id, std::uint32_t points);
  Poly<TmntPlace> MakePlace(const TmntInfo& info) const;

  void GiveRewards(const TmntPlace& place, std::vector<DataTmntReward>& rows);
  void GiveMilestones(const TmntInfo& info, std::vector<DataTmntReward>& rows);
  void AddRows(const TmntInfo& info, const std::vector<ItemAmount>& items, std::uint32_t milestone_id,
               std::vector<DataTmntReward>& rows);

  Poly<TmntRatings> MakeRatings() const;
  template <class Reward>
  std::vector<TmntRatingsCommonItem> PlayerRows(Reward reward_of_place) const;
  std::vector<TmntRatingsClubsTeamMember> TeamRows() const;
  std::vector<TmntRatingsClubsItem> ClubRows() const;
  ConfTmntChestMilestone CurrentMilestone(std::uint32_t cups) const;
  std::uint32_t ClubScore() const;

  ConfTmnt& config;
  const GetId get_current_player_id_cb, get_current_player_club_id_cb;
  std::optional<ConfTmntDemo> conf;
  TmntDemoData data;
  GetMetrics get_unsent_metrics_cb;
  MarkMetrics mark_sent_metrics_cb;
};

// MakeTmntSchedule gives the running game's: the servers', or the demo's while there is something to run.
std::unique_ptr<ITmntSchedule> MakeTmntSchedule(TmntAPI& gateway);

}  // namespace game
