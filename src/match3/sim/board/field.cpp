/*
 * Builds the playing fields of a level from their records and tracks which field and which zone is
 * active. A field owns its cells and zones, while the grid and the zone pointer refer into that
 * storage. Goals live both in the field and in each zone, and the lookups combine the field's own
 * goals with those of the active zone. The constructor ends by activating zone 0, so later methods
 * use the zone pointer without a null check.
 */
#include "match3/sim/board/field.h"

#include <algorithm>

#include "engine/base/error.h"
#include "match3/sim/extensions.h"

namespace game {
namespace {

// IsBounded refuses a zone so large that walking through it would not end. A zone that reaches a little outside of the
// field does no harm.
bool IsBounded(const M3ConfLevelFieldZone& conf) {
  // Each number is checked alone, so a zone may start inside the grid limit and end beyond it. An
  // extent of 0 passes.
  const std::int32_t numbers[] = {conf.pos.x, conf.pos.y, conf.width, conf.height};
  return std::all_of(std::begin(numbers), std::end(numbers),
                     [](std::int32_t number) { return number >= 0 && number <= M3Grid<M3Cell>::MAX_SIZE; });
}

}  // namespace

M3FieldZone::M3FieldZone(const M3ConfLevelFieldZone& conf) : conf(&conf), rect(conf.pos, conf.width, conf.height) {
  for (const M3ConfLevelGoal& goal : conf.goals) goals.Declare(goal.type, goal.id, goal.amount, 1);
}

M3Field::M3Field(const M3ConfLevelField& conf)
    : conf(&conf), cells(conf.width, conf.height), walls(conf.width, conf.height), portals(conf.width, conf.height) {
  // The grid stores addresses of elements in this vector. Reserving room for the whole record
  // keeps them valid, since a reallocation would leave the grid pointing at freed memory.
  cell_store.reserve(conf.cells.size());
  for (const M3ConfLevelCell& cell : conf.cells) {
    const M3Pos pos = cell.pos;
    if (!cells.IsValid(pos)) throw Error("cell " + pos.ToString() + " lies outside of the field");
    if (cells.At(pos)) continue;  // described twice
    cells.SetAt(pos, &cell_store.emplace_back(cell));
  }
  for (const M3ConfLevelGoal& goal : conf.goals) goals.Declare(goal.type, goal.id, goal.amount, 1);
  for (const M3ConfLevelFieldZone& zone_conf : conf.zones) {
    if (!IsBounded(zone_conf)) throw Error("zone " + std::to_string(zones.size()) + " lies outside of the field");
    zones.push_back(std::make_unique<M3FieldZone>(zone_conf));
  }
  // Throws when the record has no zones, so a constructed field always has an active one.
  SwitchToZone(0);
}

void M3Field::SwitchToZone(std::int32_t idx) {
  if (idx < 0 || idx >= static_cast<std::int32_t>(zones.size()))
    throw Error("the field has no zone " + std::to_string(idx));
  curr_zone_idx = idx;
  zone = zones[static_cast<std::size_t>(idx)].get();
}

// Does not start goal tracking in the new zone; StartTrackingGoals covers only the zone active
// when it is called.
bool M3Field::TrySwitchToNextZone() {
  if (!HasNextZone()) return false;
  SwitchToZone(curr_zone_idx + 1);
  return true;
}

// A goal of the field hides one of the same type and id in the zone. The result is null when
// neither has it.
M3Goals::Goal* M3Field::FindGoal(M3GoalType type, std::uint32_t id) {
  M3Goals::Goal* goal = goals.Find(type, id);
  return goal ? goal : zone->goals.Find(type, id);
}

M3Goals& M3Field::FindGoals(std::int32_t zone_idx) {
  const bool valid = zone_idx >= 0 && zone_idx < static_cast<std::int32_t>(zones.size());
  return valid ? zones[static_cast<std::size_t>(zone_idx)]->goals : goals;
}

void M3Field::SetPriorityOfGoals(const std::vector<M3ConfGoalPriority>& priorities) {
  // Starts at -1 so that FindGoals also yields the field's own goals. The size is cast because -1
  // compared with an unsigned size would turn into a huge number and the loop would not run.
  for (std::int32_t i = -1; i < static_cast<std::int32_t>(zones.size()); ++i)
    for (M3Goals::Goal& goal : FindGoals(i).goals)
      goal.priority = M3Extensions::FindPriorityOfGoal(priorities, goal.type, goal.id);
}

void M3Field::StartTrackingGoals() {
  goals.StartTracking();
  zone->goals.StartTracking();
}

bool M3Field::ExistsGoals(std::uint32_t id) const {
  return zone->goals.Exists(id) || goals.Exists(id);
}

bool M3Field::HasIncompleteGoals(std::uint32_t id) const {
  if (goals.Exists(id) && !goals.IsComplete(id)) return true;
  return zone->goals.Exists(id) && !zone->goals.IsComplete(id);
}

bool M3Field::IsLockedWay(M3Pos from, M3Pos to, bool for_movement_of_chips) const {
  // Any wall stops a moving chip, while for damage the wall's record decides.
  if (const M3Wall* wall = walls.GetBetween(from, to)) return for_movement_of_chips || wall->conf->is_locked_way;
  if (M3Extensions::IsLocked(cells, from)) return true;
  // The two forms differ at the destination: damage is stopped there only by what
  // IsLockedByBarrier reports.
  return for_movement_of_chips ? M3Extensions::IsLocked(cells, to) : M3Extensions::IsLockedByBarrier(cells, to);
}

// A locked position counts at once, whatever it holds. Otherwise the cell needs an uncovered chip
// with one life left, no child and the regular match mode; an empty cell or a hole gives false.
bool M3Field::IsSimpleDieCell(M3Pos pos) const {
  if (M3Extensions::IsLocked(cells, pos)) return true;
  const M3Cell* cell = cells.TryAt(pos);
  if (!cell || !cell->chip || cell->cover) return false;
  return cell->chip->life == 1 && !cell->chip->child && cell->chip->conf->match_mode == M3MatchMode::REGULAR;
}

M3Fields::M3Fields(const std::vector<M3ConfLevelField>& conf_fields) {
  for (const M3ConfLevelField& conf : conf_fields) {
    try {
      push_back(std::make_unique<M3Field>(conf));
    } catch (const Error& error) {
      // Construction fails before push_back adds anything, so size() is the index of the failing
      // field. A bad first zone in the second field reads "field 1: zone 0 lies outside of the
      // field".
      throw Error("field " + std::to_string(size()) + ": " + error.what());
    }
  }
}

void M3Fields::SetIdx(std::int32_t new_idx) {
  if (new_idx < 0 || new_idx >= static_cast<std::int32_t>(size()))
    throw Error("the level has no field " + std::to_string(new_idx));
  idx = new_idx;
}

// On the last field the index stays put and the result is false.
bool M3Fields::TryNextIdx() {
  if (!HasNextField()) return false;
  ++idx;
  return true;
}

}  // namespace game
