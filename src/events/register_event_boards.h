// Makes the quest boards and popups of live events known to the windows.
#pragma once

namespace game {

void RegisterEventBoards();

}  // namespace game
