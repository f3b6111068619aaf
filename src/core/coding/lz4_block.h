// The block format of LZ4, without a frame around it.
#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/engine_ns.h"

namespace game {

std::string ToLz4(std::string_view bytes);

// FromLz4 gives nothing for a broken block. It decodes in one go when the expected size is right; a wrong one costs
// time only.
std::optional<std::string> FromLz4(std::string_view block, std::size_t expected_size = 0);

}  // namespace game
