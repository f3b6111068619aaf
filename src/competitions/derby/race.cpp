/*
 * Keeps two counts of a player's levels in step, the servers' in Info and the game's own in score,
 * either of which may be ahead. A won level that counts, a new answer and a loaded row all end in
 * MatchScores, which lifts the lower one. Finish settles the race once and marks it seen;
 * SaveScore and LoadScore carry the count, its stamp and that mark from one session to the next.
 */
#include "competitions/derby/race.h"

#include <algorithm>
#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/competition_events.h"

namespace game {
namespace {

template <class Rows>
auto FindRow(Rows& rows, const RaceInfo& race) {
  return std::ranges::find_if(
      rows, [&](const DataRaceScore& row) { return row.race_id == race.race_id && row.derby_id == race.derby_id; });
}

}  // namespace

ItemAmount ToItemAmount(const RaceReward& reward) {
  return IInventory::MakeItem(reward.proto_id, reward.amount);
}

Race::Race(RaceInfo its_info, std::uint32_t player_id) : Info(std::move(its_info)), player_id(player_id) {
  MatchScores();
}

std::uint32_t Race::GetCurrentScore() const {
  return std::min(score, Info.target_score);
}

// The table

const RaceTop* Race::FindParticipant(std::uint32_t its_player_id) const {
  const auto found = std::ranges::find(Info.top, its_player_id, &RaceTop::player_id);
  return found == Info.top.end() ? nullptr : &*found;
}

RaceTop* Race::FindMe() {
  return const_cast<RaceTop*>(FindParticipant(player_id));
}

std::uint32_t Race::GetParticipantJoinTime(std::uint32_t its_player_id) const {
  const RaceTop* const participant = FindParticipant(its_player_id);
  return participant ? participant->jtime : 0;
}

std::uint32_t Race::GetParticipantPlace(std::uint32_t its_player_id) const {
  const RaceTop* const me = FindParticipant(its_player_id);
  if (!me) return 0;
  // One earlier stamp is enough among equals. If one joined at 100 and scored at 60, and the other
  // joined at 200 and scored at 50, each is ahead of the other and both get place 2.
  const auto is_ahead = [me](const RaceTop& other) {
    if (other.score != me->score) return other.score > me->score;
    return other.jtime < me->jtime || other.last_update < me->last_update;
  };
  return 1 + std::uint32_t(std::ranges::count_if(Info.top, is_ahead));
}

std::map<std::uint32_t, std::vector<ItemAmount>> Race::GetRewards() const {
  std::map<std::uint32_t, std::vector<ItemAmount>> rewards;
  for (const RaceReward& reward : Info.rewards) rewards[reward.place].push_back(ToItemAmount(reward));
  return rewards;
}

// The player

void Race::OnLevelFinish(std::uint32_t stamp) {
  ++score;
  // With a target of 10 the tenth win still counts. The eleventh raises score to 11 and stops
  // here, so last_update keeps the time of the tenth, which ranks the player among equals.
  if (!HasCountedLastLevel()) return;
  seen_progress = false;
  last_update = stamp;
  MatchScores();
}

SettledItems Race::Finish(std::uint32_t place) {
  // The mark is set before anything can return, so a race without a prize is closed too and a
  // second call pays nothing.
  if (std::exchange(seen_finish, true)) return {};
  G& g = *G::self;
  g.limits->Remove({EnumLimit::derby_welcomed, Info.derby_id});
  const auto rewards = GetRewards();
  const auto reward = rewards.find(place);
  if (reward == rewards.end() || GetCurrentScore() < Info.target_score) return {};
  // Boxes are opened first, so that what is returned is what the inventory received.
  const SettledItems paid = Inventory::OpenBoosterBoxIfExists(reward->second, *g.conf);
  auto event = GameAnalytics::MakeEvent<EventRaceReward>();
  event.place = place;
  GameAnalytics::EventBegin(std::move(event));
  g.player_inventory->Add(paid);
  g.conditional_rewards->TryApplyDerbyReward(Info.derby_id, place);
  GameAnalytics::EventCommit();
  return paid;
}

void Race::MatchScores() {
  RaceTop* const me = FindMe();
  if (!me) return;
  score = std::max(score, me->score);
  // With 5 of the player's own against 4 in the table, the table's row gets 5 and the player's
  // stamp. With 12 against 10 and a target of 10, the capped count is no higher and the row stays
  // as it is.
  if (GetCurrentScore() <= me->score) return;
  me->score = GetCurrentScore();
  me->last_update = last_update;
}

void Race::Update(RaceInfo info) {
  Info = std::move(info);
  MatchScores();
}

// Update keeps the players whom the last answer named if this one names nobody: the winner is found among them.
void Race::Update(const RaceSummary& summary) {
  Info.status = summary.status;
  if (!summary.top.empty()) Info.top = summary.top;
  MatchScores();
}

// The save

void Race::LoadScore(const std::vector<DataRaceScore>& rows) {
  const auto row = FindRow(rows, Info);
  if (row == rows.end()) return;
  score = std::max(score, row->score);
  last_update = row->utime;
  seen_finish = row->seen_finish != 0;
  MatchScores();
}

void Race::SaveScore(std::vector<DataRaceScore>& rows) const {
  auto row = FindRow(rows, Info);
  if (row == rows.end()) {
    rows.emplace_back();
    // Adding a row may move the others, so the iterator is taken anew.
    row = rows.end() - 1;
    row->race_id = Info.race_id;
    row->derby_id = Info.derby_id;
  }
  row->score = score;
  row->utime = last_update;
  row->seen_finish = seen_finish;
}

}  // namespace game
