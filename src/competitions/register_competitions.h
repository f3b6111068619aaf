// The competitions' windows.
#pragma once

namespace game {

void RegisterCompetitions();

}  // namespace game
