// These natives tell scripts about the player's belongings.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& InventoryNatives();

}  // namespace game
