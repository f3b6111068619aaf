/*
 * Plays the spawn, destroy, click and idle animations of an object and shows the effect that a
 * clip asks for by event. Each call prefers ObjectAnimation and falls back to triggers of the
 * animator, except Idle, which has no trigger. need_start_idle decides whether Start and OnEnabled
 * may go to idle, and skip_vfx holds back an effect while an animation is being skipped.
 */
#include "world/locations/animated_location_object.h"

#include "common/object_tree.h"
#include "engine/drawing/particle_system.h"
#include "world/locations/object_animation.h"
#include "world/rendering/iso.h"

namespace game {

void AnimatedLocationObject::ParticleSystemSelfDestroy::Start() {
  ps = &GetChild<ParticleSystem>(Owner());
  ps->Play();
}

void AnimatedLocationObject::ParticleSystemSelfDestroy::Update() {
  if (!ps || !ps->IsAlive()) Owner().Destroy();
}

void AnimatedLocationObject::FindParts() {
  animator = Owner().Get<Animator>();
  if (animator) animator->culling = Culling::OnlySeen;
  object_animation = Owner().Get<ObjectAnimation>();
}

// Start doesn't cut short an animation for which the object was shown for the first time.
void AnimatedLocationObject::Start() {
  if (need_start_idle) Idle();
}

void AnimatedLocationObject::OnEnabled() {
  // An ObjectAnimation that is still playing is left alone; only one at rest is put back to idle.
  if (need_start_idle && object_animation && object_animation->IsAtRest()) Idle();
}

void AnimatedLocationObject::OnDisabled() {
  need_start_idle = true;
  skip_vfx = false;  // the routine that would clear it ends here
}

void AnimatedLocationObject::Spawn(bool light_spawn) {
  Owner().SetActive(true);
  // Cleared after SetActive, whose OnEnabled may still go to idle; the spawn then plays over that.
  // A Start that comes later finds the flag cleared and doesn't cut the spawn short.
  need_start_idle = false;
  if (!animator) return;
  idle_spawn = light_spawn;
  if (object_animation)
    object_animation->PlaySpawn();
  else
    animator->SetTrigger("spawn");
}

void AnimatedLocationObject::Hide() {
  need_start_idle = false;
  if (!animator) return;
  if (object_animation)
    object_animation->PlayDestroy();
  else
    animator->SetTrigger("destroy");
}

void AnimatedLocationObject::Click() {
  need_start_idle = false;
  if (object_animation)
    object_animation->PlayClick();
  else if (animator)
    animator->SetTrigger("click");
}

void AnimatedLocationObject::Idle() {
  if (object_animation) object_animation->PlayIdle();
}

// Goes to idle, then lets ResetAnimator push the animator ahead at the end of the frame. State 0
// only restores the culling. An inactive object gets no routine, since its routines end when it is
// disabled.
void AnimatedLocationObject::SkipAnimation(int state) {
  if (!animator) FindParts();
  if (state != 0) Idle();
  if (!animator) return;
  animator->culling = Culling::OnlySeen;
  if (state == 0 || !Owner().IsActive()) return;
  skip_vfx = true;
  // An animator out of view must advance as well, until ResetAnimator sets the culling back.
  animator->culling = Culling::Always;
  // An earlier run would otherwise clear skip_vfx and the culling in the midst of the new one.
  reset_animator.Stop();
  reset_animator = StartRoutine(ResetAnimator());
}

Task<void> AnimatedLocationObject::ResetAnimator() {
  co_await engine::EndOfFrame{};
  // One big step instead of many frames. skip_vfx is still set here, so an effect that the step
  // sets off is held back; it is cleared right after, in case no event came to use it up.
  animator->Advance(1000);
  skip_vfx = false;
  co_await engine::EndOfFrame{};
  animator->culling = Culling::OnlySeen;
}

LazyVFX& AnimatedLocationObject::GetLazyVFX() {
  // An effect of the ObjectAnimation goes before both fields. Without one, a light spawn takes
  // vfx_idle if that is set, and vfx otherwise.
  if (object_animation && object_animation->HaveVFX()) return *object_animation->GetVFX();
  return idle_spawn && vfx_idle.IsSet() ? vfx_idle : vfx;
}

void AnimatedLocationObject::OnAnimationEvent(const std::string& name) {
  if (name == "ShowVFX") ShowVFX();
}

void AnimatedLocationObject::ShowVFX() {
  // The flag is used up by the effect that it holds back, so it covers one effect and not a
  // series.
  if (std::exchange(skip_vfx, false)) return;
  const LayoutAsset* effect = GetVFX();
  if (!effect) return;
  AttachVFX(*effect, Owner());
  // The light variant serves for one effect; later ones use vfx until the next light spawn.
  idle_spawn = false;
}

SceneObject& AnimatedLocationObject::AttachVFX(const LayoutAsset& asset, SceneObject& parent) {
  SceneObject& effect = asset.Instantiate();
  effect.SetParent(&parent, Keep::Local);
  AddComponentOnce<ParticleSystemSelfDestroy>(effect);
  effect.SetActive(true);
  // Works only after SetParent, because the depth is looked up among the effect's parents.
  if (const auto* depth = effect.GetInParents<IsoDepth>())
    UpdateRendererSortingOrderRecursive(effect, depth->curr_order);
  return effect;
}

}  // namespace game
