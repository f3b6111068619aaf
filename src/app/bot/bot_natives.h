// The script functions of the test bot. A wait with a time limit throws when that has passed, which ends the run.
// Those that drive a feature of their own are with that feature.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& BotStateNatives();  // the bot itself, the build, and the player's state
const NativeList& BotInputNatives();  // waits for windows, and taps on them

}  // namespace game
