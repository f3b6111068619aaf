// RegisterFestival makes the windows known in which players place what events and seasons have given them.
#pragma once

namespace game {

void RegisterFestival();

}  // namespace game
