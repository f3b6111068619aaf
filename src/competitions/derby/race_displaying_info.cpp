#include "competitions/derby/race_displaying_info.h"

#include <algorithm>
#include <tuple>

#include "common/g.h"
#include "common/platform.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/shared/score_timeline.h"
#include "progression/inventory/inventory.h"
#include "save/game_data.h"

namespace game {

using Participant = RaceDisplayingInfoParticipant;

SettledItems RaceDisplayingInfoParticipant::GetRewardsAsItemsAmount() const {
  std::vector<ItemAmount> items;
  for (const RaceReward& reward : rewards) items.push_back(ToItemAmount(reward));
  return Inventory::OpenBoosterBoxIfExists(items, *G::self->conf);
}

void RaceDisplayingInfo::Fill(const DerbyHub& hub, const Race& race) {
  now = hub.ServerNow();
  participants.clear();
  for (const RaceTop& entry : race.GetTop()) UpdateParticipant(ResolveParticipant(entry, hub, race));
  std::ranges::stable_partition(participants, [this](const Participant& one) { return IsPlayer(one.participant_id); });
  for (Participant& one : participants) one.place = ResolvePlaceToShow(one, race.Info);
  for (Participant& one : participants)
    std::ranges::copy_if(race.Info.rewards, std::back_inserter(one.rewards),
                         [&](const RaceReward& reward) { return reward.place == one.place; });
  race_id = race.Info.race_id;
  status = ResolveStatus(hub.FindActive(), hub.FindActiveRace());
  target_score = race.GetTargetScore();
  if (status == EnumRaceDisplayingStatus::loose) DropRewardsThatWontCome();
}

// A race that is over pays nobody any more who isn't through.
void RaceDisplayingInfo::DropRewardsThatWontCome() {
  for (Participant& one : participants)
    if (one.score.score_to_show < target_score) one.rewards.clear();
}

Participant RaceDisplayingInfo::ResolveParticipant(const RaceTop& entry, const DerbyHub& hub, const Race& race) const {
  Participant one{.participant_id = entry.player_id,
                  .name = entry.name,
                  .avatar = entry.avatar,
                  .frame = entry.avatar_frame,
                  .score = hub.FindSavedScore(race.Info.race_id, entry.player_id),
                  .join_time = entry.jtime};
  if (!one.score.IsValid())
    one.score = {.race_id = race.Info.race_id,
                 .participant_id = entry.player_id,
                 .show_time = race.GetParticipantJoinTime(PLAYER_ID)};
  one.score.real_score = entry.score;
  one.score.real_score_change_time = entry.last_update;
  one.score.score_to_show = ResolveScoreToShow(one.score, race);
  return one;
}

std::uint32_t RaceDisplayingInfo::ResolveScoreToShow(const RaceParticipantScore& score, const Race& race) const {
  const std::uint32_t joined = race.GetParticipantJoinTime(PLAYER_ID);
  if (joined == 0) return score.shown_score;
  if (score.real_score >= race.GetTargetScore() || score.shown_score >= score.real_score ||
      IsPlayer(score.participant_id))
    return score.real_score;
  return ScoreTimeline::EmulatedAt(now - joined, score.real_score, race.Info.score_emul_time_step,
                                   race.Info.score_emul_time_total);
}

// ResolvePlaceToShow ranks equal scores by who got there first. As long as scores are made up, it goes by who joined
// first.
std::uint32_t RaceDisplayingInfo::ResolvePlaceToShow(const Participant& participant, const RaceInfo& race) const {
  const bool is_emulated = FindPlayerInfo().join_time + race.score_emul_time_total > now &&
                           participant.score.real_score != race.target_score;
  const auto rank = [is_emulated](const Participant& one) {
    return std::tuple(~one.score.score_to_show, is_emulated ? 0 : one.score.real_score_change_time, one.join_time,
                      ~one.participant_id);
  };
  return 1 + std::uint32_t(std::ranges::count_if(
                 participants, [&](const Participant& other) { return rank(other) < rank(participant); }));
}

EnumRaceDisplayingStatus RaceDisplayingInfo::ResolveStatus(const Derby* derby, const Race* race) const {
  using enum EnumRaceDisplayingStatus;
  if (!derby || !race) return ended;
  const auto is_through = [race](const Participant& one) { return one.score.score_to_show >= race->GetTargetScore(); };
  const Participant me = FindPlayerInfo();
  if (is_through(me) && !me.rewards.empty()) return won;
  const std::size_t win_places = std::max(WIN_PLACES, race->GetRewards().size());
  const auto through = std::size_t(std::ranges::count_if(participants, is_through));
  const bool is_over =
      race->IsFinish() || derby->GetHub().IsOver(derby->Info) || is_through(me) || through >= win_places;
  return is_over ? loose : running;
}

Participant RaceDisplayingInfo::FindParticipantInfo(std::uint32_t participant_id) const {
  const auto found = std::ranges::find(participants, participant_id, &Participant::participant_id);
  return found == participants.end() ? Participant() : *found;
}

void RaceDisplayingInfo::UpdateParticipant(const Participant& participant) {
  const auto known = std::ranges::find(participants, participant.participant_id, &Participant::participant_id);
  if (known == participants.end())
    participants.push_back(participant);
  else
    *known = participant;
}

std::array<Participant, 2> RaceDisplayingInfo::GetTinyTinyDisplayingInfo() const {
  std::vector<Participant> sorted = participants;
  std::ranges::stable_sort(sorted, {}, &Participant::place);
  std::array<Participant, 2> rows;
  if (!sorted.empty()) rows[0] = sorted[0];
  if (sorted.size() > 1) rows[1] = IsPlayer(sorted[0].participant_id) ? sorted[1] : FindPlayerInfo();
  return rows;
}

// Helpers for windows

RaceDisplayingInfo RaceDisplayingInfoHelper::GetRaceDisplayingInfo(std::uint32_t player_id, const Derby* derby) {
  RaceDisplayingInfo info(player_id);
  if (const Race* race = derby ? derby->GetActiveRace() : nullptr) info.Fill(derby->GetHub(), *race);
  return info;
}

std::uint32_t RaceDisplayingInfoHelper::GetPlayerPlace(const Derby* derby) {
  if (Platform::InternetIsTurnedOff()) return 0;
  return GetRaceDisplayingInfo(G::self->game_data->PLAYER_ID(), derby).FindPlayerInfo().place;
}

}  // namespace game
