// Tests and visits use these functions for windows that offer advertisements.
#pragma once

#include "records/shop/ads_enums.h"

namespace game {

class PlayedGame;
struct ConfRewardedAdsSettings;

ConfRewardedAdsSettings& AdsSettings();         // of the running game, to change
void OpenVideos(EnumAdPlacement placement);     // whatever the player's level
void EndVideo(PlayedGame& game, bool watched);  // the one that is about to begin

}  // namespace game
