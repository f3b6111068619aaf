// What scripts know of the world's objects.
#pragma once

#include "script/native.h"

namespace game {

const NativeList& WorldNatives();

}  // namespace game
