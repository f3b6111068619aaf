// The jigsaw's progress in the bubble that warns players who give up a level: a bar that shrinks towards the last
// milestone.
#pragma once

#include "engine/base/engine_ns.h"
#include "ui/place.h"

namespace game {

class MesaGameplayM3WinStreak;

struct FailedBubbleProgress {
  static void Show(Place bubble, const MesaGameplayM3WinStreak& gameplay, int box);
};

}  // namespace game
