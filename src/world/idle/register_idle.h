// Makes the HUD and its windows known, once at start-up.
#pragma once

namespace game {

void RegisterIdle();

}  // namespace game
