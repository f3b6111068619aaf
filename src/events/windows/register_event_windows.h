#pragma once

namespace game {

void RegisterEventWindows();  // of live events

}  // namespace game
