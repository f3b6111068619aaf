/*
 * Answers questions about a tournament's state, about what the player was already shown and about
 * the reward for a place, without keeping state of its own. A rainbow rush that was started
 * follows the player's race; other tournaments follow the status in their info. What was shown or
 * reported is kept in the hub's limits, where the Has and Mark functions of a pair must use the
 * same key. Reward lookups go from the kind of tournament to its table in the config, then to the
 * first entry that fits the place.
 */
#include "competitions/tournaments/tmnt_extensions.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "clubs/clubs_hub.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_rainbow_rush.h"
#include "progression/inventory/limits.h"
#include "records/analytics/competition_events.h"

namespace game {

bool TmntExtensions::IsActive(const ITmnt& tmnt) {
  const bool is_on = tmnt.Info().status == EnumTmntStatus::Active;
  const auto* const rush = dynamic_cast<const TmntRainbowRush*>(&tmnt);
  if (!rush) return is_on;
  // Once the race was started, the tournament's status no longer matters: the race stays active
  // until it is closed. Before that it needs both the active status and time left.
  return rush->WasStarted() ? !rush->IsClosed() : is_on && rush->RainbowRushSecondsLeft() > 0;
}

bool TmntExtensions::IsFinished(const ITmnt& tmnt) {
  const EnumTmntStatus status = tmnt.Info().status;
  const auto* const rush = dynamic_cast<const TmntRainbowRush*>(&tmnt);
  if (!rush) return status == EnumTmntStatus::Finished;
  if (rush->WasStarted()) return rush->IsClosed();
  // A rush that was not started is over as soon as its time is, whatever the status says.
  return status == EnumTmntStatus::Finished || status == EnumTmntStatus::Closed || rush->RainbowRushSecondsLeft() == 0;
}

bool TmntExtensions::IsBeingCounted(const ITmnt& tmnt) {
  const bool is_race = tmnt.Info().type == EnumTmntType::RainbowRush;  // it is counted as it goes
  return !is_race && tmnt.SecondsLeft(G::time_stamp()) == 0 && !IsFinished(tmnt);
}

bool TmntExtensions::IsFinishedAndHasPlace(const ITmnt& tmnt, const TmntHub& hub) {
  return IsFinished(tmnt) && hub.FindPlace(tmnt);
}

bool TmntExtensions::HasWelcomed(const ITmnt& tmnt, const TmntHub& hub) {
  return hub.limits->IsMax({EnumLimit::tmnt_welcomed, GetId(tmnt)});
}

bool TmntExtensions::HasWelcomedForNewbie(const ITmnt& tmnt, const TmntHub& hub) {
  // Keyed by the kind and not by the id, so a mark carries over to later tournaments of that kind.
  return hub.limits->IsMax({EnumLimit::tmnt_welcom_only_for_newbie, std::uint32_t(tmnt.Info().type)});
}

void TmntExtensions::MarkWelcomed(const ITmnt& tmnt, TmntHub& hub) {
  hub.limits->Inc({EnumLimit::tmnt_welcomed, GetId(tmnt)}, G::time_stamp());
}

void TmntExtensions::MarkWelcomedForNewbie(const ITmnt& tmnt, TmntHub& hub) {
  hub.limits->Inc({EnumLimit::tmnt_welcom_only_for_newbie, std::uint32_t(tmnt.Info().type)}, G::time_stamp());
}

void TmntExtensions::MarkRemind(const ITmnt& tmnt, TmntHub& hub, bool ignore_feature_list) {
  if (!ignore_feature_list && !hub.feature_list->IsEnable(EnumFeature::TMNT_WELCOME_ONLY_FOR_NEWBIE)) return;
  hub.limits->Inc({EnumLimit::reminder_session, GetId(tmnt)}, G::time_stamp());
}

void TmntExtensions::StatsTrackJoined(const ITmnt& tmnt, TmntHub& hub) {
  const LimitId told{EnumLimit::tmnt_participated, GetId(tmnt)};
  // The same limit is raised at the end, once the event is handed over; when it is full, later
  // calls stop here and report nothing.
  if (hub.limits->IsMax(told)) return;
  auto event = GameAnalytics::MakeEvent<EventTmntJoined>();
  event.tmnt_id = GetId(tmnt);
  event.tmnt_type = std::int32_t(tmnt.Info().type);
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::Event(std::move(event));
  hub.limits->Inc(told, hub.GetTime());
}

std::uint32_t TmntExtensions::GetMedalScore(const std::vector<ConfTmntMedalScore>& scores, EnumTmntMedal medal) {
  const auto found = std::ranges::find(scores, medal, &ConfTmntMedalScore::medal);
  return found == scores.end() ? 0 : found->score;
}

bool TmntExtensions::LastMetricsConflictWithClub(const TmntHub& hub, const ITmnt& tmnt) {
  if (!hub.HasMetrics(tmnt)) return false;
  const auto& club = hub.clubs_hub->last_club;
  // Without a club, having metrics at all is a conflict. Otherwise metrics of level 0 are skipped
  // and value is compared as a club's id: with club 7 now, a level recorded with value 5
  // conflicts.
  return !club || std::ranges::any_of(hub.metrics, [&](const DataTmntMetric& metric) {
    return metric.tmnt_id == GetId(tmnt) && metric.level != 0 && metric.value != club->id;
  });
}

bool TmntExtensions::IsEmpty(const TmntRatings* ratings) {
  // The member pointer picks the type to cast to. Null and kinds of ratings not listed below fail
  // each cast and count as empty, so a new kind has to be added here.
  const auto is = [ratings]<class T>(auto T::*list) {
    const auto* const table = dynamic_cast<const T*>(ratings);
    return table && !(table->*list).empty();
  };
  return !(is(&TmntRatingsIndividual::items) || is(&TmntRatingsChamps::items) || is(&TmntRatingsGvntGrowing::items) ||
           is(&TmntRatingsRainbowRush::items) || is(&TmntRatingsClubs::clubs) ||
           is(&TmntRatingsBakeryMarathon::clubs) || is(&TmntRatingsChest::members));
}

// Places

const std::vector<ItemAmount>* TmntExtensions::FindPlaceReward(EnumTmntType type, const TmntPlace& place,
                                                               const ConfTmnt& config) {
  switch (type) {
    case EnumTmntType::Individual:
    case EnumTmntType::Bugz: {
      // Bugz shares the individual tournament's table. The league comes from the place itself, so
      // a place of another type gives null.
      const auto* const individual = dynamic_cast<const TmntPlaceIndividual*>(&place);
      return individual ? FindIndividualPlaceReward(individual->league, place.place_idx, config.individual.rewards)
                        : nullptr;
    }
    case EnumTmntType::Champs: return FindPlaceReward(place.place_idx, config.champs.rewards);
    case EnumTmntType::Clubs: return FindPlaceReward(place.place_idx, config.clubs.rewards);
    case EnumTmntType::Gvnt: return FindPlaceReward(place.place_idx, config.gvnt.rewards);
    case EnumTmntType::BakeryMarathon: return FindPlaceReward(place.place_idx, config.bakery_marathon.rewards);
    default: return nullptr;
  }
}

const std::vector<ItemAmount>* TmntExtensions::FindIndividualPlaceReward(
    EnumTmntIndividualLeague league, std::uint32_t place_idx, const std::vector<ConfTmntIndividualReward>& rewards) {
  // A league may have several entries: when one has no reward for the place, the search goes on.
  for (const ConfTmntIndividualReward& of_league : rewards)
    if (of_league.league == league)
      if (const auto* items = FindPlaceReward(place_idx, of_league.places)) return items;
  return nullptr;
}

const std::vector<ItemAmount>* TmntExtensions::FindPlaceReward(std::uint32_t place_idx,
                                                               const std::vector<ConfTmntPlaceReward>& rewards) {
  // The first match wins, so an entry with -1, which fits each place, hides those after it. The
  // result points into this list and is valid only as long as the list stays unchanged.
  const auto found = std::ranges::find_if(
      rewards, [place_idx](const ConfTmntPlaceReward& reward) { return PlaceIdxMatchesSpec(place_idx, reward.place); });
  return found == rewards.end() ? nullptr : &found->items;
}

bool TmntExtensions::PlaceIdxMatchesSpec(std::uint32_t place_idx, const std::vector<std::int32_t>& places) {
  if (places.empty()) return false;
  // The config counts places from 1, the index from 0: index 3 is place 4 and fits {4, 10}, index
  // 10 is place 11 and doesn't. The 64 bits keep the + 1 from wrapping at the highest index.
  const std::int64_t place = std::int64_t{place_idx} + 1;
  if (places.front() == -1) return true;
  if (places.size() == 1) return places.front() == place;
  // Both ends belong to the range. A longer list without a leading -1 matches nothing.
  return places.size() == 2 && places[0] <= place && place <= places[1];
}

}  // namespace game
