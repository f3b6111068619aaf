// MilestoneBar is an event's progress with the gifts that wait along it. A gift that the player sees for the first time
// pops up in its turn; one that is claimed is gone.
#pragma once

#include <cstdint>
#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "ui/motion/ui_anim_helper.h"
#include "ui/place.h"

namespace game {

class GvntBase;
class GvntProgress;
class LinearSmoothProgressBar;
class UIWindowBase;

class MilestoneBar {
 public:
  using OnGift = std::function<void(std::int32_t index, SceneObject& icon)>;  // for each that waits

  // Setup starts at what the player was last shown. The object has "progressbar/progressbar" and the icons, "icon_01"
  // and on.
  void Setup(UIWindowBase& window, SceneObject& root, GvntProgress& progress, const OnGift& on_gift = {});
  bool HasNewProgress() const;

  // The steps that show the progress up to the next gift; the last one notes that it was seen.
  std::vector<UIAnimHelper::Clip> ShowNewProgress();
  bool ReachesGift() const;
  SceneObject& IconOf(std::int32_t index) const;

 private:
  void PlaceIcon(UIWindowBase& window, SceneObject& icon, std::int32_t index);
  static Task<void> OpenIcon(Ref<SceneObject> icon, float delay);

  GvntProgress* progress = nullptr;
  Place root;
  Ref<LinearSmoothProgressBar> bar;
};

}  // namespace game
