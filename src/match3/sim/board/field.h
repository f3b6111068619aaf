// A level is played field after field, and a field zone after zone.
#pragma once

#include <memory>
#include <vector>

#include "match3/sim/board/cell.h"
#include "match3/sim/board/grid.h"
#include "match3/sim/rules/goals.h"
#include "records/match3/rules.h"

namespace game {

struct M3FieldZone {
  explicit M3FieldZone(const M3ConfLevelFieldZone& conf);

  const M3ConfLevelFieldZone* conf;
  M3Rect rect;
  M3Goals goals;
};

class M3Field {
 public:
  // The record's cells are in row order. Refuses a record without zones, and cells that lie outside of the field
  // or stand there twice.
  explicit M3Field(const M3ConfLevelField& conf);
  M3Field(const M3Field&) = delete;
  M3Field& operator=(const M3Field&) = delete;

  bool HasNextZone() const { return curr_zone_idx + 1 < std::int32_t(zones.size()); }
  M3FieldZone& next_zone() const { return *zones[std::size_t(curr_zone_idx + HasNextZone())]; }
  void SwitchToZone(std::int32_t idx);
  // CountInPlay leaves the zones that are done out of what the whole field has (null): nobody comes back there.
  template <class Count>
  std::int32_t CountInPlay(const M3FieldZone* in_zone, Count count) const {
    std::int32_t number = count(in_zone);
    for (std::int32_t i = 0; !in_zone && i < curr_zone_idx; ++i) number -= count(zones[std::size_t(i)].get());
    return number;
  }
  bool TrySwitchToNextZone();

  M3Goals::Goal* FindGoal(M3GoalType type, std::uint32_t id);
  M3Goals& FindGoals(std::int32_t zone_idx);  // no such zone (-1): the field's own
  void SetPriorityOfGoals(const std::vector<M3ConfGoalPriority>& priorities);
  void StartTrackingGoals();
  bool ExistsGoals(std::uint32_t id) const;
  bool HasIncompleteGoals(std::uint32_t id) const;
  bool IsEmptyGoals() const { return goals.IsEmpty() && zone->goals.IsEmpty(); }

  // The plain form serves damage that spreads and searches around a cell, the other one everything that moves.
  bool IsLockedWay(M3Pos from, M3Pos to) const { return IsLockedWay(from, to, false); }
  bool IsLockedWayForMovementOfChips(M3Pos from, M3Pos to) const { return IsLockedWay(from, to, true); }
  bool IsSimpleDieCell(M3Pos pos) const;

  // Every existing cell, row by row: the order of all passes over the board.
  std::vector<M3Cell>& all_cells() { return cell_store; }
  const std::vector<M3Cell>& all_cells() const { return cell_store; }

  const M3ConfLevelField* conf;
  M3Goals goals;
  M3Grid<M3Cell> cells;        // a position that the record does not list is a hole in the board
  std::vector<M3Chip*> chips;  // in the order they were placed
  std::vector<M3Barrier*> barriers;
  std::vector<M3Curtain*> curtains;
  M3Partitions<M3Wall> walls;
  M3Partitions<M3Portal> portals;
  std::vector<std::unique_ptr<M3FieldZone>> zones;
  std::int32_t curr_zone_idx = 0;
  M3FieldZone* zone = nullptr;  // the active one

 private:
  bool IsLockedWay(M3Pos from, M3Pos to, bool for_movement_of_chips) const;

  std::vector<M3Cell> cell_store;
};

class M3Fields : public std::vector<std::unique_ptr<M3Field>> {
 public:
  explicit M3Fields(const std::vector<M3ConfLevelField>& conf_fields);

  std::int32_t current_idx() const { return idx; }
  M3Field& current() const { return *at(std::size_t(idx)); }
  void SetIdx(std::int32_t new_idx);
  bool HasNextField() const { return idx + 1 < std::int32_t(size()); }
  M3Field& next_field() const { return *at(std::size_t(idx + HasNextField())); }
  bool TryNextIdx();

 private:
  std::int32_t idx = 0;
};

}  // namespace game
