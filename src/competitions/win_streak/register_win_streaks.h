// The windows of win streaks.
#pragma once

namespace game {

void RegisterWinStreaks();

}  // namespace game
