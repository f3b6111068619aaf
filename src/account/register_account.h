// The windows of the player's account, profile and settings.
#pragma once

namespace game {

void RegisterAccount();

}  // namespace game
