// Bytes written as hexadecimal pairs, for tests.
#pragma once

#include <cstdio>
#include <string>
#include <string_view>

namespace game {

inline std::string Hex(std::string_view bytes) {
  std::string text;
  char pair[4];
  for (const char byte : bytes) {
    // Without the cast a byte such as 0x80 could be negative and print as FFFFFF80.
    std::snprintf(pair, sizeof pair, "%02X", static_cast<unsigned char>(byte));
    text += (text.empty() ? "" : " ") + std::string(pair);
  }
  return text;
}

inline std::string FromHex(std::string_view text) {
  std::string bytes;
  // Steps over two digits and one separator, whatever character that is.
  for (std::size_t at = 0; at < text.size(); at += 3)
    bytes += char(std::stoi(std::string(text.substr(at, 2)), nullptr, 16));
  return bytes;
}

}  // namespace game
