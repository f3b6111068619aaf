// The windows of rainbow rushes, by their names.
#pragma once

namespace game {

void RegisterRainbowRush();

}  // namespace game
