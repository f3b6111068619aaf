// GiftTooltips are the bubbles that say what the gifts of a window hold, one for each. A tap anywhere hides them.
#pragma once

#include <string>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class GiftTooltips {
 public:
  // Add makes another bubble, which a tap on the gift opens. The first of a template is the template itself.
  Place Add(SceneObject& tpl, Place gift);
  void Add(SceneObject& tpl, Place gift, const SettledItems& rewards, const std::string& title = {});
  void Clear() { tooltips.clear(); }

  static SettledItems Unpacked(const SettledItems& rewards);  // a box of boosters is told by what may be in it

 private:
  std::vector<Ref<SceneObject>> tooltips;
};

}  // namespace game
