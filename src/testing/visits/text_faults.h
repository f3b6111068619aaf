// FindTextFaults sees the texts on the screen as somebody would who looks at every window in every language.
#pragma once

#include <string>
#include <vector>

#include "records/progression/rewards_enums.h"

namespace game {

// FindTextFaults returns one line for each text that leaves its box or the screen, lies on another, is too small to
// read, breaks within a word, shows what only programs read, or speaks another language.
std::vector<std::string> FindTextFaults(EnumLanguage language);

}  // namespace game
