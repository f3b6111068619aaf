// Knows one kind of level specifics: the integer records in which a special piece keeps its settings and its state.
// [0] is the field's index, [1] and [2] the cell's x and y; the piece's own parameters follow.
#pragma once

#include <cstdint>
#include <functional>

#include "match3/sim/board/chip.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/board/pos.h"

namespace game {

class M3Field;
class M3Sim;

class M3SpecificAdapter {
 public:
  virtual ~M3SpecificAdapter() = default;

  virtual M3LevelSpecificsType specifics_type() const = 0;
  virtual bool IsForChip(std::uint32_t) const { return true; }
  virtual bool IsForCell() const { return true; }  // whether a level's records of this type are attached to chips

  M3Pos GetPos(const M3ConfLevelSpecifics& s) const { return {Get(s, 1), Get(s, 2)}; }
  bool CheckType(M3LevelSpecificsType type, bool show_error = false) const;
  M3ConfLevelSpecifics CreateBase(M3Pos coord, std::int32_t field_index, std::size_t params_count) const;
  M3ConfLevelSpecifics* FindSpecifics(const M3Chip* chip) const;
  M3ConfLevelSpecifics* GetOrCreateSpecifics(M3Chip* chip,
                                             const std::function<M3ConfLevelSpecifics()>& CreateFunc) const;

  // A parameter that the record lacks reads as 0 and is added by writing it.
  static std::int32_t Get(const M3ConfLevelSpecifics& s, std::size_t index);
  static void Set(M3ConfLevelSpecifics& s, std::size_t index, std::int32_t value);

 protected:
  std::int32_t GetFrom(const M3Chip* chip, std::size_t index) const;  // 0 for a chip without a record
};

}  // namespace game
