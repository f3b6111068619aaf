// The derby's windows, and the parts that their layouts name.
#pragma once

namespace game {

void RegisterRaceWindows();

}  // namespace game
