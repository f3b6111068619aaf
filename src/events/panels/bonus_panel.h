// BonusPanel shows, when all main rewards of an event are won, the way through those that come again and again.
#pragma once

#include <cstdint>
#include <vector>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/scene_object.h"
#include "ui/place.h"

namespace game {

class GvntProgress;
class LinearSmoothProgressBar;

class BonusPanel {
 public:
  BonusPanel(Place root, GvntProgress& gvnt_progress);

  Task<void> UpdateProgressAnim();  // when another reward has arrived

 private:
  float ShareOf(std::int32_t progress) const;
  static Task<void> ShowEarned(Ref<LinearSmoothProgressBar> bar, float share, Ref<Animator> tag);

  GvntProgress& gvnt_progress;
  Ref<LinearSmoothProgressBar> progress_bar;
  std::vector<Ref<Animator>> earned_tags;
};

}  // namespace game
