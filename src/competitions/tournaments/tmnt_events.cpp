/*
 * Maps the tournaments' analytics events to path strings and resource actions, in one call that
 * fills three tables. Rewards get event paths; joining, medals and the start and finish of a
 * rainbow rush get line paths. The resource table covers the rewards once more, together with the
 * rush's start and finish. The helpers above the call build the paths, so changing their words
 * changes what the events are recorded under.
 */
#include "competitions/tournaments/tmnt_events.h"

#include <string>

#include "analytics/analytics_extensions.h"
#include "analytics/event_paths.h"
#include "analytics/lines/line_paths.h"
#include "analytics/resource_log/resource_actions.h"
#include "core/text/text.h"
#include "records/analytics/competition_events.h"
#include "records/competitions/tournaments_enums.h"

namespace game {
namespace {

using EventPaths::Path;

bool IsRush(std::int32_t tmnt_type) {
  return EnumTmntType(tmnt_type) == EnumTmntType::RainbowRush;
}

std::string TmntName(std::int32_t type) {
  static constexpr const char* NAMES[] = {"unknown", "individual", "champs",       "clubs",          "tea",
                                          "bugz",    "gvnt",       "rainbow_rush", "bakery_marathon"};
  // The type's number is the index, so the names must keep the order of EnumTmntType's values.
  // Numbers outside the table fall back to index 0: 8 gives bakery_marathon, 9 and -1 give
  // unknown.
  return NAMES[type > 0 && type < std::ssize(NAMES) ? type : 0];
}

std::string PlaceRange(std::uint32_t place) {
  // The bounds are inclusive and tested in rising order: 10 gives 4_10, 11 gives 11_20, and 101
  // gives common.
  if (place <= 3) return std::to_string(place);
  if (place <= 10) return "4_10";
  if (place <= 20) return "11_20";
  if (place <= 50) return "21_50";
  return place <= 100 ? "51_100" : "common";
}

std::string PlacePath(const std::string& tournament, std::uint32_t place) {
  // Place 15 in champs becomes /tmnt/champs/place_11_20.
  return Path("/tmnt/{0}/place_{1}", tournament, PlaceRange(place));
}

std::string GoldenMedals(const EventTmntGoldenMedalsReward& event) {
  // The type isn't read from the event: golden medal rewards, like the medals below, are filed
  // under the individual tournament.
  const std::string tournament = TmntName(std::int32_t(EnumTmntType::Individual));
  return Path("/tmnt/{0}/reward_for_golden_medals/{1}/{2}", tournament, event.league, event.index);
}

std::string Medal(const EventTmntMedalEarned& event) {
  const std::string medal = InSmallLetters(StatsName(EnumTmntMedal(event.medal)));
  return "/tmnt/" + TmntName(std::int32_t(EnumTmntType::Individual)) + "/" + medal + "_medal";
}

}  // namespace

void RegisterTournamentEvents() {
  EventPaths::Add({
      On<EventTmntParticipationReward>([](auto& e) { return "/tmnt/" + TmntName(e.tmnt_type) + "/welcome_box"; }),
      On<EventTmntPlaceReward>([](auto& e) { return PlacePath(TmntName(e.tmnt_type), e.place); }),
      On<EventTmntChestReward>([](auto& e) { return PlacePath("4", e.place); }),  // known by its number here
      On<EventTmntGoldenMedalsReward>(GoldenMedals),
  });
  LinePath::Add(
      {
          On<EventTmntJoined>([](auto& e) { return "/tmnt/" + TmntName(e.tmnt_type) + "/join"; }),
          On<EventTmntRainbonRushStart>([](auto& e) { return "/tmnt/" + TmntName(e.tmnt_type) + "/start"; }),
          On<EventTmntRainbonRushComplete>([](auto& e) { return "/tmnt/" + TmntName(e.tmnt_type) + "/finish"; }),
          On<EventTmntMedalEarned>(Medal),
      },
      false);

  using enum EnumResourceGameAction;
  // A rainbow rush books its place and participation rewards under the same action as its start
  // and finish; the other kinds have an action for each.
  AddResourceActions({
      On<EventTmntPlaceReward>([](auto& e) { return IsRush(e.tmnt_type) ? TmntRinbowRush : TmntPlaceReward; }),
      On<EventTmntRainbonRushStart>(TmntRinbowRush),
      On<EventTmntRainbonRushComplete>(TmntRinbowRush),
      On<EventTmntGoldenMedalsReward>(TmntGoldenMedalsReward),
      On<EventTmntChestReward>(TmntChestReward),
      On<EventTmntParticipationReward>(
          [](auto& e) { return IsRush(e.tmnt_type) ? TmntRinbowRush : TmntParticipationReward; }),
  });
}

}  // namespace game
