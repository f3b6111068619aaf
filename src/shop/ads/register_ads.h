// Names the windows of advertisements.
#pragma once

namespace game {

void RegisterAds();

}  // namespace game
