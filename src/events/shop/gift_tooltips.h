// GiftTooltips are the bubbles that say what the gifts of a window hold, one for each. A tap anywhere hides them.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "common/settled_items.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class UIWidgetBase;

class GiftTooltips {
 public:
  explicit GiftTooltips(UIWidgetBase& window) : window(&window) {}

  // Add makes another bubble, which a tap on the gift opens. The first of a template is the template itself.
  Place Add(SceneObject& tpl, Place gift);
  void Add(SceneObject& tpl, Place gift, const SettledItems& rewards, const std::string& title = {});
  void Clear() { tooltips.clear(); }
  void Hide();

 private:
  void ShowAt(SceneObject& tooltip, const SceneObject& gift);
  static Task<void> HideLater(std::vector<Ref<SceneObject>> closing);

  Ref<UIWidgetBase> window;
  std::vector<Ref<SceneObject>> tooltips;
};

}  // namespace game
