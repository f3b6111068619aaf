// The points that the player was last shown for each participant of a race. The race window moves on from there, also
// after a restart.
#pragma once

#include <cstdint>
#include <vector>

namespace game {

struct DataGame;

struct RaceParticipantScore {
  bool IsValid() const { return race_id != 0 && participant_id != 0; }

  std::uint32_t race_id = 0, participant_id = 0;
  std::uint32_t real_score = 0;              // as the servers say
  std::uint32_t real_score_change_time = 0;  // not saved, nor is score_to_show
  std::uint32_t shown_score = 0;
  std::uint32_t score_to_show = 0;  // where the window moves to
  std::uint32_t show_time = 0;      // of shown_score
};

class RaceParticipantsScoresData {
 public:
  std::size_t GetScoresAmount() const { return scores.size(); }
  RaceParticipantScore FindScore(std::uint32_t race_id, std::uint32_t participant_id) const;  // invalid: none
  void Update(const RaceParticipantScore& score);

  void Load(const DataGame& state);
  void Save(DataGame& state, std::uint32_t player_id) const;

 private:
  std::vector<RaceParticipantScore> scores;
};

}  // namespace game
