/*
 * Judges one typed character against the name so far; only blanks and apostrophes depend on their
 * neighbours.
 */
#include "common/input_validator_name_with_digits.h"

#include <algorithm>
#include <string>

#include "core/text/characters.h"
#include "engine/base/engine_ns.h"
#include "engine/base/utf8.h"

namespace game {

bool InputValidator_NameWithDigits::IsValidChar(std::string_view text, int pos, char32_t ch) {
  if (IsSimpleDigit(ch)) return true;
  // Digits other than 0-9 have a digit value too and are refused here.
  if (ch != U' ' && ch != U'\'') return IsLetterOrDigit(ch) && DigitValue(ch) < 0;

  const std::u32string name = ToUtf32(text);
  char32_t cur = U' ', next = U'\n', prev = U' ';
  if (!name.empty()) {
    const int last = int(name.size()) - 1;
    // Places past the end repeat the last character, so "Ann " refuses another blank at place 4.
    const auto at = [&](int place) { return name[std::size_t(std::clamp(place, 0, last))]; };
    cur = at(pos);
    next = at(pos + 1);
    if (pos >= 1) prev = at(pos - 1);
  }
  const auto is_gap = [](char32_t character) { return character == U' ' || character == U'\''; };
  if (is_gap(cur)) return false;
  if (ch == U' ') return !is_gap(next) && prev != U' ';
  return next != U'\'' && name.find(U'\'') == name.npos;
}

}  // namespace game
