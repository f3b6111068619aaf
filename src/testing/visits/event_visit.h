// A visit to something that a live event shows, when the player knows the event already.
#pragma once

#include "testing/game/event_at_home.h"
#include "testing/visits/visits.h"

namespace game {

inline void AddEventVisit(Visits& visits, EnumGvntType type, const char* name, const char* about,
                          void (*open)(PlayedGame&, GvntBase&)) {
  visits.push_back(WithEvent(type, name, about));
  visits.back().lead = [=](PlayedGame& game) {
    GvntBase& event = MeetEvent(game, type);
    open(game, event);
    game.Step(2.5f);
  };
}

}  // namespace game
