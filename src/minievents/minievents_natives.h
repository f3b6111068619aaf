// Script functions for mini-events. The scene's natives come first.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& MiniEventNatives();

}  // namespace game
