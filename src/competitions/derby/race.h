// A race of a derby: a few players, and whoever first has won so many levels. It has the servers' table, and beside it
// the player's own count, which is ahead of the table while the servers are out of reach.
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "common/settled_items.h"
#include "records/net/race_calls.h"
#include "records/save/competitions.h"
#include "records/shared/shared.h"

namespace game {

ItemAmount ToItemAmount(const RaceReward& reward);

class Race {
 public:
  Race(RaceInfo its_info, std::uint32_t player_id);

  // IsActive holds until the player has seen how the race ended. Then it is over for them, whatever the servers say of
  // the others.
  bool IsActive() const { return !seen_finish && Info.status != EnumRaceStatus::None; }
  bool IsFinish() const { return Info.status == EnumRaceStatus::Finished; }
  bool IsSeenFinish() const { return seen_finish; }

  std::uint32_t GetCurrentScore() const;  // no more than the target
  std::uint32_t GetTargetScore() const { return Info.target_score; }
  const std::vector<RaceTop>& GetTop() const { return Info.top; }
  const RaceTop* FindParticipant(std::uint32_t its_player_id) const;
  std::uint32_t GetParticipantJoinTime(std::uint32_t its_player_id) const;  // 0: not in the table
  // GetParticipantPlace ranks by points; of equals, who joined or scored earlier is ahead, so that two may share a
  // place. 0: not in the table.
  std::uint32_t GetParticipantPlace(std::uint32_t its_player_id) const;
  std::map<std::uint32_t, std::vector<ItemAmount>> GetRewards() const;  // promised, by place

  void OnLevelFinish(std::uint32_t stamp);
  bool HasCountedLastLevel() const { return score <= Info.target_score; }  // levels after the finish are worth nothing
  bool CheckSeenProgress() { return std::exchange(seen_progress, true); }  // false once after each point
  // Finish pays what the place is worth, once, if the player has reached the target. It returns what it has paid.
  SettledItems Finish(std::uint32_t place);

  void LoadScore(const std::vector<DataRaceScore>& rows);
  void SaveScore(std::vector<DataRaceScore>& rows) const;
  void Update(RaceInfo info);
  void Update(const RaceSummary& summary);

  RaceInfo Info;

 private:
  RaceTop* FindMe();
  void MatchScores();  // the player's own count and the table's: the higher one is right

  const std::uint32_t player_id;
  std::uint32_t score = 0;  // levels won
  std::uint32_t last_update = 0;
  bool seen_finish = false;
  bool seen_progress = true;
};

}  // namespace game
