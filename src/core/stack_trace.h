// The calls that led here, as text for error reports.
#pragma once

#include <string>

namespace game {

std::string StackTrace();

}  // namespace game
