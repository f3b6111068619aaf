// BonusTooltip says what a gift on an event's card holds. Decor has a bubble with its name, other things a plain one. A
// tap anywhere closes it.
#pragma once

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class BonusTooltip {
 public:
  // Templates of the window, of which the first may be missing. Clones of them are shown.
  BonusTooltip(Component& host, SceneObject* plain, SceneObject& with_text)
      : host(host), plain(plain), with_text(&with_text) {}

  void Show(Vec3 position, const SettledItems& items);
  void ShowAbove(const SceneObject& icon, const SettledItems& items);
  void Hide();

 private:
  static Task<void> HideDelayed(Ref<SceneObject> tooltip);

  Component& host;
  Ref<SceneObject> plain, with_text;
  Place shown;
};

}  // namespace game
