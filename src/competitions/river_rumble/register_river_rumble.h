// The river rumble's windows and what their layouts name.
#pragma once

namespace game {

void RegisterRiverRumble();

}  // namespace game
