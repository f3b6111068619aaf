// The windows of rewards that come by themselves.
#pragma once

namespace game {

void RegisterRewards();

}  // namespace game
