// Tween flies icons, chips and rewards across the screen: ready-made motions of several tweens each.
//
// Points are in the world, durations in seconds of game time. onComplete gets the object, or a reference that is gone
// if it was destroyed on the way. The routines are for the caller to start on a component.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/math.h"
#include "engine/base/task.h"
#include "engine/canvas/scroll_view.h"
#include "engine/scene/scene_object.h"

namespace game {

class Tween {
 public:
  using OnComplete = std::function<void(Ref<SceneObject>)>;

  // PickupLooks is for a copy that flies on a curve, turning and fading. A scale below 0 leaves its size alone.
  struct PickupLooks {
    float scale = -1;
    float rotationZ = 45;
    Vec2 curvature{2, 0};
    float fade_duration_in = 0, fade_duration_out = 0;
  };
  static Task<void> RoutinePickup(Ref<SceneObject> origin, Ref<SceneObject> dst, float duration,
                                  PickupLooks looks = {-1, 45, {2, 2}, 0, 0}, bool hide_origin = true);
  static void Pickup(SceneObject& object, Vec3 dst, float duration, OnComplete onComplete, PickupLooks looks);
  static void Pickup(SceneObject& object, Vec3 dst, float duration = 0.5f, OnComplete onComplete = {}) {
    Pickup(object, dst, duration, std::move(onComplete), {});
  }

  static void PickupM3Marker(SceneObject& object, float duration = 0.5f);
  // PickupChip hops, then flies. When it is interrupted, it jumps to the end of the present phase, and onComplete is
  // not called.
  static Task<void> PickupChip(Ref<SceneObject> object, Vec3 dst, std::function<bool()> is_interrupted_cb,
                               float duration = 0.5f, float scale = 1, float curvature = 2, OnComplete onComplete = {});
  static void SpawnChip(SceneObject& object, Vec3 dst, float duration, Vec3 scale, bool inverse_spawn_direction = false,
                        OnComplete onComplete = {});
  static void SpawnChip(SceneObject& object, Vec3 dst, float duration = 0.5f, float scale = 1,
                        bool inverse_spawn_direction = false, OnComplete onComplete = {}) {
    SpawnChip(object, dst, duration, Vec3::One() * scale, inverse_spawn_direction, std::move(onComplete));
  }
  static void PickupReward(SceneObject& object, Vec3 dst, float curvature, float duration, Vec3 scale,
                           OnComplete onComplete = {});
  static void PickupReward(SceneObject& object, Vec3 dst, float curvature = 2, float duration = 0.5f, float scale = 1,
                           OnComplete onComplete = {}) {
    PickupReward(object, dst, curvature, duration, Vec3::One() * scale, std::move(onComplete));
  }
  static void LinearFlight(SceneObject& object, Vec3 dst, float duration = 0.5f, float scale = 1,
                           OnComplete onComplete = {});
  // KillChip rises, then flies; the chip's size still changes for a while after it has arrived.
  static void KillChip(SceneObject& object, Vec3 dst, float duration, Vec3 scale, OnComplete onComplete = {});
  static void KillChip(SceneObject& object, Vec3 dst, float duration = 0.5f, float scale = 1,
                       OnComplete onComplete = {}) {
    KillChip(object, dst, duration, Vec3::One() * scale, std::move(onComplete));
  }
  static void CollectItem(Ref<SceneObject> object, Vec3 dst, float duration = 0.5f, Vec3 scale = {},
                          OnComplete onComplete = {}, float amplitude = 1);
  // ScrollTo takes a normalised position, 0 to 1 each way.
  static void ScrollTo(ScrollView& scroll_rect, Vec2 pos, float tween_time, std::function<void()> on_complete = {});
};

}  // namespace game
