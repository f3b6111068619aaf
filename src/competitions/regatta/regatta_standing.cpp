// The player's standing in the round, now and when it was last looked at.
#include <algorithm>
#include <utility>

#include "account/profile/player_profile.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/shared/score_timeline.h"
#include "ui/loading/ui_spinner.h"

namespace game {

// UpdateRating keeps the winner whom the player has seen, though others may turn out to have been faster.
void Regatta::UpdateRating() {
  if (RegattaRating seen = GetLastSeenScores(); FindRatingWinner(seen, GetCurrentStage().required_score)) {
    rating = std::move(seen);
  } else {
    CreateRating();
    SetRatingPlaces(rating, hub.player_id_getter());
  }
  my_place = GetMyPlace();
}

void Regatta::CreateRating() {
  const std::uint32_t me = hub.player_id_getter();
  const PlayerProfile& profile = *hub.player_profile;
  const auto my_scores = hub.GetMyScores(info.id, data.group_id);
  const DataRegattaScore mine = my_scores.empty() ? DataRegattaScore() : my_scores.back();
  rating.assign(1, {.player_id = me,
                    .avatar = profile.avatar,
                    .avatar_frame = profile.avatar_frame,
                    .score = mine.score,
                    .name = profile.name,
                    .time_passed = mine.time_passed});
  const RegattaGroupLocalData* const group = hub.GetGroup(info.id, data.group_id);
  if (!group) return;
  const std::uint32_t elapsed = GetTimeAfterRoundStart();
  for (const RegattaGroupPlayerLocalData& player : group->players) {
    if (player.player_id == me) continue;
    const ScoreTimeline::Reached reached = ScoreTimeline::LastAt(player.score_history, elapsed);
    rating.push_back({.player_id = player.player_id,
                      .avatar = player.avatar,
                      .avatar_frame = player.avatar_frame,
                      .score = reached.score,
                      .name = player.name,
                      .time_passed = reached.time});
  }
}

std::int32_t Regatta::GetMyPlace() const {
  const auto me = std::ranges::find(rating, hub.player_id_getter(), &RegattaRatingItem::player_id);
  return me == rating.end() ? 0 : me->place;
}

RegattaRating Regatta::GetTinyRating() {
  if (rating.empty()) UpdateRating();
  return MakeTinyRating(rating, hub.player_id_getter());
}

void Regatta::UpdateRating(bool spinner) {
  const auto refresh = [](RegattaHub& hub, bool with_spinner) -> Task<void> {
    if (with_spinner) UISpinnerBase::Push();
    co_await hub.Sync(false).ToItsEnd();
    if (with_spinner) UISpinnerBase::Pop();
  };
  refresh(hub, spinner).Forget();
}

// OnSyncStarted leaves out a regatta that has ended without the player: it hears no more of the sync.
void Regatta::OnSyncStarted() {
  if (!IsFinishedOrTimeout() || IsJoinedRound()) is_in_sync = true;
}

void Regatta::OnSynced(bool success) {
  const bool was_running = std::exchange(is_in_sync, false);
  if (!was_running && IsFinishedOrTimeout() && !IsJoinedRound()) return;
  if (success) UpdateRating();
  OnRatingUpdated(rating, success);
}

RegattaRating Regatta::GetLastSeenScores() const {
  return hub.GetLastSeenScores(*this);
}

void Regatta::SetLastSeenScores(const RegattaRating& seen) {
  hub.SetLastSeenScores(*this, seen);
}

std::uint32_t Regatta::GetParticipantLastSeenScore(std::uint32_t player_id) const {
  const DataRegattaScoreSummary* const seen = hub.GetParticipantLastSeenScoreSummary(*this, player_id);
  return seen ? seen->score : 0;
}

}  // namespace game
