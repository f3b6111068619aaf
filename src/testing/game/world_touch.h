// A finger on things in the world. The camera is brought to them first.
#pragma once

#include <string>

#include "testing/game/played_game.h"

namespace game {

std::string HallPath(const std::string& name);  // of a thing in the hall

Vec2 WorldTouchPoint(PlayedGame& game, const std::string& path);  // on the screen, as the camera stands now
Vec2 LookAt(PlayedGame& game, const std::string& path);           // the same, once it stands before it
void HoldOn(PlayedGame& game, const std::string& path);           // until the ring is full

}  // namespace game
