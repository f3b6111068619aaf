// InputValidator_NameWithDigits says which characters a player may type into a name: letters and digits of any kind,
// single blanks between words, and one apostrophe.
#pragma once

#include <string_view>

namespace game {

class InputValidator_NameWithDigits {
 public:
  static bool IsValidChar(std::string_view text, int pos, char32_t ch);
  static bool IsSimpleDigit(char32_t ch) { return ch >= U'0' && ch <= U'9'; }
  static char32_t Validate(std::string_view text, int pos, char32_t ch) { return IsValidChar(text, pos, ch) ? ch : 0; }
};

}  // namespace game
