// The views of what stands on or between the cells beside chips and belts. Scripts show how most of them are hurt and end;
// the views keep the place, the depth and the life that the board gives.
#pragma once

#include <cstdint>

#include "engine/animator.h"
#include "engine/label.h"
#include "match3/sim/chip.h"
#include "ui/entity.h"

namespace game {

class M3IConfRepo;
class UIField;
class UIM3;

class UIBarrier : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Barrier& barrier, SceneObject& parent, const M3IConfRepo& configs);
  // How many the goal still wants; the mark once it is met.
  void ChangeValue(std::int32_t value, bool animate);
  void Unpin();
  void ApplyWaveAnim(std::uint64_t tick);
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override;

  M3Barrier* m3_barrier = nullptr;
  Ref<Animator> animator;
  Ref<Label> progress_tf;
  Ref<SceneObject> goal_mark, icon;
  bool is_dead = false;
  bool is_complete_view = false;
  std::uint64_t last_wave_tick_num = 0;
};

class UICurtain : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Curtain& curtain, SceneObject& parent, const M3IConfRepo& configs);
  void Damage();
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override;

  M3Curtain* m3_curtain = nullptr;
  Ref<Animator> animator;
  bool is_dead = false;
};

class UIWall : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Wall& wall, SceneObject& parent);
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override {}

  M3Wall* m3_wall = nullptr;
  bool is_dead = false;
  int sorting_offset_by_pos = 0;
};

class UICover : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Cover& cover, SceneObject& parent);
  void Damage();
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override { is_dead = false; }

  M3Cover* m3_cover = nullptr;
  Ref<Animator> animator;
  bool is_dead = false;
};

class UIBlocker : public EntityRoot, public IReusable {
 public:
  void Init(UIField& field, M3Blocker& blocker, SceneObject& parent);
  void Damage();
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override { is_dead = false; }

  M3Blocker* m3_blocker = nullptr;
  Ref<Animator> animator;
  bool is_dead = false;
};

class UIBlocked : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Blocked& blocked, SceneObject& parent);
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }
  void Destroy();

  void OnRelease() override;
  void OnReuse() override { is_dead = false; }

  M3Blocked* m3_blocked = nullptr;
  bool is_dead = false;
};

class UIPortal : public EntityRoot, public IReusable {
 public:
  void Init(UIM3& ui, M3Portal& portal, SceneObject& parent);
  void Show(bool show);
  void Destroy();

  void OnRelease() override {}
  void OnReuse() override {}

  M3Portal* m3_portal = nullptr;
};

// Shows what comes out of a generator.
class UISpawner : public EntityRoot, public IReusable {
 public:
  void Init(SceneObject& parent, Vec3 position);
  void Show(bool show);
  void Destroy();

  void OnRelease() override {}
  void OnReuse() override {}
};

}  // namespace game
