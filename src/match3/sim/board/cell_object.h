// Objects in the layers of a cell besides chips, and the belts, walls and portals that belong to no layer.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "match3/sim/board/pos.h"
#include "match3/sim/rules/goals.h"

namespace game {

class M3ICellObject {
 public:
  using ScriptRoot = M3ICellObject;

  virtual ~M3ICellObject() = default;

  virtual std::uint32_t type() const = 0;
  M3Pos pos() const { return _pos; }
  virtual void set_pos(M3Pos pos) { _pos = pos; }
  virtual M3Rect rect() const { return {_pos, 1, 1}; }
  virtual M3ICellObject* child_obj() const { return nullptr; }  // an object held inside
  virtual bool is_alive() const = 0;
  virtual M3GoalTags goal_tag() const { return M3GoalTags::none; }
  virtual const std::vector<M3ConfPrecalcGoals>* precalc_goals_specs() const { return nullptr; }

 protected:
  M3ICellObject() = default;
  M3ICellObject(const M3ICellObject&) = default;
  M3ICellObject& operator=(const M3ICellObject&) = default;

  M3Pos _pos;
};

// The kinds of damage that an object takes at its present life: the entry of that life, else the nearest one below,
// else the first.
M3DamageType HandledDamage(const std::vector<M3Damage>& handled_damage, std::int32_t life);

class M3Cover : public M3ICellObject {
 public:
  explicit M3Cover(const M3ConfCover& conf) : conf(&conf), life(conf.max_life) {}

  std::uint32_t type() const override { return conf->id; }
  bool is_alive() const override { return life >= 1 && !is_dead; }
  M3GoalTags goal_tag() const override { return conf->goal_tag; }
  bool is_idle() const { return damage_sequence_ticks == 0 && !will_be_destroyed && !is_dead; }
  M3DamageType handled_damage() const { return HandledDamage(conf->handled_damage, life); }
  void SetLife(std::int32_t value);
  std::uint32_t hash_sum() const;

  const M3ConfCover* conf;
  std::int32_t damage_sequence_ticks = 0;
  std::int32_t life;
  bool is_dead = false;
  bool will_be_destroyed = false;
};

class M3Blocker : public M3ICellObject {
 public:
  explicit M3Blocker(const M3ConfBlocker& conf);

  std::uint32_t type() const override { return conf->id; }
  bool is_alive() const override { return life >= 1 && !is_dead; }
  M3GoalTags goal_tag() const override { return conf->goal_tag; }
  bool is_idle() const { return wait_dmg_sequence_ticks == 0 && damage_sequence_ticks == 0 && !is_dead; }
  bool is_immortal() const { return conf->max_life < 1; }
  M3DamageType handled_damage() const { return HandledDamage(conf->handled_damage, life); }
  void SetLife(std::int32_t value);
  std::uint32_t hash_sum() const;

  const M3ConfBlocker* conf;
  std::int32_t wait_dmg_sequence_ticks = 0;  // until a pending damage applies
  std::int32_t damage_sequence_ticks = 0;
  std::int32_t life;
  bool is_dead = false;
  bool will_be_destroyed = false;
};

// An object under blockers: it vanishes once the last of them is gone.
class M3Blocked : public M3ICellObject {
 public:
  explicit M3Blocked(const M3ConfBlocked& conf) : conf(&conf) {}

  std::uint32_t type() const override { return conf->id; }
  M3Rect rect() const override { return {_pos, conf->width, conf->height}; }
  bool is_alive() const override { return !is_dead; }
  M3GoalTags goal_tag() const override { return conf->goal_tag; }
  bool is_idle() const { return vanish_sequence_ticks == 0 && !will_be_destroyed && !is_dead; }
  std::uint32_t hash_sum() const;

  const M3ConfBlocked* conf;
  std::int32_t vanish_sequence_ticks = 0;
  bool is_dead = false;
  bool will_be_destroyed = false;
};

class M3Mat : public M3ICellObject {
 public:
  explicit M3Mat(const M3ConfMat& conf) : conf(&conf) {}

  std::uint32_t type() const override { return conf->id; }
  bool is_alive() const override { return true; }
  std::uint32_t hash_sum() const;
  std::string ToString() const { return std::to_string(type()); }

  const M3ConfMat* conf;
};

// A marker that travels on a chip and is collected with it.
class M3Rider : public M3ICellObject {
 public:
  explicit M3Rider(const M3ConfRider* conf) : conf(conf) {}

  std::uint32_t type() const override { return conf ? conf->id : 0; }
  bool is_alive() const override { return true; }
  M3GoalTags goal_tag() const override { return conf ? conf->goal_tag : M3GoalTags::none; }
  std::uint32_t hash_sum() const;

  const M3ConfRider* conf;  // may be missing
};

// Locks a rectangle of cells until its own goal is met.
class M3Barrier : public M3ICellObject {
 public:
  explicit M3Barrier(const M3ConfBarrier& conf) : conf(&conf) {}

  std::uint32_t type() const override { return conf->id; }
  M3Rect rect() const override { return {_pos, width, height}; }
  bool is_alive() const override { return !is_dead; }
  bool is_idle() const { return complete_sequence_ticks == 0 && !is_dead; }
  M3PosList GetCellPosList() const;  // column by column
  std::uint32_t hash_sum() const;

  std::int32_t width = 0, height = 0;
  std::optional<M3Goals::Goal> goal;
  std::int32_t goal_priority = 0;
  std::int32_t complete_sequence_ticks = 0;
  bool is_dead = false;
  const M3ConfBarrier* conf;
  bool is_goal_complete = false;
};

class M3Belt {
 public:
  M3Belt(const M3ConfBelt& conf, M3Pos next_pos) : next_pos(next_pos), conf(&conf) {}

  std::uint32_t type() const { return conf->id; }
  M3Dir GetDir() const;
  M3Dir GetDefaultDir() const { return GetDir(); }
  bool IsConnectedToNext() const;

  M3Pos next_pos;  // the cell the belt carries its chip to
  M3Pos pos;
  std::int32_t last_turns_num = -1;  // the turn in which it last moved
  const M3ConfBelt* conf;
};

class M3Wall {
 public:
  explicit M3Wall(const M3ConfWall& conf) : conf(&conf) {}

  std::uint32_t type() const { return conf->id; }

  M3Pos pos;
  M3Plane plane = M3Plane::Horizontal;
  const M3ConfWall* conf;
};

class M3Portal {
 public:
  explicit M3Portal(const M3ConfPortal& conf) : conf(&conf) {}

  std::uint32_t type() const { return conf->id; }

  M3Portal* link_out = nullptr;  // where a chip that enters this one comes out
  M3Portal* link_in = nullptr;   // the entry that feeds this one
  M3Pos pos;
  M3Dir dir = M3Dir::DOWN;  // in which chips leave it into its cell
  bool block_check_repeated_passage = false;
  const M3ConfPortal* conf;
};

}  // namespace game
