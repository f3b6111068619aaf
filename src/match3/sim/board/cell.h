// A cell of the board: up to seven layered objects, a belt, and the marks that scripts leave on it.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "match3/sim/board/chip.h"
#include "match3/sim/spawning/spawn_spec.h"

namespace game {

// The chip generator of a cell.
struct M3SpawnerInstance {
  std::uint32_t id = 0;
  std::vector<M3SpawnSpec> initial_sequence_chips;  // this cell's own first chips
};

class M3Cell {
 public:
  static constexpr int LAYER_CHIP = 0;
  static constexpr int LAYER_BLOCKER = 1;
  static constexpr int LAYER_BLOCKED = 2;
  static constexpr int LAYER_MAT = 3;
  static constexpr int LAYER_COVER = 4;
  static constexpr int LAYER_CURTAIN = 5;
  static constexpr int LAYER_BARRIER = 6;
  static constexpr int MAX_LAYERS = 7;

  explicit M3Cell(const M3ConfLevelCell& conf);

  M3ICellObject* operator[](int layer_idx) const;
  void Place(int layer_idx, M3ICellObject* obj, bool update_pos);
  void SetChip(M3Chip* new_chip, bool update_pos) {
    chip = new_chip;
    if (chip && update_pos) chip->set_pos(pos);
  }
  void SetBelt(M3Belt* new_belt);
  M3Cell* Unplace(const M3ICellObject* obj);  // null when the object is not here
  bool Contains(const M3ICellObject* obj) const;

  void AddMark(std::uint32_t mark);
  void RemoveMark(std::uint32_t mark) { std::erase(marks, mark); }
  bool HasMark(std::uint32_t mark) const;
  bool HasMark() const { return !marks.empty(); }
  bool HasAnyMark() const { return !marks.empty() || (chip && chip->mark != 0); }

  void SetBlockForFall(std::int32_t ticks, bool force = false);  // only force shortens a block
  bool IsIdle() const;
  bool IsLocked() const { return barrier || curtain; }

  std::uint32_t hash_sum() const;
  std::string ToString() const;

  M3Pos pos;
  M3Dir gravity;  // in which chips leave the cell
  const M3ConfLevelCell* conf;
  std::optional<M3SpawnerInstance> spawner;
  M3Belt* belt = nullptr;
  M3Cover* cover = nullptr;
  M3Chip* chip = nullptr;
  M3Blocker* blocker = nullptr;
  M3Blocked* blocked = nullptr;
  M3Mat* mat = nullptr;
  M3Barrier* barrier = nullptr;
  M3Curtain* curtain = nullptr;
  std::vector<std::uint32_t> marks;
  std::int32_t block_for_fall_sequence_ticks = 0;  // nothing falls into or out of the cell meanwhile
  bool last_slide_on_left_side = false;
};

}  // namespace game
