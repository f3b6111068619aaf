// The views of what stands on or between the cells beside chips and belts. Scripts show how most of them are hurt and
// end; the views keep the place, the depth and the life that the board gives.
#pragma once

#include <cstdint>
#include <deque>

#include "engine/canvas/label.h"
#include "engine/motion/animator.h"
#include "match3/sim/board/chip.h"
#include "ui/windows/entity.h"

namespace game {

class M3IConfRepo;
class UIField;
class UIM3;

// UICellObjectView is what the views of objects in cells share: they can be hidden, and a view whose piece has gone
// waits until the board's window takes it away.
class UICellObjectView : public EntityRoot, public IReusable {
 public:
  void Show(bool show);
  void Kill() { is_dead = true; }
  bool IsDead() const { return is_dead; }

  void OnRelease() override {}
  void OnReuse() override { is_dead = false; }

  bool is_dead = false;
};

class UIBarrier : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Barrier& barrier, SceneObject& parent, const M3IConfRepo& configs);
  // ChangeValue shows how many the goal still wants, and the mark once it is met.
  void ChangeValue(std::int32_t value, bool animate);
  void Unpin();
  void ApplyWaveAnim(std::uint64_t tick);
  void Destroy();

  void OnRelease() override;
  void OnReuse() override;

  M3Barrier* m3_barrier = nullptr;
  Ref<Animator> animator;
  Ref<Label> progress_tf;
  Ref<SceneObject> goal_mark, icon;
  bool is_complete_view = false;
  std::deque<std::int32_t> on_the_way;  // the numbers that flying icons bring, in the order in which they set out
  std::uint64_t last_wave_tick_num = 0;
};

class UICurtain : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Curtain& curtain, SceneObject& parent, const M3IConfRepo& configs);
  void Damage();
  void Destroy();

  void OnRelease() override;
  void OnReuse() override;

  M3Curtain* m3_curtain = nullptr;
  Ref<Animator> animator;
};

class UIWall : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Wall& wall, SceneObject& parent);
  void Destroy();

  void OnRelease() override;

  M3Wall* m3_wall = nullptr;
  int sorting_offset_by_pos = 0;
};

class UICover : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Cover& cover, SceneObject& parent);
  void Damage();
  void Destroy();

  void OnRelease() override;

  M3Cover* m3_cover = nullptr;
  Ref<Animator> animator;
};

class UIBlocker : public UICellObjectView {
 public:
  void Init(UIField& field, M3Blocker& blocker, SceneObject& parent);
  void Damage();
  void Destroy();

  void OnRelease() override;

  M3Blocker* m3_blocker = nullptr;
  Ref<Animator> animator;
};

class UIBlocked : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Blocked& blocked, SceneObject& parent);
  void Destroy();

  void OnRelease() override;

  M3Blocked* m3_blocked = nullptr;
};

class UIPortal : public UICellObjectView {
 public:
  void Init(UIM3& ui, M3Portal& portal, SceneObject& parent);
  void Destroy();

  M3Portal* m3_portal = nullptr;
};

// Shows what comes out of a generator.
class UISpawner : public UICellObjectView {
 public:
  void Init(SceneObject& parent, Vec3 position);
  void Destroy();

  M3Pos generator;
};

}  // namespace game
