// SignInStatus tells how a sign-in, or a request to a social network, has ended.
#pragma once

#include <cstdint>

namespace game {

enum class SignInStatus : std::int32_t { Success = 0, Error = 1, Cancelled = 2 };

}  // namespace game
