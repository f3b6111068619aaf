// PendingTap is one press on something that can be replaced. If it lasts, a ring fills up at the finger.
#pragma once

#include <functional>
#include <memory>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/scene/scene_object.h"
#include "records/world/characters_enums.h"

namespace game {

class PendingTap {
 public:
  // The first hears that the ring has gone, and whether it was full; the second of a release before it came.
  using CompleteCallback = std::function<void(SceneObject& pressed, bool complete)>;
  using TapCallback = std::function<void(SceneObject& pressed)>;

  PendingTap(SceneObject& go, SceneObject* tapped_object, float delay_sec)
      : go(&go), tapped_object(tapped_object), delay_sec(delay_sec) {}

  static Task<void> Process(std::shared_ptr<PendingTap> self, CompleteCallback complete_cb, TapCallback tap_cb);
  void Cancel(EnumTap by);
  static bool IsIndicatorShown();  // or on its way

  const Ref<SceneObject> go;

 private:
  void PlayClick() const;

  const Ref<SceneObject> tapped_object;  // what the finger has met of it
  const float delay_sec;
  bool cancelled = false;
  EnumTap tap = EnumTap::DOWN;  // that cancelled it
  bool is_click = false;        // its object has answered the press already
};

}  // namespace game
