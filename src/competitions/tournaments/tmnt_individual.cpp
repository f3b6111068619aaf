#include "competitions/tournaments/tmnt_individual.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_extensions.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/competition_events.h"

namespace game {
EnumTmntMedal TmntIndividual::CalculateMedal(std::uint32_t attempts) {
  switch (attempts) {
    case 1: return EnumTmntMedal::Golden;
    case 2: return EnumTmntMedal::Silver;
    case 3: return EnumTmntMedal::Bronze;
    default: return EnumTmntMedal::Wooden;
  }
}

std::uint32_t TmntIndividual::PredictScore(EnumTmntMedal medal) const {
  return TmntExtensions::GetMedalScore(hub.config().individual.scores, medal);
}

EnumTmntMedal TmntIndividual::GetExpectedNextMedal() const {
  return CalculateMedal(GetLevelAttempts() + 1);
}

EnumTmntMedal TmntIndividual::GetExpectedCurrentMedal() const {
  return CalculateMedal(GetLevelAttempts());
}

void TmntIndividual::OnLevelStart(std::uint32_t) {
  last_medal = EnumTmntMedal::None;
  last_score = 0;
}

void TmntIndividual::OnLevelFinished(std::uint32_t attempts) {
  last_medal = CalculateMedal(attempts);
  last_score = PredictScore(last_medal);
  pending_displayed_score_diff += last_score;
  AddMetric(LevelId(), std::uint32_t(last_medal));
  auto event = GameAnalytics::MakeEvent<EventTmntMedalEarned>();
  event.medal = std::int32_t(last_medal);
  event.tmnt_id = info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::Event(std::move(event));
}

// Golden medals

std::int32_t TmntIndividual::GetGoldenMedalsCount() const {
  return std::int32_t(std::ranges::count_if(hub.metrics, [this](const DataTmntMetric& metric) {
    return metric.tmnt_id == info.id && metric.value == std::uint32_t(EnumTmntMedal::Golden);
  }));
}

std::uint32_t TmntIndividual::GetGoldenMedalsLastSeenCount() const {
  return hub.limits->TryGetValue({EnumLimit::tmnt_golden_medals_last_seen_count, info.id});
}

void TmntIndividual::SetGoldenMedalsLastSeenCount(std::uint32_t count) {
  hub.limits->Add({EnumLimit::tmnt_golden_medals_last_seen_count, info.id},
                  std::int32_t(count - GetGoldenMedalsLastSeenCount()), hub.GetTime());
}

std::vector<ConfTmntMedalsReward>* TmntIndividual::GetGoldenMedalsRewards(EnumTmntIndividualLeague league) const {
  auto& leagues = hub.config().individual.rewards;
  const auto found = std::ranges::find(leagues, league, &ConfTmntIndividualReward::league);
  if (found == leagues.end()) return nullptr;
  std::ranges::stable_sort(found->golden_medals_rewards, {}, &ConfTmntMedalsReward::medals);
  return &found->golden_medals_rewards;
}

TmntIndividual::GoldenGoal TmntIndividual::GetCurrentGoldenMedalsReward(EnumTmntIndividualLeague league) const {
  const auto* const goals = GetGoldenMedalsRewards(league);
  if (!goals) return {};
  const auto next = std::ranges::upper_bound(*goals, GetGoldenMedalsLastSeenCount(), {}, &ConfTmntMedalsReward::medals);
  return next == goals->end() ? GoldenGoal{} : GoldenGoal{&*next, std::int32_t(next - goals->begin())};
}

TmntIndividual::GoldenGoal TmntIndividual::GetUnclaimedGoldenMedalsReward(EnumTmntIndividualLeague league) const {
  const GoldenGoal next = GetCurrentGoldenMedalsReward(league);
  return next.reward && std::int64_t{next.reward->medals} <= GetGoldenMedalsCount() ? next : GoldenGoal{};
}

SettledItems TmntIndividual::ClaimGoldenMedalsReward(EnumTmntIndividualLeague league, IInventory& inventory) {
  const GoldenGoal goal = GetUnclaimedGoldenMedalsReward(league);
  if (!goal.reward) return {};
  auto event = GameAnalytics::MakeEvent<EventTmntGoldenMedalsReward>();
  event.tmnt_id = info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  const SettledItems items = Inventory::OpenBoosterBoxIfExists(goal.reward->items, *G::self->conf);
  SetGoldenMedalsLastSeenCount(goal.reward->medals);
  inventory.Add(items);
  GameAnalytics::EventCommit();
  return items;
}

bool TmntIndividual::HasAnyPendingReward() const {
  const auto* const place = dynamic_cast<const TmntPlaceIndividual*>(hub.FindPlace(*this));
  return place && (place->info.status == EnumTmntStatus::Finished ||
                   GetUnclaimedGoldenMedalsReward(place->league).reward != nullptr);
}

// Taking part

LimitId TmntIndividual::ParticipationRewardLimit() const {
  return {EnumLimit::tmnt_participation_rewarded, info.id};
}

bool TmntIndividual::ParticipationRewardExists() const {
  return TmntExtensions::IsActive(*this) && !hub.limits->IsMax(ParticipationRewardLimit()) &&
         hub.FindRatingPlaceIdx(*this) != -1;
}

SettledItems TmntIndividual::ParticipationRewardClaim(IInventory& inventory) {
  if (!ParticipationRewardExists()) return {};
  hub.limits->Inc(ParticipationRewardLimit(), hub.GetTime());
  const SettledItems reward =
      Inventory::OpenBoosterBoxIfExists(hub.config().individual.participation_reward, *G::self->conf);
  auto event = GameAnalytics::MakeEvent<EventTmntParticipationReward>();
  event.tmnt_type = std::int32_t(info.type);
  event.tmnt_id = info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  inventory.Add(reward);
  GameAnalytics::EventCommit();
  return reward;
}

}  // namespace game
