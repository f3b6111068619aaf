// Scripts ask with these functions about the program as a whole: its configuration, its save, the device, and the
// splash screen.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& RootNatives();

}  // namespace game
