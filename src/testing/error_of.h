// ErrorOf returns the text of the error that an action must fail with.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/error.h"

namespace game {

inline std::string ErrorOf(const std::function<void()>& action) {
  try {
    action();
  } catch (const Error& error) {
    return error.what();
  }
  return "no error";
}

}  // namespace game
