/*
 * Decodes, steps back through and encodes UTF-8 held in plain strings, with byte offsets as
 * positions.
 */
#include "engine/utf8.h"

#include <cstdint>

namespace engine {

// The caller must make sure that at is inside the text. At least one byte is consumed, so a
// reading loop always advances.
char32_t NextCharacter(std::string_view text, std::size_t& at) {
  const auto first = std::uint8_t(text[at++]);
  if (first < 0x80) return first;
  const int more = first >= 0xf0 ? 3 : first >= 0xe0 ? 2 : 1;
  if (first < 0xc2 || first > 0xf4) return 0xfffd;
  // The mask keeps the payload bits of the first byte: with two more bytes it is 0x0f, so 0xe2
  // gives 2.
  char32_t character = first & (0x3fu >> more);
  for (int i = 0; i < more; ++i) {
    // The offending byte is not consumed; the next call starts with it.
    if (at >= text.size() || (std::uint8_t(text[at]) & 0xc0) != 0x80) return 0xfffd;
    character = character << 6 | (std::uint8_t(text[at++]) & 0x3f);
  }
  const bool is_too_long = (more == 2 && character < 0x800) || (more == 3 && character < 0x10000);
  const bool is_half = character >= 0xd800 && character < 0xe000;
  return is_too_long || is_half || character > 0x10ffff ? 0xfffd : character;
}

std::size_t PreviousCharacter(std::string_view text, std::size_t at) {
  if (at > 0) --at;
  while (at > 0 && (std::uint8_t(text[at]) & 0xc0) == 0x80) --at;
  return at;
}

void AppendCharacter(std::string& text, char32_t c) {
  const auto tail = [&](int shift) { text += char(0x80 | (c >> shift & 0x3f)); };
  if (c < 0x80) {
    text += char(c);
  } else if (c < 0x800) {
    text += char(0xc0 | c >> 6);
    tail(0);
  } else if (c < 0x10000) {
    text += char(0xe0 | c >> 12);
    tail(6);
    tail(0);
  } else {
    text += char(0xf0 | c >> 18);
    tail(12);
    tail(6);
    tail(0);
  }
}

}  // namespace engine
