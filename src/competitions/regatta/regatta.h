// Regatta is a race in stages that the servers hold. In a round of a stage the player races a few others: who first has
// won so many levels in a row is the winner, gets the stage's reward, and sails on to the next stage.
//
// A level counts from its start on: it takes the points away, and gives them back with one more when it is won.
#pragma once

#include <cstdint>

#include "common/settled_items.h"
#include "competitions/regatta/regatta_rating.h"
#include "competitions/regatta/regatta_schedule.h"
#include "engine/base/event.h"
#include "match3/mode/result/result_ui_hook.h"
#include "match3/sim/board/attachment.h"
#include "net/content/dlc_resolvers.h"
#include "records/competitions/regatta.h"

namespace game {

class LevelSequence;
class RegattaHub;

class Regatta final : public IM3Attachment, public IM3MetaAttachment, public IDLCDependent, public IM3ResultUIHook {
 public:
  Regatta(RegattaHub& its_hub, RegattaInfo its_info, const DataRegatta* known);
  Regatta(const Regatta&) = delete;
  void Dispose();  // the servers have forgotten it; who still shows it may do so

  // State of the regatta
  bool IsActive() const;
  bool IsFinishedOrTimeout() const;
  std::uint32_t SecondsLeft(std::uint32_t local_now) const;
  std::uint32_t SecondsLeft() const;
  void FollowTheClockBack();  // for a player whose clock was ahead when the round began: it begins now
  bool IsAllowed() const { return true; }
  bool IsJoinedRound() const { return data.status == EnumRegattaRoundStatus::Active; }
  bool IsRoundFinished() const {
    return data.status == EnumRegattaRoundStatus::None || data.status == EnumRegattaRoundStatus::Finished;
  }
  bool IsRewardClaimed() const { return data.status == EnumRegattaRoundStatus::RewardClaimed; }
  const DataRegatta& Data() const { return data; }
  const RegattaInfo& Info() const { return info; }
  void SyncWithRemote(const RegattaInfo& new_info) { info = new_info; }
  void OutliveServers() { info.status = EnumRegattaStatus::None; }  // the player ends the last round without them
  RegattaHub& Hub() const { return hub; }

  // Stages; ids count from 1
  const ConfRoyalRegattaStage& GetCurrentStage() const;
  const ConfRoyalRegattaStage& GetFirstStage() const;
  const ConfRoyalRegattaStage& GetLastStage() const;
  const ConfRoyalRegattaStage* GetStageById(std::uint32_t id) const;
  std::uint32_t GetNextStageId(std::uint32_t id) const;  // the same after the last
  SettledItems GetRewardForStage(std::uint32_t id) const;

  // Rounds
  bool CanJoinRound() const;
  Task<RegattaJoinRoundStatus> JoinRound();
  Task<RegattaLeaveRoundStatus> LeaveRound();
  bool IsRewardOwed();     // the player has won the round, and nothing was paid
  void SyncRound() const;  // if the player is in one
  // ClaimRoundReward grants, once after a round has been left, what a winner gets. Empty for all others.
  SettledItems ClaimRoundReward();
  bool IsStageRewardPresented() const;
  void SetStageRewardPresented();
  void ResetStageRewardPresented();

  // Points
  std::uint32_t GetScore() const;
  bool IsRequiredScoreCollected() const { return data.last_score >= GetCurrentStage().required_score; }
  void ResetScoreIfNecessary();                // after a level that was left in the middle
  std::uint32_t ClaimPendingDisplayedScore();  // what the HUD has not shown yet

  // The rating: others as they were after the same time (regatta_standing.cpp)
  void UpdateRating();
  void UpdateRating(bool spinner);  // from the servers; OnRatingUpdated says when
  std::int32_t GetMyPlace() const;
  RegattaRating GetTinyRating();
  RegattaRating GetLastSeenScores() const;
  void SetLastSeenScores(const RegattaRating& seen);
  std::uint32_t GetParticipantLastSeenScore(std::uint32_t player_id) const;
  void UpdateLastSeenPlace() { my_last_seen_place = my_place; }

  // Levels
  void AttachToM3(M3Sim* sim) override { m3 = sim; }
  void DetachFromM3(M3Sim*) override { m3 = nullptr; }
  void AttachToM3Meta(GameModeM3& meta) override;
  void DetachFromM3Meta(GameModeM3& meta) override;
  void EnqueueUIM3Victory(UIQueue& queue, M3GameSession&) override { EnqueueMainUIIfNecessary(queue); }
  void EnqueueUIM3Loss(UIQueue& queue, M3GameSession&) override { EnqueueMainUIIfNecessary(queue); }
  void EnqueueMainUIIfRoundHasFinished(UIQueue& queue);
  BundleNames GetDLCDeps() const override { return {"event_royal_regatta_prefabs", "ui_event_royal_regatta"}; }

  RegattaRating rating;                               // the player first, then the group in its own order
  std::int32_t my_place = 0;                          // 0: none yet
  std::int32_t my_last_seen_place = 0;                // as last shown
  std::uint32_t my_last_claimed_score = 0;            // of the last level
  Event<const RegattaRating&, bool> OnRatingUpdated;  // after each sync; false: it failed
  bool is_in_sync = false;

 private:
  void ChangeData();  // keeps the row in the hub up to date
  std::uint32_t GetTimeAfterRoundStart() const;
  void EnterRound(const RegattaGroup& group);
  void ReturnToRound(const RegattaGroup& group);
  void GrantStageReward(const SettledItems& reward);
  void AdvanceStage();

  bool IsM3Trackable() const;
  bool IsApplicableLevelSequence() const;
  void OnLevelStart();
  void OnLevelEnd(bool is_won);
  void OnLevelComplete();
  void ResetScore();
  void AddScoreHistory(std::uint32_t score);
  bool HasScoreInHistory(std::uint32_t score) const;
  std::uint32_t GetGlobalLevelNumber(std::uint32_t score, const ConfRoyalRegattaStage& stage) const;

  void OnSyncStarted();
  void OnSynced(bool success);
  void CreateRating();

  void EnqueueMainUIIfNecessary(UIQueue& queue);

  void SendStatsStart() const;
  void SendStatsComplete() const;
  void SendStatsLevelsComplete() const;
  void SendStatsLevelsRollback() const;
  template <class T>
  T MakeStatsEvent() const;

  RegattaHub& hub;
  RegattaInfo info;
  DataRegatta data;
  M3Sim* m3 = nullptr;
  GameModeM3* m3_meta = nullptr;
  std::uint32_t pending_displayed_score_diff = 0;
  Subscription on_sync_started, on_synced, on_meta_event;
};

}  // namespace game
