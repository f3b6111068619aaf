// The bubble that says what the boxes on the way hold. A tap on a box fills it and puts it there.
#pragma once

#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class UIWindowBase;

class MesaRewardTooltip {
 public:
  void Init(UIWindowBase& host, SceneObject& tooltip);
  void Bind(Place box, const SettledItems& rewards);  // a box without rewards says nothing
  void Show(Place box, const SettledItems& rewards);
  void Hide();

 private:
  Ref<UIWindowBase> host;
  Place tooltip;
  Routine hiding;
};

}  // namespace game
