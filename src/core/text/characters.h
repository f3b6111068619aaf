// Kinds of characters, in any script.
#pragma once

namespace game {

bool IsLetterOrDigit(char32_t character);
int DigitValue(char32_t character);  // of a decimal digit in any script; -1 for others

}  // namespace game
