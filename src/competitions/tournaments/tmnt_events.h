// The statistics know a tournament's events by these paths and actions.
#pragma once

namespace game {

void RegisterTournamentEvents();

}  // namespace game
