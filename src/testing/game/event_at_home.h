// A state in which a live event of the sample game has just begun, and the player knows how it goes.
#pragma once

#include "events/gvnt_hub.h"
#include "testing/game/played_game.h"

namespace game {

// WithEvent starts a state that its caller completes. The lead that is added must begin with MeetEvent.
GameState WithEvent(EnumGvntType type, std::string name = {}, std::string about = {});
GvntBase& MeetEvent(PlayedGame& game, EnumGvntType type);
void OpenEvent(GvntBase& event);  // as its icon in the HUD does

}  // namespace game
