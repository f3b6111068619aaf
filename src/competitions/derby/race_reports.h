// Reports about the player's races.
#pragma once

#include "records/analytics/competition_events.h"

namespace game {

class Derby;
class Race;

EventRaceJoin MakeRaceJoinEvent(const Derby& derby, const Race& race);
EventRaceFinish MakeRaceFinishEvent(const Derby& derby, const Race& race);

}  // namespace game
