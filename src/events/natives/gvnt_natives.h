// Script functions that ask and steer live events, and those for the festival's places.
#pragma once

#include "script/binding/native.h"

namespace game {

const NativeList& GvntNatives();      // how an event stands, and its windows' classes
const NativeList& GvntUINatives();    // opens windows of the event that runs
const NativeList& FestivalNatives();  // the festival zones, and the HUD over them

}  // namespace game
