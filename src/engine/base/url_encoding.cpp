/*
 * Writes texts byte by byte in form encoding and joins encoded names and values into one line.
 */
#include "engine/base/url_encoding.h"

namespace engine {
namespace {

bool IsPlain(char c) {
  return (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z') || (c >= '0' && c <= '9') ||
         std::string_view("-_.!*()").find(c) != std::string_view::npos;
}

}  // namespace

std::string UrlEncode(std::string_view text) {
  constexpr char HEX[] = "0123456789ABCDEF";
  std::string out;
  for (const char c : text) {
    // A negative char would give an index outside HEX. The byte 0xC3 becomes "%C3".
    const auto byte = static_cast<unsigned char>(c);
    if (IsPlain(c))
      out += c;
    else if (c == ' ')
      out += '+';
    else
      (out += '%') += {HEX[byte >> 4], HEX[byte & 15]};
  }
  return out;
}

// The fields ("a b", "1") and ("c", "&") give "a+b=1&c=%26"; no fields give an empty text.
std::string UrlEncodeForm(const std::vector<std::pair<std::string, std::string>>& fields) {
  std::string out;
  for (const auto& [name, value] : fields) {
    if (!out.empty()) out += '&';
    out += UrlEncode(name) + "=" + UrlEncode(value);
  }
  return out;
}

}  // namespace engine
