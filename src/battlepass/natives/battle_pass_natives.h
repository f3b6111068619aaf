// Script functions for the battle pass: its windows, the running season, and the decor of the backyard.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& BattlePassNatives();
const NativeList& BackyardDecorNatives();
const NativeList& BattlePassBotNatives();

}  // namespace game
