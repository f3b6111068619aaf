// SocialPlayerManager fetches how other players are shown: name, avatar, frame and social id.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "records/net/social_calls.h"

namespace game {

struct SocialPlayerManager {
  // GetSocialPlayers gives none when the call fails, and made-up players while the social network is a mock.
  static Task<std::vector<SocialPlayer>> GetSocialPlayers(std::vector<std::uint32_t> ids);
  static Task<std::optional<SocialPlayer>> GetSocialPlayer(std::uint32_t id);
};

}  // namespace game
