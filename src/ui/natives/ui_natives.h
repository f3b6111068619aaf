// Script functions for the flights of coins. The scene's natives come first.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& UINatives();

}  // namespace game
