// A level of the packed content in the board's window.
#pragma once

#include <string>

namespace game {

void ShowLevel(const std::string& name);

}  // namespace game
