// Waits until the pictures of a location have come, as one sprite of it shows, but not for ever.
#pragma once

#include "engine/base/task.h"
#include "engine/drawing/sprite.h"
#include "world/scene/world_scene.h"

namespace game {

class WorldScene::AtlasBindingAwaiter {
 public:
  static constexpr float ESTIMATED_DURATION_SEC = 5;
  static constexpr float MAX_DURATION_SEC = 15;

  Task<void> AwaitEssential(Ref<Location> location);
  float GetProgress() const;
  float GetRunningTime() const;

 private:
  bool EssentialsArePending() const;

  bool done = false;
  double start_time = 0;  // real time; 0: it never began
  Ref<Sprite> reference_sprite;
};

}  // namespace game
