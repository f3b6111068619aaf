#include "competitions/derby/race_participant_scores.h"

#include <algorithm>

#include "records/save/state.h"

namespace game {
namespace {

template <class Scores>
auto FindParticipantScore(Scores& scores, std::uint32_t race_id, std::uint32_t participant_id) {
  return std::ranges::find_if(scores, [=](const RaceParticipantScore& score) {
    return score.race_id == race_id && score.participant_id == participant_id;
  });
}

}  // namespace

RaceParticipantScore RaceParticipantsScoresData::FindScore(std::uint32_t race_id, std::uint32_t participant_id) const {
  const auto found = FindParticipantScore(scores, race_id, participant_id);
  return found == scores.end() ? RaceParticipantScore() : *found;
}

void RaceParticipantsScoresData::Update(const RaceParticipantScore& score) {
  const auto known = FindParticipantScore(scores, score.race_id, score.participant_id);
  if (known == scores.end())
    scores.push_back(score);
  else
    *known = score;
}

void RaceParticipantsScoresData::Load(const DataGame& state) {
  scores.clear();
  for (const DataRaceUIScore& row : state.race_ui_score)
    scores.push_back({.race_id = row.race_id,
                      .participant_id = row.participant_id,
                      .real_score = row.real_score,
                      .shown_score = row.shown_score,
                      .show_time = row.show_time});
}

void RaceParticipantsScoresData::Save(DataGame& state, std::uint32_t player_id) const {
  state.race_ui_score.clear();
  for (const RaceParticipantScore& score : scores) {
    DataRaceUIScore row;
    row.id = std::uint32_t(state.race_ui_score.size());
    row.player_id = player_id;
    row.race_id = score.race_id;
    row.participant_id = score.participant_id;
    row.real_score = score.real_score;
    row.shown_score = score.shown_score;
    row.show_time = score.show_time;
    state.race_ui_score.push_back(row);
  }
}

}  // namespace game
