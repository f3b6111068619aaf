// RegisterUI names this room's windows, and the components that layouts may have.
#pragma once

namespace game {

void RegisterUI();

}  // namespace game
