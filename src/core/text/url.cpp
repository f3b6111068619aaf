/*
 * Takes addresses apart and builds them again with other queries. Split checks the address and
 * drops its fragment; ParseQueryString cuts the query into pairs and decodes them.
 * RemoveQueryStringByKey filters those pairs and lets ReplaceURIQueryString join them, which
 * encodes the values again.
 */
#include "core/text/url.h"

#include <algorithm>
#include <cctype>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"
#include "engine/base/url_encoding.h"

namespace game {
namespace {

bool SameKey(std::string_view a, std::string_view b) {
  // tolower needs values from 0 to 255, hence the unsigned parameters.
  return std::ranges::equal(a, b, [](unsigned char x, unsigned char y) { return std::tolower(x) == std::tolower(y); });
}

int HexDigit(char c) {
  if (c >= '0' && c <= '9') return c - '0';
  const char low = char(c | 32);
  return low >= 'a' && low <= 'f' ? low - 'a' + 10 : -1;
}

// Both are views into the address given to Split and last no longer than it.
struct Parts {
  std::string_view base, query;
};

Parts Split(std::string_view url) {
  const auto scheme = url.find("://");
  if (scheme == 0 || scheme == url.npos || scheme + 3 == url.size())
    throw Error("not an absolute address: " + std::string(url));
  // The fragment goes first, because a "?" behind "#" starts no query.
  url = url.substr(0, url.find('#'));
  const auto query = url.find('?');
  return {url.substr(0, query), query == url.npos ? std::string_view() : url.substr(query + 1)};
}

}  // namespace

std::string DecodeUrl(std::string_view text) {
  std::string out;
  for (std::size_t i = 0; i < text.size(); ++i) {
    // An escape needs two hex digits behind the "%": "%41" is 4 * 16 + 1 = 65, an "A". A broken
    // one, such as "%4" at the end, is copied as it stands.
    const int high = i + 2 < text.size() && text[i] == '%' ? HexDigit(text[i + 1]) : -1;
    const int low = high >= 0 ? HexDigit(text[i + 2]) : -1;
    if (low >= 0) {
      out += char(high * 16 + low);
      i += 2;
    } else {
      out += text[i] == '+' ? ' ' : text[i];
    }
  }
  return out;
}

QueryPairs ParseQueryString(std::string_view url) {
  std::string_view query = Split(url).query;
  QueryPairs pairs;
  while (!query.empty()) {
    const auto end = query.find('&');
    const std::string_view pair = query.substr(0, end);
    query = end == query.npos ? std::string_view() : query.substr(end + 1);
    if (pair.empty()) continue;
    // The first "=" divides, so "a=b=c" is "a" with "b=c". Decoding comes after cutting, which
    // keeps an encoded "&" or "=" inside its value.
    const auto equals = pair.find('=');
    pairs.emplace_back(DecodeUrl(pair.substr(0, equals)),
                       equals == pair.npos ? "" : DecodeUrl(pair.substr(equals + 1)));
  }
  return pairs;
}

std::string RemoveQueryStringByKey(std::string_view url, std::string_view key) {
  // Split would throw for an empty address.
  if (url.empty()) return {};
  QueryPairs kept = ParseQueryString(url);
  std::erase_if(kept, [key](const auto& pair) { return SameKey(pair.first, key); });
  return ReplaceURIQueryString(url, kept);
}

std::string ReplaceURIQueryString(std::string_view url, const QueryPairs& pairs) {
  std::string out(Split(url).base);
  QueryPairs joined;
  for (const auto& [name, value] : pairs) {
    // The first spelling of a key and its place stay: a=1 and A=2 become one pair "a" with "1,2".
    const auto same =
        std::ranges::find_if(joined, [&name = name](const auto& pair) { return SameKey(pair.first, name); });
    if (same == joined.end())
      joined.emplace_back(name, value);
    else
      same->second += "," + value;
  }
  // Without pairs no "?" is written.
  char separator = '?';
  for (const auto& [name, value] : joined) {
    out += separator + name + "=" + engine::UrlEncode(value);
    separator = '&';
  }
  return out;
}

}  // namespace game
