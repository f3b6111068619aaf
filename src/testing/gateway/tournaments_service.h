// The tournaments' servers: what a test announces, rated as the game reports its levels. The opponents are the members
// of the clubs' service, and their clubs; a test says how well they do.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "records/competitions/tournaments.h"
#include "records/net/tournament_calls.h"
#include "records/net/tournaments.h"
#include "testing/gateway/clubs_service.h"

namespace game {

class TournamentsService {
 public:
  static constexpr std::uint32_t OPPONENTS = 11;

  struct Tournament {
    TmntInfo info;
    EnumTmntIndividualLeague league{};
    std::map<std::uint32_t, std::uint32_t> scores;    // of players, or of clubs where those compete
    std::map<std::uint32_t, DataTmntMetric> metrics;  // the game's, by their ids
    bool is_counted_at_once = true;                   // false: at its end the results take a while
  };

  explicit TournamentsService(Gateway& gateway);

  // Runs from now on, with opponents who have 5, 10, 15 points and so on. Clubs' tournaments need a player with a club.
  Tournament& Announce(EnumTmntType type, std::uint32_t duration = 2 * 86'400);
  TmntInfo& AnnounceEarly(EnumTmntType type, std::uint32_t seconds_before);  // only told of
  void End(Tournament& tournament);  // before its time; the player's place is paid
  bool Holds(EnumTmntType type) const;

  std::vector<TmntInfo> announcements;
  std::map<std::uint32_t, Tournament> tournaments;  // by their ids, which count from 1
  std::vector<DataTmntReward> rewards;

 private:
  using Scores = std::vector<std::pair<std::uint32_t, std::uint32_t>>;  // the best first

  void Sync(RPC_TMNT_SYNC& call);
  Poly<TmntPlace> PlaceIn(const Tournament& tournament) const;
  Poly<TmntRatings> Rate(const Tournament& tournament) const;
  Scores Rank(const Tournament& tournament) const;
  std::uint32_t PlayerScore(const Tournament& tournament) const;
  std::uint32_t PlayerIdx(const Tournament& tournament) const;
  bool KnowsPlayer(const Tournament& tournament) const;
  std::uint32_t MyClub() const;

  std::vector<TmntRatingsCommonItem> PlayerRows(const Tournament& tournament) const;
  std::vector<TmntRatingsClubsItem> ClubRows(const Tournament& tournament) const;
  std::vector<TmntRatingsClubsTeamMember> TeamRows(const Tournament& tournament) const;
  std::uint32_t Cups(const Tournament& tournament) const;  // of the player's club
  std::vector<ItemAmount> RewardOf(const Tournament& tournament, std::uint32_t place_idx) const;
  void Grant(const Tournament& tournament, const std::vector<ItemAmount>& items, std::uint32_t milestone_id);
  void GrantMilestones(const Tournament& tournament);

  Gateway& gateway;
  ClubsService& clubs;
};

}  // namespace game
