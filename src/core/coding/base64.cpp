/*
 * Turns bytes into Base64 text and back, matching three bytes with four characters. The decoder
 * gathers six bits per digit and empties its group at every fourth.
 */
#include "core/coding/base64.h"

#include <cstdint>

namespace game {
namespace {

constexpr std::string_view alphabet = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

int Digit(char c) {
  if (c >= 'A' && c <= 'Z') return c - 'A';
  if (c >= 'a' && c <= 'z') return c - 'a' + 26;
  if (c >= '0' && c <= '9') return c - '0' + 52;
  return c == '+' ? 62 : c == '/' ? 63 : -1;
}

}  // namespace

std::string ToBase64(std::string_view bytes) {
  std::string text;
  text.reserve((bytes.size() + 2) / 3 * 4);
  for (std::size_t at = 0; at < bytes.size(); at += 3) {
    const std::size_t count = bytes.size() - at;
    const auto byte = [&](std::size_t i) { return i < count ? std::uint32_t(std::uint8_t(bytes[at + i])) : 0; };
    // Bytes past the end count as zero: the lone byte "f" (0x66) gives 0x660000, whose upper
    // digits 25 and 32 are "Zg".
    const std::uint32_t three = byte(0) << 16 | byte(1) << 8 | byte(2);
    text += alphabet[three >> 18];
    text += alphabet[three >> 12 & 63];
    text += count > 1 ? alphabet[three >> 6 & 63] : '=';
    text += count > 2 ? alphabet[three & 63] : '=';
  }
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string bytes;
  bytes.reserve(text.size() / 4 * 3);
  std::uint32_t bits = 0;
  int digits = 0, padding = 0;  // of the current group of four
  for (const char c : text) {
    if (c == ' ' || c == '\t' || c == '\r' || c == '\n') continue;
    const int value = Digit(c);
    // Padding may only take the third and fourth place. It is not reset after its group, so that
    // anything but white space behind a padded group is refused.
    if (c == '=' && digits >= 2)
      ++padding;
    else if (value < 0 || padding > 0)
      return std::nullopt;
    bits = bits << 6 | std::uint32_t(value < 0 ? 0 : value);
    if (++digits < 4) continue;
    // One "=" leaves two bytes of the group, and two leave one.
    for (int i = 0; i < 3 - padding; ++i) bytes += char(bits >> (16 - 8 * i));
    bits = 0;
    digits = 0;
  }
  if (digits > 0) return std::nullopt;
  return bytes;
}

}  // namespace game
