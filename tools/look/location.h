// Shows a location without a game around it.
#pragma once

#include <string>
#include <vector>

namespace game {

// The record's name; then, each optional: 0 for run down or 1 to 3 for restored with that style of decor, the camera's
// size, and the x and z at which it looks.
void ShowLocation(const std::vector<std::string>& arguments);

}  // namespace game
