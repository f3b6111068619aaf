/*
 * Edits UTF-8 texts and resolves escapes. Where characters are counted, a byte of the form
 * 10xxxxxx belongs to the character before it, so cuts fall between characters. Unescape passes
 * its remaining text by reference to TakeEscape and TakeDigits, which shorten it by what they
 * used. An empty optional from them means a malformed escape and ends the whole call.
 */
#include "core/text/text.h"

#include <algorithm>
#include <optional>

#include "core/log.h"
#include "engine/base/utf8.h"

namespace game {
namespace {

std::size_t CharacterCount(std::string_view text) {
  return std::size_t(std::ranges::count_if(text, [](char c) { return (c & 0xC0) != 0x80; }));
}

// Offset tells where the character of this index begins.
std::size_t Offset(std::string_view text, std::size_t index) {
  // index goes down at first bytes alone. In "été" index 1 gives byte 2, as "é" takes two bytes.
  // An index past the end gives the size of the text, so a short text is kept whole by Truncate.
  std::size_t at = 0;
  for (; at < text.size(); ++at)
    if ((text[at] & 0xC0) != 0x80 && index-- == 0) break;
  return at;
}

// TakeDigits takes so many digits at most, or exactly so many when all are needed.
std::optional<char32_t> TakeDigits(std::string_view& rest, int base, std::size_t most, bool all) {
  char32_t value = 0;
  std::size_t count = 0;
  for (; count < most && count < rest.size(); ++count) {
    const char c = char(rest[count] | 32);
    // 99 is above both bases in use, so any other character ends the number.
    const int digit = c >= '0' && c <= '9' ? c - '0' : c >= 'a' && c <= 'f' ? c - 'a' + 10 : 99;
    if (digit >= base) break;
    value = value * static_cast<char32_t>(base) + static_cast<char32_t>(digit);
  }
  // On failure rest still stands at the digits; it moves after success alone.
  if (count == 0 || (all && count < most)) return std::nullopt;
  rest.remove_prefix(count);
  return value;
}

// TakeEscape gives the character that the escape behind a backslash stands for.
std::optional<char32_t> TakeEscape(std::string_view& rest) {
  if (rest.empty()) return std::nullopt;
  // Octal digits follow the backslash directly, so the first is still in rest: "\101" is 64 + 1 =
  // 65, an "A".
  if (rest[0] >= '0' && rest[0] <= '7') return TakeDigits(rest, 8, 3, false);
  const char32_t c = NextCharacter(rest);
  switch (c) {
    case 'a': return 7;
    case 'b': return 8;
    case 'e': return 27;
    case 'f': return 12;
    case 'n': return 10;
    case 'r': return 13;
    case 't': return 9;
    case 'v': return 11;
    case 'x': return TakeDigits(rest, 16, 2, true);
    case 'u': return TakeDigits(rest, 16, 4, true);
    case 'c': {
      if (rest.empty()) return std::nullopt;
      char32_t control = NextCharacter(rest);
      // "\ca" and "\cA" are the same character, 65 - 64 = 1. The range from "@" to "_" gives 0 to
      // 31.
      if (control >= 'a' && control <= 'z') control -= 32;
      if (control < '@' || control > '_') return std::nullopt;
      return control - '@';
    }
    default: break;
  }
  // Escaped punctuation stands for itself, as "\." does. An ASCII letter, digit or underscore
  // without a meaning above is malformed.
  const bool word = c == '_' || (c < 128 && std::isalnum(int(c)));
  return word ? std::nullopt : std::optional(c);
}

}  // namespace

std::string Unescape(std::string_view text) {
  std::string out;
  for (std::string_view rest = text; !rest.empty();) {
    // Copying byte by byte is enough, since no byte of a longer UTF-8 character equals a
    // backslash.
    if (rest[0] != '\\') {
      out += rest[0];
      rest.remove_prefix(1);
      continue;
    }
    rest.remove_prefix(1);
    auto character = TakeEscape(rest);
    // A character above U+FFFF is written as a pair.
    if (character && *character >= 0xD800 && *character < 0xDC00 && rest.starts_with("\\u")) {
      std::string_view behind = rest.substr(2);
      const auto low = TakeDigits(behind, 16, 4, true);
      if (low && *low >= 0xDC00 && *low < 0xE000) {
        character = 0x10000 + ((*character - 0xD800) << 10) + (*low - 0xDC00);
        rest = behind;
      }
    }
    if (!character) {
      Log::Error("Could not unescape string '" + std::string(text) + "'");
      // What was already resolved is dropped.
      return "???";
    }
    AppendCharacter(out, *character);
  }
  return out;
}

std::string UnescapeName(std::string_view text, std::size_t name_max_length) {
  // Resolving comes first, so the limit counts characters of the result and can't cut an escape in
  // two.
  return Truncate(Unescape(text), name_max_length);
}

std::string Truncate(std::string_view text, std::size_t max_length) {
  return std::string(text.substr(0, Offset(text, max_length)));
}

std::string TruncateStart(std::string_view text, std::size_t max_length) {
  const std::size_t count = CharacterCount(text);
  // Skips the surplus at the front: "abcde" with 2 starts at character 3 and gives "de".
  return std::string(text.substr(count > max_length ? Offset(text, count - max_length) : 0));
}

std::string ReplaceFirst(std::string_view text, std::string_view search, std::string_view replace) {
  std::string out(text);
  // An empty search is found at 0, so replace is put in front.
  if (const auto at = out.find(search); at != out.npos) out.replace(at, search.size(), replace);
  return out;
}

std::string Reverse(std::string_view text) {
  std::string out;
  for (std::size_t end = text.size(); end > 0;) {
    // Steps back to the character's first byte, so its bytes keep their order.
    std::size_t begin = end - 1;
    while (begin > 0 && (text[begin] & 0xC0) == 0x80) --begin;
    out += text.substr(begin, end - begin);
    end = begin;
  }
  return out;
}

std::string Trim(std::string_view text) {
  constexpr std::string_view BLANKS = " \t\r\n";
  const auto first = text.find_first_not_of(BLANKS);
  return first == text.npos ? std::string()
                            : std::string(text.substr(first, text.find_last_not_of(BLANKS) + 1 - first));
}

std::string ReplaceAll(std::string_view text, std::string_view search, std::string_view replace) {
  std::string out(text);
  // An empty text is found everywhere, and the loop below would not end.
  if (search.empty()) return out;
  // The search goes on behind what was put in, so replacing "a" by "aa" ends.
  for (auto at = out.find(search); at != out.npos; at = out.find(search, at + replace.size()))
    out.replace(at, search.size(), replace);
  return out;
}

std::string InSmallLetters(std::string_view text) {
  std::string out(text);
  for (char& letter : out)
    if (letter >= 'A' && letter <= 'Z') letter = char(letter - 'A' + 'a');
  return out;
}

std::string InCapitals(std::string_view text) {
  std::string out(text);
  for (char& letter : out)
    if (letter >= 'a' && letter <= 'z') letter = char(letter - 'a' + 'A');
  return out;
}

bool ContainsAnyOf(std::string_view text, std::initializer_list<std::string_view> texts) {
  // An empty list gives false; an empty text in it is found in any text.
  return std::ranges::any_of(texts, [&](std::string_view one) { return text.find(one) != text.npos; });
}

}  // namespace game
