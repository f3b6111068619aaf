// AttentionHelper makes a button pulse when the player doesn't know how to go on.
#pragma once

#include "common/object_tree.h"
#include "engine/base/engine_ns.h"
#include "engine/motion/animator.h"

namespace game {

class AttentionHelper {
 public:
  static constexpr NameHash AnimStateAttraction{"Attraction"}, AnimStateNormal{"Normal"};

  // Without an animator IsActive is false, and Help and Reset do nothing, so a button may lack
  // one.
  AttentionHelper() = default;
  explicit AttentionHelper(SceneObject& target, NameHash attraction = AnimStateAttraction)
      : animator(target.Get<Animator>()), anim_state_attraction(attraction) {}

  bool IsActive() const { return animator && animator->IsIn(anim_state_attraction); }
  void Help() const {
    // A pulse that already runs is not triggered again, and neither is one on a hidden object.
    if (animator && !IsActive() && animator->Owner().IsActive()) animator->SetTrigger(anim_state_attraction);
  }
  void Reset() const {
    // The way back is AnimStateNormal, whichever state the constructor was given for the
    // attraction.
    if (IsActive() && animator->Owner().IsActive()) animator->SetTrigger(AnimStateNormal);
  }

 private:
  Ref<Animator> animator;
  NameHash anim_state_attraction;
};

}  // namespace game
