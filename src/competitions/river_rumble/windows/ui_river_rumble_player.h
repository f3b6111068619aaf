// UIRiverRumblePlayer is the picture of one participant, which can jump.
#pragma once

#include <functional>

#include "engine/base/engine_ns.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "records/competitions/river_rumble.h"

namespace game {

class UIRiverRumblePlayer final : public Component {
 public:
  static constexpr const char* NAME = "river_rumble_player";
  static void Fields(auto& field) {
    field("avatar", &UIRiverRumblePlayer::avatar);
    field("animator", &UIRiverRumblePlayer::animator);
    field("scale_min", &UIRiverRumblePlayer::scale_min);
    field("scale_step", &UIRiverRumblePlayer::scale_step);
    field("scale_step_count", &UIRiverRumblePlayer::scale_step_count);
  }

  void Init(const RiverRumbleParticipant& player);
  void RandomizeScale();
  void PlayAnimationMove(bool good);  // onto a lily, or else into the water
  // Returns at once and moves over the following frames. The target is in the parent's local
  // coordinates, and on_arrival may be empty.
  void Move(Vec3 target, float duration, float delay, std::function<void()> on_arrival);

  void Rebind(const CloneMap& copy) override;

  // Either reference may be empty: without an avatar Init draws nothing, and without an animator
  // the picture still moves but plays no jump.
  Ref<SceneObject> avatar;
  Ref<Animator> animator;
  // The scale is scale_min plus one to scale_step_count steps, so scale_min itself is not reached:
  // the defaults give 0.85, 0.9 or 0.95.
  float scale_min = 0.8f;
  float scale_step = 0.05f;
  int scale_step_count = 3;

 private:
  Task<void> MoveTo(Vec3 target, float duration, float delay, std::function<void()> on_arrival);
};

}  // namespace game
