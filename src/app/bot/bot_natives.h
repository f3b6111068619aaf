// The script functions of the test bot. A wait with a time limit throws when the limit has passed, which ends the run.
// Functions that drive a single feature are with that feature.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& BotStateNatives();  // the bot itself, the build, and the player's state
const NativeList& BotInputNatives();  // waits for windows, and taps on them

}  // namespace game
