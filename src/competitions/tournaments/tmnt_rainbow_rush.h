// A race that each player starts for themselves. Opponents' scores are recordings: of each only what they had reached
// after the same time counts, so the table moves while the player races.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "competitions/shared/rainbow_score.h"
#include "competitions/shared/rating_request.h"
#include "competitions/tournaments/tmnt_kinds.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "net/content/dlc_resolvers.h"
#include "records/match3/board_enums.h"
#include "records/save/competitions.h"

namespace game {

class ABTest;
struct M3Pos;

struct TmntRainbowRushRatingItem {
  std::string name;
  std::uint32_t player_id = 0, score = 0;
  std::uint32_t ctime = 0;  // seconds after the start at which the score was reached
};

struct TmntRainbowRushPlaceWithRating {
  std::int32_t place = 0;  // from 1
  TmntRainbowRushRatingItem item;
};

class TmntRainbowRush : public Object, public TmntIndividualBase, public IDLCDependent {
 public:
  TmntRainbowRush(TmntHub& its_hub, TmntInfo its_info);
  void InitParams(const DataTmnt& run);  // the player's own race, from the save

  bool IsStarted() const { return status == EnumTmntStatus::Active; }
  bool WasStarted() const { return status != EnumTmntStatus::Incoming; }
  bool IsClosed() const { return status == EnumTmntStatus::Closed; }
  bool IsCompleted() const { return status == EnumTmntStatus::Finished || RainbowRushSecondsLeft() == 0; }
  bool IsAllowed() const override;
  std::uint32_t SecondsLeft(std::uint32_t local_now) const override;  // to start a race that still fits
  std::uint32_t RainbowRushSecondsLeft() const;                       // of the race itself once it is on
  std::uint32_t GetTimeAfterStart() const;

  SettledItems GetWelcomeReward() const;
  SettledItems GetFirstPlaceRewards() const;
  std::uint32_t GetScore() const;
  std::uint32_t GetScoreMultiplier() const;   // of the running level
  std::uint32_t GetScoreFofCurLevel() const;  // what winning it would have brought
  std::uint32_t GetMyPlace() const;           // 0: first
  std::vector<TmntRainbowRushPlaceWithRating> GetTinyRating();

  void Start();
  void SaveProgress();  // credits what the level that was won has brought since the last time
  void Finish();
  void Close();  // the winner's reward is paid here

  void AddScore(std::uint32_t level_id, std::uint32_t score);
  void UpdateRating(RatingRequest request);
  void UpdateRating(std::vector<TmntRatingsCommonItem> list);
  void TakeTable(const TmntRainbowRush& former);  // of the same race
  void SetRatingId(std::uint32_t group_id);

  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3& meta) override;

  std::uint32_t last_score() const { return level_score.total(); }
  std::uint32_t ClaimPendingDisplayedScore() override { return std::exchange(pending_displayed_score_diff, 0); }
  BundleNames GetDLCDeps() const override { return {"event_rainbow_rush_prefabs", "ui_event_rainbow_rush"}; }

  bool is_listed = true;  // false: the servers no longer know the race
  std::vector<TmntRainbowRushRatingItem> rating;
  std::uint32_t last_place = 0;  // that the window has shown
  std::uint32_t my_place = 0;
  EnumTmntStatus status = EnumTmntStatus::Incoming;

 private:
  void OnRemoteSync(const TmntInfo& new_info) override;
  void OnAttachToM3() override;
  void OnDetachFromM3() override;
  void OnRainbowActivation(M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type, std::uint32_t duration);
  void OnWin();
  bool TimeIsOver() const { return status == EnumTmntStatus::Finished || RainbowRushSecondsLeft() == 0; }

  Task<void> RequestRating(RatingRequest request);
  void UseLastTable();
  void CreateRating();
  void SortOpponents();
  void SortByScore();
  void SendStatsStart() const;
  void SendStatsComplete() const;

  std::vector<TmntRatingsCommonItem> last_update;
  std::uint32_t pending_displayed_score_diff = 0;
  std::uint32_t stime = 0, ftime = 0;  // of the race; 0 before it
  std::uint32_t group = 0;
  RainbowScore level_score;
  std::uint32_t won_level = 0;  // the board is gone when the victory shows
  Subscription on_rainbow, on_board_event, on_level_event;
};

}  // namespace game
