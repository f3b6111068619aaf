// RegisterFestival makes the windows known in which players place the decor that they have won.
#pragma once

namespace game {

void RegisterFestival();

}  // namespace game
