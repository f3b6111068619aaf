// Tests note here which records the game asks its configuration for, by id or by name.
#pragma once

#include <cstdint>
#include <functional>

namespace game {

inline std::function<void(std::int32_t index)> on_record_asked;  // nobody listens in the game

}  // namespace game
