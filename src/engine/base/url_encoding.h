// These functions write texts as they stand in addresses and forms.
#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

std::string UrlEncode(std::string_view text);  // form encoding: a space becomes "+"
std::string UrlEncodeForm(const std::vector<std::pair<std::string, std::string>>& fields);

}  // namespace engine
