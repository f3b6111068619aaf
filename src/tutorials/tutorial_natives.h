// The script functions of tutorials: who knows what, the speech bubble, and what it points at. Functions that need a
// board are with the board's window.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& TutorialNatives();
const NativeList& TutorialHouseNatives();  // those that act on the house

}  // namespace game
