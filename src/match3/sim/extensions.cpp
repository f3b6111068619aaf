/*
 * Stateless helpers that read the live board, the level records and the directions, keeping
 * nothing between calls. Board questions go through the grid lookups, which answer null off the
 * board, so callers may ask about positions beyond its edge. The larger answers are built from the
 * smaller: the neighbours of a bomb from the neighbours of a chip, the goals of a level from
 * AddGoals run over its fields and zones. Pointers handed out lead into the field or record passed
 * in and last only as long as it does. OrderCellsByIdx and AddGoals change their argument; the
 * rest only read records.
 */
#include "match3/sim/extensions.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specifics.h"

namespace game::M3Extensions {
namespace {

// The order here is the order of the neighbour lists, so changing it changes what callers see
// first.
constexpr M3Pos NEIGHBOURS[] = {{0, -1}, {0, 1}, {1, 0}, {-1, 0}};  // above, below, right, left

// Drops the null of an empty or missing cell, and the repeats that come when one chip fills
// several cells.
void AddUnique(M3ChipList& list, M3Chip* chip) {
  if (chip && !list.Contains(chip)) list.push_back(chip);
}

}  // namespace

// An empty list counts as not locked.
bool IsLocked(const M3Grid<M3Cell>& cells, const M3PosList& list) {
  return std::any_of(list.begin(), list.end(), [&cells](M3Pos pos) { return IsLocked(cells, pos); });
}

// Each barrier is tried alone: two that cover the rectangle only together do not count. A barrier
// without a goal can't be completed, so it stays closed here.
bool IsOverlapWithBarrier(const std::vector<M3Barrier*>& list, const M3Rect& rect) {
  return std::any_of(list.begin(), list.end(), [&rect](const M3Barrier* barrier) {
    return !(barrier->goal && barrier->goal->is_complete()) && barrier->rect().Contains(rect);
  });
}

bool IsOverlapWithCurtain(const std::vector<M3Curtain*>& list, const M3Rect& rect) {
  return std::any_of(list.begin(), list.end(), [&rect](const M3Curtain* curtain) {
    return curtain->is_alive() && curtain->rect().Contains(rect);
  });
}

// Looks down the chain of held chips in each cell, so for a held chip the answer is the cell of
// its outermost holder.
M3Cell* FindCell(const M3Field& field, const M3Chip* chip) {
  // The loop never compares against null, so this only spares a useless scan.
  if (!chip) return nullptr;
  for (M3GridIterator<M3Cell> it = field.cells.GetIterator(); it.Next();)
    for (const M3Chip* held = it.item->chip; held; held = held->child)
      if (held == chip) return it.item;
  return nullptr;
}

M3GridIterator<M3Cell> GetAllChips(const M3Field& field, std::int32_t index_zone) {
  if (index_zone == -1) return field.cells.GetIterator();
  return field.cells.GetIterator(field.zones.at(std::size_t(index_zone))->rect);
}

// Steps are measured from chip.pos() alone, whatever the size of the chip.
M3ChipList GetNeighbours(const M3Chip& chip, const M3Grid<M3Cell>& cells) {
  M3ChipList list;
  for (M3Pos offset : NEIGHBOURS) AddUnique(list, TryGetChip(cells, chip.pos() + offset));
  return list;
}

// The chip itself is in the result as soon as it has a neighbour, being a neighbour of that
// neighbour.
M3ChipList GetBombNeighbours(const M3Chip& chip, const M3Grid<M3Cell>& cells) {
  M3ChipList list;
  for (M3Pos offset : NEIGHBOURS) {
    M3Chip* neighbour = TryGetChip(cells, chip.pos() + offset);
    if (!neighbour) continue;
    for (M3Chip* next : GetNeighbours(*neighbour, cells)) AddUnique(list, next);
    AddUnique(list, neighbour);
  }
  return list;
}

// Diagonals and a position compared with itself are not adjacent.
bool IsAdjacent(M3Pos p1, M3Pos p2) {
  return (p1.y == p2.y && std::abs(p1.x - p2.x) == 1) || (p1.x == p2.x && std::abs(p1.y - p2.y) == 1);
}

// The cells come in random order, so the first plain chip met is already a random choice. The
// ignored types are left out of the fallback as well.
bool FindRandomRegularChipPos(M3Sim& m3, M3IRandom& rand, const std::vector<std::uint32_t>& ingore_types, M3Pos& pos) {
  M3Pos other = M3Pos::None;
  M3GridRandAllIterator<M3Cell> it(m3.field->cells, rand, m3.GetActiveZoneRect());
  while (it.Next()) {
    const M3Chip* chip = it.item->chip;
    if (!chip || !chip->is_idle() || !m3.IsSimpleMatchable(chip)) continue;
    if (std::find(ingore_types.begin(), ingore_types.end(), chip->type()) != ingore_types.end()) continue;
    if (IsRegularChip(chip->type())) {
      pos = it.item->pos;
      return true;
    }
    // Not a plain chip: kept as the fallback while the search goes on, the last one met replacing
    // the earlier ones.
    other = it.item->pos;
  }
  // Written on failure too, so pos then holds None and not the caller's old value.
  pos = other;
  return !other.is_none();
}

M3Goals::Goal ToGoal(const M3ConfLevelGoal& conf) {
  M3Goals::Goal goal;
  goal.id = conf.id;
  goal.type = conf.type;
  goal.required_num = conf.amount;
  return goal;
}

// Type and id must both match, since goals of different types can share an id.
const M3ConfLevelGoal* FindGoal(const std::vector<M3ConfLevelGoal>& lst, M3GoalType type, std::uint32_t id) {
  for (const M3ConfLevelGoal& goal : lst)
    if (goal.type == type && goal.id == id) return &goal;
  return nullptr;
}

// The first matching entry wins; a goal that isn't listed has priority 1.
std::int32_t FindPriorityOfGoal(const std::vector<M3ConfGoalPriority>& priorities, M3GoalType type, std::uint32_t id) {
  for (const M3ConfGoalPriority& entry : priorities)
    if (entry.type == type && entry.id == id) return entry.priority;
  return 1;
}

std::vector<M3ConfLevelGoal> GetGoals(const M3ConfLevel& lvl) {
  std::vector<M3ConfLevelGoal> summed_goals;
  for (const M3ConfLevelField& field : lvl.fields) {
    AddGoals(summed_goals, field.goals);
    for (const M3ConfLevelFieldZone& zone : field.zones) AddGoals(summed_goals, zone.goals);
  }
  return summed_goals;
}

// The first goal of a type and id is copied whole; later ones add only their amount, so its other
// fields come from the first.
void AddGoals(std::vector<M3ConfLevelGoal>& summed_goals, const std::vector<M3ConfLevelGoal>& goals) {
  for (const M3ConfLevelGoal& goal : goals) {
    const auto sum = std::find_if(summed_goals.begin(), summed_goals.end(), [&goal](const M3ConfLevelGoal& entry) {
      return entry.type == goal.type && entry.id == goal.id;
    });
    if (sum == summed_goals.end())
      summed_goals.push_back(goal);
    else
      sum->amount += goal.amount;
  }
}

// Row by row: in a field 5 wide, the cell at (2, 1) gets 2 + 5 * 1 = 7.
std::int32_t CellIdx(const M3ConfLevelField& field, const M3ConfLevelCell& cell) {
  return cell.pos.x + field.width * cell.pos.y;
}

// The index depends on the width, so each field is sorted by its own. Cells with equal indices
// keep their order.
void OrderCellsByIdx(M3ConfLevel& lvl) {
  for (M3ConfLevelField& field : lvl.fields)
    std::stable_sort(
        field.cells.begin(), field.cells.end(),
        [&field](const M3ConfLevelCell& a, const M3ConfLevelCell& b) { return CellIdx(field, a) < CellIdx(field, b); });
}

bool HasBarriers(const M3ConfLevelField& field) {
  return !field.barriers.empty();
}
bool HasCurtains(const M3ConfLevelField& field) {
  return !field.curtains.empty();
}
bool HasWalls(const M3ConfLevelField& field) {
  return !field.walls.empty();
}

// Exits for keys move nothing across the board and don't count.
bool HasPortalsForTeleport(const M3ConfLevelField& field) {
  return std::any_of(field.portals.begin(), field.portals.end(), [](const M3ConfLevelPortal& portal) {
    return portal.type != M3Portals::clear && portal.type != M3Portals::for_keys;
  });
}

bool IsMultiCell(const M3ConfChip& conf) {
  return conf.width > 1 || conf.height > 1 || conf.is_compound;
}

std::string FindPrefabSpawnIcon(const M3ConfRules& rules, M3SpawnIcon type) {
  for (const M3ConfSpawnIcon& icon : rules.spawn_icons)
    if (icon.type == type) return icon.prefab;
  return "";
}

// Only the first entry is looked at, and a proto_id of 0 means no tutorial.
const M3ConfTutorialPreset* GetTutorial(const M3ConfLevel& level) {
  return level.tutorial.empty() || level.tutorial.front().proto_id == 0 ? nullptr : &level.tutorial.front();
}

M3SpawnSpec ToM3SpawnSpec(const M3ConfLevelSpawnObj& c) {
  return {c.chip, c.chip_health, c.layer0, c.layer0_health};
}

// Starts with the chip itself and goes inwards, so the outermost match wins; null if none fits.
M3Chip* FindChildForSpecific(M3Chip* chip, M3LevelSpecificsType spec_type) {
  while (chip && !M3Specifics::IsSpecificsForChip(spec_type, chip->type())) chip = chip->child;
  return chip;
}

// In the order of M3Dir: DOWN 0, UP 180, LEFT 90, RIGHT 270, and 0 for NONE or a value out of
// range.
float Angle(M3Dir side) {
  constexpr float angles[] = {0, 180, 90, 270, 0};
  return angles[Index(side)];
}

std::int32_t X(M3Dir side) {
  return ToM3Pos(side).x;
}
// The board counts y downwards and the view upwards, hence the sign: UP is (0, -1) on the board
// and gives 1.
std::int32_t Y(M3Dir side) {
  return -ToM3Pos(side).y;
}
Vec3 ToVector3(M3Dir side) {
  return {float(X(side)), float(Y(side)), 0};
}

M3HintDirection Opposite(M3HintDirection dir) {
  switch (dir) {
    case M3HintDirection::TOP: return M3HintDirection::BOTTOM;
    case M3HintDirection::BOTTOM: return M3HintDirection::TOP;
    case M3HintDirection::RIGHT: return M3HintDirection::LEFT;
    case M3HintDirection::LEFT: return M3HintDirection::RIGHT;
    default: return M3HintDirection::SELF;
  }
}

M3Pos ToM3Pos(M3HintDirection dir) {
  switch (dir) {
    case M3HintDirection::SELF: return {0, 0};
    case M3HintDirection::TOP: return {0, -1};
    case M3HintDirection::RIGHT: return {1, 0};
    case M3HintDirection::BOTTOM: return {0, 1};
    case M3HintDirection::LEFT: return {-1, 0};
  }
  // Reached only by a value outside the enum; SELF gives a zero offset instead.
  return M3Pos::None;
}

// Only the sign of the difference matters, not the distance, and a diagonal step becomes a
// vertical one.
M3HintDirection ToM3HintDirection(M3Pos from, M3Pos to) {
  if (to.y != from.y) return to.y < from.y ? M3HintDirection::TOP : M3HintDirection::BOTTOM;
  if (to.x != from.x) return to.x > from.x ? M3HintDirection::RIGHT : M3HintDirection::LEFT;
  return M3HintDirection::SELF;
}

}  // namespace game::M3Extensions
