// What is wrong with the texts on the screen, as somebody would see it who looks at every window in every language.
#pragma once

#include <string>
#include <vector>

#include "records/progression/rewards_enums.h"

namespace game {

// One line each: texts that leave their box or the screen, lie on one another, are too small to read, break within a
// word, show what only programs read, or speak another language.
std::vector<std::string> FindTextFaults(EnumLanguage language);

}  // namespace game
