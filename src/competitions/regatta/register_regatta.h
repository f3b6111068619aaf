// The regatta's windows, and the components of their layouts.
#pragma once

namespace game {

void RegisterRegatta();

}  // namespace game
