// The windows of tournaments.
#pragma once

namespace game {

void RegisterTournaments();

}  // namespace game
