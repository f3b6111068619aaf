// VFX is a short visual effect, lent out of the asset pool by its path: sparkles, rings, bursts. It goes back by itself
// when it is done.
//
// Who makes one may set its place, tag and times, and must not destroy it. One that loops never ends unless it has a
// time to live or is removed.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "ui/windows/entity.h"

namespace engine {
class Animator;
class ParticleSystem;
}  // namespace engine

namespace game {

class VFX : public EntityRoot, public IReusable {
 public:
  static VFX& Create(const std::string& prefab);
  static VFX& CreateManual();  // ends only when it is removed
  static void Remove(Ref<VFX> vfx);
  static void RemoveAll();
  static void RemoveByTag(std::int32_t tag_id);  // at the next tick
  static VFX* FindAnyByTag(std::int32_t tag_id);
  static void TickAll(float dt);  // once a frame

  // DrawAbove puts the effect in front of the window which this part belongs to. Otherwise it lies behind all windows.
  void DrawAbove(const SceneObject& part, int order_offset);

  void Tick(float dt);
  bool IsDone() const;
  float GetProgress() const;  // 0 to 1
  bool IsPotentiallyLooping() const;

  Vec3 pos() const { return Placement().Position(); }
  void pos(Vec3 value) { Placement().SetPosition(value); }
  float ttl() const { return _ttl; }  // seconds; -1: none
  void ttl(float value) { _ttl = _duration = value; }

  inline static std::vector<VFX*> vfxs;

  std::int32_t tag_id = 0;
  bool manual = false;
  float emit_ttl = -1;  // seconds for which its particles are made; -1: as long as it likes
  Ref<Animator> anim;
  Ref<ParticleSystem> psystem;
  bool dead = false;

  VFX() = default;
  VFX(const VFX& other) : EntityRoot(other) {}
  void OnRelease() override;
  void OnReuse() override;
  void OnDestroyed() override { Unlist(); }

 private:
  void Unlist();

  float _ttl = -1, _duration = -1;
  std::int32_t _arr_idx = -1;  // in the list; -1: not there
};

}  // namespace game
