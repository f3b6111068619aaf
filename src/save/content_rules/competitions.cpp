#include <algorithm>
#include <cstdint>
#include <limits>
#include <ranges>
#include <set>

#include "core/text/format.h"
#include "records/competitions/river_rumble.h"
#include "records/competitions/tournaments.h"
#include "records/competitions/win_streak.h"
#include "records/match3/boosters.h"
#include "records/match3/rules.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// Places are those that an entry pays.
struct Places {
  explicit Places(const ConfTmntPlaceReward& reward) {
    if (reward.place.empty() || reward.place.front() == -1) return;
    first = reward.place.front();
    last = reward.place.back();
  }
  bool Include(const Places& others) const { return first <= others.first && others.last <= last; }

  std::int32_t first = 1, last = std::numeric_limits<std::int32_t>::max();
};

// A place is paid by the first entry that names it.
void CheckPlaces(const ConfBase& record, const std::string& list, const std::vector<ConfTmntPlaceReward>& rewards,
                 const Refuse& refuse) {
  for (auto reward = rewards.begin(); reward != rewards.end(); ++reward) {
    const Places places(*reward);
    const bool is_paid_before = std::any_of(
        rewards.begin(), reward, [&](const ConfTmntPlaceReward& before) { return Places(before).Include(places); });
    if (places.first < 1 || places.last < places.first || is_paid_before)
      refuse(record, Format("{0}[{1}] pays no place", {list, std::int64_t(reward - rewards.begin())}));
  }
}

// Only the winner of a race is paid, with the first entry. Nobody wins without points.
template <class Race>
void CheckRace(const ConfBase& record, const Race& race, const Refuse& refuse) {
  if (race.rewards.empty()) return;
  if (Places(race.rewards.front()).first != 1) refuse(record, "needs the winner's reward first in rewards");
  if (!race.score_for_completing_level && !race.score_for_unused_move && !race.score_for_rainbow_target)
    refuse(record, "has races without points, and needs one of the fields score_for_...");
}

// The game remembers in 31 bits which milestones it has shown.
void CheckMilestones(const ConfTmnt& record, const Refuse& refuse) {
  const auto ids = record.chest.milestones | std::views::transform(&ConfTmntChestMilestone::id);
  if (!ids.empty() && std::ranges::max(ids) - std::ranges::min(ids) > 30)
    refuse(record, "chest.milestones has ids that are more than 30 apart");
}

// A goal or milestone that the game can't remember would be paid or shown again and again.
void CheckMemory(Configs& content, const ConfTmnt& record, const Refuse& refuse) {
  std::uint32_t most_medals = 0;
  for (const ConfTmntIndividualReward& league : record.individual.rewards)
    for (const ConfTmntMedalsReward& goal : league.golden_medals_rewards)
      most_medals = std::max(most_medals, goal.medals);
  const std::uint32_t all_milestones = record.chest.milestones.empty() ? 0 : std::numeric_limits<std::int32_t>::max();
  content.Foreach<ConfLimits>([&](const ConfLimits& limits) {
    for (const ConfLimit& limit : limits.items) {
      using enum EnumLimit;
      const std::uint32_t needed = limit.id == tmnt_golden_medals_last_seen_count  ? most_medals
                                   : limit.id == tmnt_milestone_seen_mask          ? all_milestones
                                   : limit.id == tmnt_milestone_congrats_seen_mask ? all_milestones
                                                                                   : 0;
      if (limit.max < needed) refuse(limits, Format("needs a max of {0} for {1}", {needed, ToKeyName(limit.id)}));
    }
  });
}

void CheckTournaments(Configs& content, const ConfTmnt& record, const Refuse& refuse) {
  for (const ConfTmntIndividualReward& league : record.individual.rewards)
    CheckPlaces(record, ToKeyName(league.league) + ".places", league.places, refuse);
  CheckMilestones(record, refuse);
  CheckMemory(content, record, refuse);
  CheckRace(record, record.rainbow_rush, refuse);
  CheckPlaces(record, "champs.rewards", record.champs.rewards, refuse);
  CheckPlaces(record, "clubs.rewards", record.clubs.rewards, refuse);
  CheckPlaces(record, "gvnt.rewards", record.gvnt.rewards, refuse);
  CheckPlaces(record, "bakery_marathon.rewards", record.bakery_marathon.rewards, refuse);
}

// The windows of a river rumble have no layouts but those that it names.
void CheckRumble(const ProtoRiverRumble& rumble, const Refuse& refuse) {
  for (const Field& field : ProtoRiverRumble::TABLE)
    if (field.record == &ConfUI::TABLE && static_cast<const ConfUI*>(field.in(&rumble))->prefab.empty())
      refuse(rumble, "needs " + std::string(field.name) + ".prefab");
}

void CheckStreak(const ConfWinStreak& streak, const Refuse& refuse) {
  std::uint64_t wins = 0;
  for (const ConfWinStreakItem& step : streak.progress) {
    wins += step.amount_of_wins_before;
    if (step.rollback_wins > wins)
      refuse(streak, Format("has rollback_wins {0} after {1} wins", {step.rollback_wins, wins}));
  }
}

// A streak's boosters are for one level. One of the player's own would stay, and come again with each level.
void CheckStreakBoosters(Configs& content, const Refuse& refuse) {
  std::set<std::uint32_t> own, for_a_level;
  content.Foreach<M3ConfRules>([&](const M3ConfRules& rules) {
    for_a_level.insert(rules.extra_moves.begin(), rules.extra_moves.end());
    for (const auto* const list : {&rules.start_boosters, &rules.instant_boosters})
      for (const std::uint32_t id : *list) {
        own.insert(id);
        if (const auto* const booster = content.Find<M3ConfBooster>(id)) for_a_level.insert(booster->burning);
      }
  });
  content.Foreach<ConfWinStreakList>([&](const ConfWinStreakList& list) {
    for_a_level.insert(list.boosters.begin(), list.boosters.end());
    for (const std::uint32_t id : list.boosters)
      if (own.contains(id)) refuse(list, "has " + NameIn(content)(id) + ", which players have of their own");
  });
  content.Foreach<ConfWinStreak>([&](const ConfWinStreak& streak) {
    for (const ConfWinStreakItem& step : streak.progress)
      for (const ItemAmount& item : step.reward)
        if (!for_a_level.contains(item.proto_id))
          refuse(streak, "gives " + NameIn(content)(item.proto_id) + ", which isn't a booster for one level");
  });
}

}  // namespace

void CheckCompetitions(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfTmnt>([&](const ConfTmnt& record) { CheckTournaments(content, record, refuse); });
  content.Foreach<ConfRainbowRush>([&](const ConfRainbowRush& record) { CheckRace(record, record, refuse); });
  content.Foreach<ProtoRiverRumble>([&](const ProtoRiverRumble& rumble) { CheckRumble(rumble, refuse); });
  content.Foreach<ConfWinStreak>([&](const ConfWinStreak& streak) { CheckStreak(streak, refuse); });
  CheckStreakBoosters(content, refuse);
}

}  // namespace game
