// The localised texts of records: a single text and a list beside it (a plural list, or a format with its arguments).
#pragma once

#include <limits>
#include <string>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

std::string LocalisedText(const std::string& text, const std::vector<std::string>& list,
                          double count = std::numeric_limits<double>::quiet_NaN());

}  // namespace game
