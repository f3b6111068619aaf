// The small kinds of tournaments.
#pragma once

#include <utility>

#include "competitions/tournaments/tmnt.h"

namespace game {

class ClubsHub;

// The player alone against others: everybody may take part.
class TmntIndividualBase : public TmntBase {
 public:
  using TmntBase::TmntBase;
  bool IsAllowed() const override { return true; }
  bool RewardIsAllowed(const TmntPlace&) const override { return true; }
};

// Counts the rockets that are made on the board, which the windows show as bugs.
class TmntBugz : public TmntIndividualBase {
 public:
  using TmntIndividualBase::TmntIndividualBase;
  std::uint32_t ClaimPendingDisplayedScore() override { return std::exchange(pending_displayed_score_diff, 0); }

  std::uint32_t last_score = 0;  // of the running or the last level

 private:
  void OnLevelStart(std::uint32_t attempts) override;
  void OnLevelFinished(std::uint32_t attempts) override;

  std::uint32_t pending_displayed_score_diff = 0;
  Subscription on_new_chip;
};

// Club against club: each won level is a cup for the player's club. A player who changes clubs meanwhile no longer
// takes part.
class TmntForClubs : public TmntBase {
 public:
  TmntForClubs(TmntHub& its_hub, TmntInfo its_info, ClubsHub& clubs) : TmntBase(its_hub, its_info), clubs_hub(clubs) {}
  bool RewardIsAllowed(const TmntPlace& place) const override;
  std::uint32_t ClaimPendingDisplayedScore() override { return std::exchange(pending_cup_diff, 0); }

 protected:
  // ClubId is 0 without a club. Until the servers have told the club, it is the one that they told of last, or 0
  // if the player doesn't take part yet: that club may be too small.
  std::uint32_t ClubId() const;
  bool HasClubWith(std::uint32_t members) const;
  void OnRemoteSync(const TmntInfo& new_info) override;
  void OnLevelFinished(std::uint32_t attempts) override;

  ClubsHub& clubs_hub;
  std::uint32_t pending_cup_diff = 0;
};

class TmntClubs : public TmntForClubs {
 public:
  using TmntForClubs::TmntForClubs;
  bool IsAllowed() const override;
};

// A chest for all members when the club has won enough. Members who joined the club after the start wait for the next
// chest.
class TmntChest : public TmntForClubs {
 public:
  using TmntForClubs::TmntForClubs;
  bool IsAllowed() const override;
};

// Players compete in what they collect for a live event.
class TmntGvnt : public TmntBase, public ITmntItemCollect {
 public:
  using TmntBase::TmntBase;
  bool IsAllowed() const override { return true; }
  bool RewardIsAllowed(const TmntPlace&) const override { return true; }
  std::uint32_t ClaimPendingDisplayedScore() override { return std::exchange(pending_cup_diff, 0); }
  void OnItemCollect(std::uint32_t proto_id, std::int64_t amount) override;

 private:
  std::uint32_t pending_cup_diff = 0;
};

}  // namespace game
