// The windows of merge and mahjong events.
#pragma once

namespace game {

void RegisterEventFields();

}  // namespace game
