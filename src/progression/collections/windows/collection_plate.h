// The plate of one collection in the collections' window: its look, and what its state lets the player do.
#pragma once

#include "engine/base/engine_ns.h"
#include "ui/place.h"

namespace game {

class Collection;

void DrawCollectionPlate(Place plate, const Collection& collection, bool lacks_content);

}  // namespace game
