// RatingRequest asks the servers for a race's table.
#pragma once

#include <functional>

namespace game {

struct RatingRequest {
  std::function<void()> on_loaded = {}, on_error = {};
  bool shows_spinner = false;
};

}  // namespace game
