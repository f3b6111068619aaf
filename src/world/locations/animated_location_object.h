// AnimatedLocationObject is what the game calls to let an object of a location appear, answer a tap or go. It plays
// the ObjectAnimation beside it, or else sends triggers to the animator. The event "ShowVFX" of a clip shows its
// effect.
#pragma once

#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "world/locations/lazy_vfx.h"

namespace engine {
class ParticleSystem;
}

namespace game {

class ObjectAnimation;

class AnimatedLocationObject final : public Component, public AnimationListener {
 public:
  // Destroys an effect when its last particle has gone.
  class ParticleSystemSelfDestroy final : public Component {
   public:
    void Start() override;
    void Update() override;

   private:
    Ref<ParticleSystem> ps;
  };

  static constexpr const char* NAME = "animated_location_object";
  static void Fields(auto& field) {
    field("vfx", &AnimatedLocationObject::vfx);
    field("vfx_idle", &AnimatedLocationObject::vfx_idle);
  }

  void Spawn(bool light_spawn);
  void Hide();
  void Click();
  void Idle();
  void SuppressStartIdle() { need_start_idle = false; }
  void SkipAnimation(int state);  // to the look that its animation ends with, without effects; 0 plays on

  LazyVFX& GetLazyVFX();
  const LayoutAsset* GetVFX() { return GetLazyVFX().Get(); }
  void ShowVFX();
  // A new instance each time, sorted with the parent, that goes by itself.
  static SceneObject& AttachVFX(const LayoutAsset& asset, SceneObject& parent);

  void OnCreated() override { FindParts(); }
  void Start() override;
  void OnEnabled() override;
  void OnDisabled() override;
  void OnAnimationEvent(const std::string& name) override;

  LazyVFX vfx;
  LazyVFX vfx_idle;       // of a light spawn
  bool skip_vfx = false;  // the next effect

 private:
  void FindParts();
  Task<void> ResetAnimator();

  Ref<Animator> animator;
  Ref<ObjectAnimation> object_animation;
  bool idle_spawn = false;
  Routine reset_animator;
  bool need_start_idle = true;
};

}  // namespace game
