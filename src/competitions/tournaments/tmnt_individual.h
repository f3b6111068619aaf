// Every won level is a medal, of gold at the first attempt. Medals make the score in a league, and golden ones have
// rewards of their own.
#pragma once

#include <cstdint>
#include <vector>

#include "common/settled_items.h"
#include "competitions/tournaments/tmnt_kinds.h"
#include "records/competitions/tournaments.h"

namespace game {

class IInventory;
struct LimitId;

class TmntIndividual : public TmntIndividualBase {
 public:
  struct GoldenGoal {
    const ConfTmntMedalsReward* reward = nullptr;  // none is left
    std::int32_t index = -1;
  };

  using TmntIndividualBase::TmntIndividualBase;

  static EnumTmntMedal CalculateMedal(std::uint32_t attempts);
  std::uint32_t PredictScore(EnumTmntMedal medal) const;
  EnumTmntMedal GetExpectedNextMedal() const;     // for winning the next attempt
  EnumTmntMedal GetExpectedCurrentMedal() const;  // for winning the one that is under way

  std::int32_t GetGoldenMedalsCount() const;
  std::uint32_t GetGoldenMedalsLastSeenCount() const;
  void SetGoldenMedalsLastSeenCount(std::uint32_t count);
  std::vector<ConfTmntMedalsReward>* GetGoldenMedalsRewards(EnumTmntIndividualLeague league) const;  // by medals
  GoldenGoal GetUnclaimedGoldenMedalsReward(EnumTmntIndividualLeague league) const;
  GoldenGoal GetCurrentGoldenMedalsReward(EnumTmntIndividualLeague league) const;  // the next to be reached
  SettledItems ClaimGoldenMedalsReward(EnumTmntIndividualLeague league, IInventory& inventory);
  bool HasAnyPendingReward() const;

  bool ParticipationRewardExists() const;
  SettledItems ParticipationRewardClaim(IInventory& inventory);  // empty when there is none

  std::uint32_t ClaimPendingDisplayedScore() override { return std::exchange(pending_displayed_score_diff, 0); }

  EnumTmntMedal last_medal{};  // of the last won level
  std::uint32_t last_score = 0;

 private:
  void OnLevelStart(std::uint32_t attempts) override;
  void OnLevelFinished(std::uint32_t attempts) override;
  LimitId ParticipationRewardLimit() const;

  std::uint32_t pending_displayed_score_diff = 0;
};

}  // namespace game
