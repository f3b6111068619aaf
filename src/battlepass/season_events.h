// RegisterSeasonEvents tells the statistics how they call what is reported about seasons.
#pragma once

namespace game {

void RegisterSeasonEvents();

}  // namespace game
