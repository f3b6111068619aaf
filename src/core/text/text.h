// Small helpers for texts. Lengths count characters, not bytes.
#pragma once

#include <cstddef>
#include <initializer_list>
#include <string>
#include <string_view>

namespace game {

// Unescape resolves backslash escapes the way regular expressions write them. It gives "???" and an error in the log
// when one is malformed.
std::string Unescape(std::string_view text);
std::string UnescapeName(std::string_view text, std::size_t name_max_length);

std::string Truncate(std::string_view text, std::size_t max_length);       // its first characters
std::string TruncateStart(std::string_view text, std::size_t max_length);  // its last ones
std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replace);
std::string ReplaceAll(std::string_view text, std::string_view search, std::string_view replace);
std::string Reverse(std::string_view text);
std::string Trim(std::string_view text);            // without the blanks at its ends
std::string InCapitals(std::string_view text);      // of the Latin letters
std::string InSmallLetters(std::string_view text);  // the same
bool ContainsAnyOf(std::string_view text, std::initializer_list<std::string_view> texts);

}  // namespace game
