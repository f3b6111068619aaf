#include "ui/motion/vfx.h"

#include "common/object_tree.h"
#include "engine/canvas/canvas.h"
#include "engine/drawing/particle_system.h"
#include "engine/motion/animator.h"
#include "ui/windows/layer.h"

namespace game {

VFX& VFX::Create(const std::string& prefab) {
  VFX& vfx = Entity::Reuse<VFX>(prefab);
  Layer::TakeOutOfTheWorld(vfx.Owner());
  vfx._arr_idx = std::int32_t(vfxs.size());
  vfxs.push_back(&vfx);
  return vfx;
}

VFX& VFX::CreateManual() {
  VFX& vfx = Create("manual_vfx");
  vfx.manual = true;
  return vfx;
}

void VFX::Remove(Ref<VFX> vfx) {
  Entity::Release(vfx.Get());
}

void VFX::RemoveAll() {
  while (!vfxs.empty()) {
    VFX& last = *vfxs.back();
    if (!last.IsGone()) Remove(&last);
    last.Unlist();
  }
}

void VFX::RemoveByTag(std::int32_t tag_id) {
  for (VFX* vfx : vfxs)
    if (vfx->tag_id == tag_id) vfx->ttl(0);
}

VFX* VFX::FindAnyByTag(std::int32_t tag_id) {
  for (VFX* vfx : vfxs)
    if (vfx->tag_id == tag_id && !vfx->IsGone()) return vfx;
  return nullptr;
}

// Effects are ticked backwards: the last one takes the place of one that leaves.
void VFX::TickAll(float dt) {
  for (int i = int(vfxs.size()) - 1; i >= 0; --i) {
    VFX& vfx = *vfxs[std::size_t(i)];
    if (vfx.IsGone()) {
      vfx.Unlist();
      continue;
    }
    vfx.Tick(dt);
    if (vfx.IsDone()) Remove(&vfx);
  }
}

void VFX::DrawAbove(const SceneObject& part, int order_offset) {
  const auto& window = *part.GetInParents<Canvas>();
  const SortingLayer layer = window.EffectiveLayer();
  SetRendererSortingOrderRecursive(Owner(), window.EffectiveOrder() + order_offset, &layer);
}

void VFX::Tick(float dt) {
  if (_ttl != -1 && (_ttl -= dt) < 0) _ttl = _duration = 0;
  if (emit_ttl != -1 && (emit_ttl -= dt) < 0) {
    if (psystem) psystem->StopEmitting();
    emit_ttl = 0;
  }
}

bool VFX::IsDone() const {
  if (dead) return true;
  if (_ttl != -1) return _ttl == 0;
  if (manual) return false;
  if (psystem) return psystem->Time() >= psystem->duration;
  return !anim || anim->NormalizedTime() >= 1;
}

float VFX::GetProgress() const {
  if (dead) return 1;
  if (manual) return 0;
  if (_ttl != -1) return _duration > 0 ? 1 - _ttl / _duration : 1;
  if (anim) return anim->NormalizedTime();
  return psystem ? psystem->Time() / psystem->duration : 0;
}

bool VFX::IsPotentiallyLooping() const {
  return !Owner().Parent() && tag_id == 0 && psystem && psystem->loops && !manual && _ttl == -1;
}

void VFX::OnReuse() {
  RestoreLocalSettingsToDefault(Owner());
  if (!anim) anim = GetFirstComponent<Animator>(Owner());
  if (!psystem) psystem = GetFirstComponent<ParticleSystem>(Owner());
  tag_id = 0;
  manual = dead = false;
  ttl(-1);
  emit_ttl = -1;
}

void VFX::OnRelease() {
  dead = true;
  if (psystem) psystem->Clear();
  if (anim) anim->Rebind();
  Unlist();
  Owner().SetActive(false);
}

void VFX::Unlist() {
  if (_arr_idx < 0) return;
  vfxs.back()->_arr_idx = _arr_idx;
  vfxs[std::size_t(_arr_idx)] = vfxs.back();
  vfxs.pop_back();
  _arr_idx = -1;
}

}  // namespace game
