// The bubble that says what the boxes on the way hold. A tap on a box fills it and puts it there.
#pragma once

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "ui/place.h"

namespace game {

class MesaRewardTooltip {
 public:
  void Init(Place its_bubble);
  void Bind(Place box, const SettledItems& rewards) const;  // a box without rewards says nothing
  void Show(Place box, const SettledItems& rewards) const;

 private:
  Place bubble;
};

}  // namespace game
