// Script functions, for lessons above all, that steer what the player can do with windows.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& ControlNatives();  // buttons, the back key, the input lock, and which window lies on which
const NativeList& DragNatives();     // dragging, dropping and scrolling

}  // namespace game
