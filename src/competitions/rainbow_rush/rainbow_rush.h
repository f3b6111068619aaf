// RainbowRush is a time in which the player may race, again and again: each race lasts as long from its own start, and
// who has scored most with rainbows in levels wins it. Opponents have raced at other times; of each only that counts
// which they had reached after as long.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "common/settled_items.h"
#include "competitions/shared/rainbow_score.h"
#include "competitions/shared/rating_request.h"
#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"
#include "engine/scene/object.h"
#include "match3/sim/board/attachment.h"
#include "net/content/dlc_resolvers.h"
#include "records/match3/board_enums.h"
#include "records/net/race_calls.h"
#include "records/save/competitions.h"

namespace game {

class RainbowRushHub;
enum class M3Event : std::int32_t;
struct ConfRainbowRush;
struct ItemAmount;
struct LimitId;
struct M3Pos;

struct RainbowRushRatingItem {
  std::string name;
  std::uint32_t player_id = 0, score = 0;
  std::uint32_t ctime = 0;  // seconds after the start at which the score was reached
  EnumPlayerAvatar avatar{};
  EnumPlayerAvatarFrame avatar_frame{};
  std::int32_t place = 0;  // from 1
};

class RainbowRush : public Object, public IM3Attachment, public IM3MetaAttachment, public IDLCDependent {
 public:
  RainbowRush(RainbowRushHub& its_hub, Rush its_info);
  void SetData(const DataRush& row);  // the player's races, from the save

  // The player's races. Between two of them is a pause.
  bool IsStarted() const { return data.status == EnumRushStatus::Active; }
  bool WasStarted() const { return data.status != EnumRushStatus::Incoming; }
  bool IsInRace() const;  // one that runs, or waits for its end to be seen
  bool IsClosed() const { return data.status == EnumRushStatus::Closed; }  // there will be no other race
  bool IsCompleted() const { return data.status == EnumRushStatus::Finished || RainbowRushSecondsLeft() == 0; }
  bool IsFirstRace() const;
  bool IsMaxWins() const { return data.win_amount >= GetMaxWins(); }
  bool IsRaceCooldown() const;
  std::uint32_t GetMaxWins() const;

  // Visibility
  virtual bool IsActive() const;
  virtual bool IsAllowed() const;
  bool IsFinished() const;

  // Time, in seconds
  std::uint32_t RainbowRushSecondsLeft() const;              // of the race, of the pause, or to start a race
  std::uint32_t SecondsLeft(std::uint32_t local_now) const;  // to start a race that still fits
  std::uint32_t GetTimeAfterStart() const;
  // FollowTheClockBack is for a player whose clock was ahead when the race or the pause began: it begins now.
  void FollowTheClockBack();

  void Start(const RushRace& race);
  void Finish();
  void Close();  // the winner's reward is paid here

  // Scores
  std::uint32_t GetScore() const;
  bool HasWon() const;                        // as the table stands
  std::uint32_t GetScoreMultiplier() const;   // of the running level
  std::uint32_t GetScoreFofCurLevel() const;  // what winning it would bring
  void SaveProgress();                        // credits what the level that was won has brought since the last time
  std::uint32_t last_score() const { return level_score.total(); }
  std::uint32_t ClaimPendingDisplayedScore() { return std::exchange(pending_displayed_score_diff, 0); }

  // The table
  void UpdateRating();
  void UpdateRating(RatingRequest request);                  // after asking the servers
  std::vector<RainbowRushRatingItem> GetTinyRating() const;  // the first, and the player or whoever follows them

  SettledItems GetWelcomeReward() const;
  SettledItems GetFirstPlaceRewards() const;
  LimitId Welcomed() const;   // marks the invitation as seen
  LimitId FirstRace() const;  // marks that the player has raced, and got the reward for it
  const ConfRainbowRush& config() const;

  void AttachToM3(M3Sim* sim) override;
  void DetachFromM3(M3Sim* sim) override;
  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3& meta) override;
  BundleNames GetDLCDeps() const override { return {"event_rainbow_rush_prefabs", "ui_event_rainbow_rush"}; }

  RainbowRushHub& hub;
  Rush info;
  DataRush data;
  std::vector<RainbowRushRatingItem> rating;
  bool is_race_listed = true;    // false: the servers no longer know the player's race
  std::uint32_t last_place = 1;  // that the window has shown
  std::uint32_t my_place = 1;

 private:
  std::uint32_t RaceEnd() const;
  std::uint32_t NextRaceStartTime() const;
  bool TimeIsOver() const { return IsCompleted(); }
  void OnRainbowActivation(M3Pos pos, std::uint32_t targets, EnumRainbowActivationType type, std::uint32_t duration);
  void OnWin();
  void AddScore(std::uint32_t score);
  void PayWinner();
  static Task<void> RequestRating(Ref<RainbowRush> rush, RatingRequest request);
  template <class Event>
  Event MakeRaceEvent() const;

  M3Sim* m3 = nullptr;
  GameModeM3* m3_meta = nullptr;
  std::uint32_t pending_displayed_score_diff = 0;
  RainbowScore level_score;
  Subscription on_rainbow, on_board_event, on_meta_event;
};

}  // namespace game
