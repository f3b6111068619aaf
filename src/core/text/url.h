// Addresses and their query strings.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace game {

using QueryPairs = std::vector<std::pair<std::string, std::string>>;

std::string DecodeUrl(std::string_view text);  // the way back from engine::UrlEncode

QueryPairs ParseQueryString(std::string_view url);  // decoded; throws for what is no absolute address

// RemoveQueryStringByKey gives the address without the pairs of this key, whatever its case, and without its fragment.
// An empty address stays; one that is no absolute address throws.
std::string RemoveQueryStringByKey(std::string_view url, std::string_view key);
// ReplaceURIQueryString gives scheme, authority and path with these pairs instead of the query. Values of one key are
// joined by ",".
std::string ReplaceURIQueryString(std::string_view url, const QueryPairs& pairs);

}  // namespace game
