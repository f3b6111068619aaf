// A chip: a coloured piece, a bomb or any other object in the chip layer of a cell. A curtain is one as well.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "match3/sim/board/cell_object.h"
#include "match3/sim/board/fint.h"

namespace game {

class M3Chip : public M3ICellObject {
 public:
  explicit M3Chip(const M3ConfChip& conf);

  std::uint32_t type() const override { return conf->id; }
  void set_pos(M3Pos pos) override {
    _pos = pos;
    fpos = static_cast<FVec2>(pos);
  }
  M3Rect rect() const override { return {_pos, conf->width, conf->height}; }
  M3ICellObject* child_obj() const override { return child; }
  bool is_alive() const override { return life >= 1 && !is_dead; }
  M3GoalTags goal_tag() const override { return conf->goal_tag; }
  const std::vector<M3ConfPrecalcGoals>* precalc_goals_specs() const override { return &conf->precalc_goals_specs; }
  virtual bool is_curtain() const { return false; }

  std::int32_t width() const { return conf->width; }
  std::int32_t height() const { return conf->height; }
  bool is_multi_cell() const { return conf->width > 1 || conf->height > 1; }
  bool is_immortal() const { return conf->max_life < 1; }
  bool is_marked() const { return mark != 0; }
  std::uint32_t match_type() const;  // chips of one colour match each other whatever their kind

  bool is_falling() const { return fall_target != M3Pos::None || fall_velocity != FInt(); }
  bool can_be_damaged() const;
  bool is_idle() const { return external_control == 0 && !is_falling() && can_be_damaged() && !is_activated; }
  // A wave holds the chip until it arrives. The hit itself starts both countdowns.
  bool awaits_hit() const { return damage_sequence_ticks > 0 && damage_cooldown_sequence_ticks == 0; }
  // Another match, a rainbow, a thrown piece or a wave has it already.
  bool is_taken() const {
    return match_sequence_ticks > 0 || replace_sequence_ticks > 0 || is_replaced || is_activated || block > 0 ||
           awaits_hit();
  }
  bool is_pos_synced() const;  // the view may show the chip at its cell
  bool is_going_to_die() const { return life == 0 && damage_sequence_ticks > 0; }
  bool IsLeavesPos(M3Pos pos) const;
  M3DamageType handled_damage() const { return HandledDamage(conf->handled_damage, life); }

  void SetLife(std::int32_t value);
  M3ConfLevelSpecifics& AddSpecifics(M3ConfLevelSpecifics spec);
  M3ConfLevelSpecifics* FindSpecifics(M3LevelSpecificsType type) const;

  std::uint32_t hash_sum() const;
  std::string ToString() const;

  const M3ConfChip* conf;
  M3Chip* child = nullptr;
  M3Rider* rider = nullptr;
  FVec2 fpos;                       // exact position while moving
  M3Pos fall_target = M3Pos::None;  // the cell it is falling to
  FInt fall_velocity;               // cells per second
  std::uint64_t gravity_tick_num = 0;
  std::int32_t external_control = 0;  // outstanding requests to hold the chip
  std::int32_t block = 0;
  std::uint32_t mark = 0;

  std::int32_t shuffle_sequence_ticks = 0;
  std::int32_t landing_sequence_ticks = 0;
  std::int32_t match_sequence_ticks = 0;
  std::int32_t damage_sequence_ticks = 0;
  std::int32_t replace_sequence_ticks = 0;
  std::int32_t swallow_sequence_ticks = 0;
  std::int32_t damage_cooldown_sequence_ticks = 0;
  std::int32_t spawn_sequence_ticks = 0;
  std::int32_t move_on_belt_sequence_ticks = 0;
  std::int32_t teleport_sequence_ticks = 0;

  std::uint64_t match_tick = ~std::uint64_t{0};
  std::uint64_t collat_dmg_tick = ~std::uint64_t{0};
  std::int32_t life;
  std::int32_t fire_goal_count = 0;
  bool is_activated = false;  // a rainbow is using the chip
  bool forced_destruction = false;
  bool is_dead = false;
  bool is_replaced = false;
  bool is_child_spawned = false;
  bool destroy_guard = false;  // set once its destruction has begun
  std::int32_t spawn_at_turn = 0;
  std::vector<std::unique_ptr<M3ConfLevelSpecifics>> specifics;
};

// Hangs over a column of cells, as many as it has lives, and rolls up one cell per hit.
class M3Curtain : public M3Chip {
 public:
  explicit M3Curtain(const M3ConfCurtain& conf) : M3Chip(conf) {}

  M3Rect rect() const override { return {_pos, conf->width, life < 1 ? 1 : life}; }
  bool is_curtain() const override { return true; }
  M3PosList GetCellPosList() const;  // from the top down, at least one
};

class M3ChipList : public std::vector<M3Chip*> {
 public:
  using std::vector<M3Chip*>::vector;

  bool Contains(const M3Chip* chip) const;
  M3PosList GetPosList() const;
  std::string ToString() const;
};

}  // namespace game
