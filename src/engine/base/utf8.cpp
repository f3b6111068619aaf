/*
 * Reads and writes UTF-8 by way of two functions: Decode takes one character off the front of a
 * view, and AppendCharacter writes one. Checking stops at the first bad bytes, while the other
 * readers put REPLACEMENT_CHARACTER in their place and go on. Each read takes at least one byte,
 * so the loops end on any input.
 */
#include "engine/base/utf8.h"

#include <cstdint>
#include <cstring>

namespace engine {
namespace {

// AsciiPrefix gives the length of the plain ASCII at the start, in whole steps of eight bytes while it lasts.
std::size_t AsciiPrefix(std::string_view text) {
  std::size_t at = 0;
  for (std::uint64_t eight; at + 8 <= text.size(); at += 8) {
    std::memcpy(&eight, text.data() + at, 8);
    // A byte outside ASCII has its top bit set, so one test covers all eight.
    if (eight & 0x8080808080808080) return at;
  }
  while (at < text.size() && std::uint8_t(text[at]) < 0x80) ++at;
  return at;
}

// Decode reads one character. It answers false when the bytes are none, and then takes the longest start of a valid one
// from them.
bool Decode(std::string_view& text, char32_t& character) {
  // The text must not be empty.
  const std::uint8_t head = text[0];
  text.remove_prefix(1);
  if (head < 0x80) return character = head, true;
  // 0x80 to 0xBF only continue a character, 0xC0 and 0xC1 could only begin overlong forms, and
  // from 0xF5 on the value would be too large.
  const int more = head >= 0xC2 && head < 0xE0   ? 1
                   : head >= 0xE0 && head < 0xF0 ? 2
                   : head >= 0xF0 && head < 0xF5 ? 3
                                                 : 0;
  if (more == 0) return false;
  // Keeps the head's own bits: five, four or three of them. E2 82 AC gives 2, then 0x82, then
  // 0x20AC.
  character = head & (0x3F >> more);
  // Overlong forms, surrogates and characters above U+10FFFF show in the second byte.
  std::uint8_t low = head == 0xE0 ? 0xA0 : head == 0xF0 ? 0x90 : 0x80;
  std::uint8_t high = head == 0xED ? 0x9F : head == 0xF4 ? 0x8F : 0xBF;
  for (int i = 0; i < more; ++i, low = 0x80, high = 0xBF) {
    // At the end of the text 0 stands in, which is below every lower bound, so a character cut
    // short is refused.
    const std::uint8_t byte = text.empty() ? 0 : text[0];
    // The byte that does not fit stays in the text and begins the next character: E2 82 41 gives
    // one replacement and then "A".
    if (byte < low || byte > high) return false;
    character = character << 6 | (byte & 0x3F);
    text.remove_prefix(1);
  }
  return true;
}

}  // namespace

bool IsValidUtf8(std::string_view text) {
  char32_t character;
  while (true) {
    text.remove_prefix(AsciiPrefix(text));
    if (text.empty()) return true;
    if (!Decode(text, character)) return false;
  }
}

std::string RepairedUtf8(std::string_view text) {
  std::string repaired;
  repaired.reserve(text.size() + 8);
  while (!text.empty()) AppendCharacter(repaired, NextCharacter(text));
  return repaired;
}

char32_t NextCharacter(std::string_view& text) {
  char32_t character;
  return Decode(text, character) ? character : REPLACEMENT_CHARACTER;
}

// `at` must lie before the end of the text, and moves to the start of the next character.
char32_t NextCharacter(std::string_view text, std::size_t& at) {
  std::string_view rest = text.substr(at);
  const char32_t character = NextCharacter(rest);
  at = text.size() - rest.size();
  return character;
}

// Steps back over continuation bytes, which begin with the bits 10. In 61 E2 82 AC it goes from 4
// to 1, and 0 stays 0.
std::size_t PreviousCharacter(std::string_view text, std::size_t at) {
  if (at > 0) --at;
  while (at > 0 && (std::uint8_t(text[at]) & 0xC0) == 0x80) --at;
  return at;
}

void AppendCharacter(std::string& text, char32_t character) {
  // Writes six bits as a continuation byte. 0xE9 becomes C3 from its upper bits and A9 from this.
  const auto tail = [&](int shift) { text += char(0x80 | (character >> shift & 0x3F)); };
  if (character < 0x80) {
    text += char(character);
  } else if (character < 0x800) {
    text += char(0xC0 | character >> 6);
    tail(0);
  } else if (character < 0x10000) {
    text += char(0xE0 | character >> 12);
    tail(6);
    tail(0);
  } else {
    text += char(0xF0 | character >> 18);
    tail(12);
    tail(6);
    tail(0);
  }
}

std::u32string ToUtf32(std::string_view text) {
  std::u32string wide;
  // No character takes less than one byte, so this is always enough.
  wide.reserve(text.size());
  while (!text.empty()) wide += NextCharacter(text);
  return wide;
}

std::string ToUtf8(std::u32string_view text) {
  std::string narrow;
  narrow.reserve(text.size());
  for (const char32_t character : text) AppendCharacter(narrow, character);
  return narrow;
}

}  // namespace engine
