// Scenes::Work is what the frame works through. Only the scene's own sources include this.
#pragma once

#include <array>
#include <optional>
#include <vector>

#include "engine/base/task.h"
#include "engine/motion/tween.h"
#include "engine/scene/scene.h"

namespace engine {

struct Scenes::Work {
  struct StepList {
    std::vector<Component*> components;
    bool in_order = true;
  };

  std::optional<Tasks> tasks{std::in_place};
  Tweens tweens;
  std::array<StepList, 7> steps;  // by the bits of FrameStep
  std::vector<Component*> starts, starting;
  std::vector<SceneObject*> left_objects;
  std::vector<Component*> left_components;
  std::vector<Scene*> left_scenes;
  std::vector<SceneObject*> walk;  // stack of the objects that activation passes through
  std::int64_t last_order = 0;
  double time = 0, unscaled_time = 0, fixed_time = 0;

  void Enlist(Component& component);
  void Run(FrameStep step, void (Component::*hook)(), const char* name);
};

}  // namespace engine
