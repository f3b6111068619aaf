// What an action that must fail says.
#pragma once

#include <functional>
#include <string>

#include "engine/base/error.h"

namespace game {

inline std::string ErrorOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const engine::Error& error) {
    return error.what();
  }
  return "no error";
}

}  // namespace game
