#include "competitions/derby/race_reports.h"

#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "competitions/derby/derby_hub.h"

namespace game {
namespace {

template <class T>
T MakeRaceEvent(const Derby& derby, const Race& race) {
  T event = GameAnalytics::MakeEvent<T>();
  event.derby_id = derby.Info.derby_id;
  event.race_id = race.Info.race_id;
  event.race_number = std::uint32_t(derby.GetRaces().size());
  event.league_id = race.Info.league_id;
  event.rfm = StatsUtil::GetRFMCategory();
  return event;
}

}  // namespace

EventRaceJoin MakeRaceJoinEvent(const Derby& derby, const Race& race) {
  auto event = MakeRaceEvent<EventRaceJoin>(derby, race);
  event.jtime = race.GetParticipantJoinTime(derby.GetHub().player_id());
  return event;
}

EventRaceFinish MakeRaceFinishEvent(const Derby& derby, const Race& race) {
  auto event = MakeRaceEvent<EventRaceFinish>(derby, race);
  const std::uint32_t player_id = derby.GetHub().player_id();
  event.stime = race.GetParticipantJoinTime(player_id);
  event.ftime = G::GetTimeStamp();
  event.progress = race.GetCurrentScore();
  event.place = race.GetParticipantPlace(player_id);
  return event;
}

}  // namespace game
