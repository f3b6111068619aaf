// Base64 as in RFC 4648, with its padding and without line breaks.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

std::string ToBase64(std::string_view bytes);

// FromBase64 ignores white space in the text, and gives nothing for any other text that is not Base64.
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace game
