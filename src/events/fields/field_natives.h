// Script functions for the windows with merge fields and mahjong.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& EventFieldNatives();

}  // namespace game
