// Small questions about cells, levels, goals and directions that the board, its view and its scripts share.
#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "match3/sim/board/field.h"
#include "match3/sim/spawning/spawn_spec.h"
#include "records/match3/rules.h"

namespace game {

class M3Sim;

namespace M3Extensions {

// Mechanics, for the levels that test them.
const std::vector<M3Mechanics>& all_m3_mechanics();
const std::map<M3Mechanics, M3Mechanics>& pair_m3_mechanics();  // some come in pairs
bool IsUnused(M3Mechanics mech);
// CheckMechanic tells whether the cell, or for the mechanics of a whole level the level, uses the mechanic.
bool CheckMechanic(const M3ConfLevel& conf, const M3ConfLevelCell* cell, M3Mechanics mech);

// The TryGet functions give what a cell holds, and none where there is no cell.
inline M3Chip* TryGetChip(const M3Grid<M3Cell>& cells, M3Pos pos) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell ? cell->chip : nullptr;
}
inline M3Cover* TryGetCover(const M3Grid<M3Cell>& cells, M3Pos pos) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell ? cell->cover : nullptr;
}
inline M3Barrier* TryGetBarrier(const M3Grid<M3Cell>& cells, M3Pos pos) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell ? cell->barrier : nullptr;
}
inline M3Curtain* TryGetCurtain(const M3Grid<M3Cell>& cells, M3Pos pos) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell ? cell->curtain : nullptr;
}
inline M3Mat* TryGetMat(const M3Grid<M3Cell>& cells, M3Pos pos) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell ? cell->mat : nullptr;
}
inline bool IsLocked(const M3Grid<M3Cell>& cells, M3Pos pos) {  // by a barrier or a curtain
  const M3Cell* cell = cells.TryAt(pos);
  return cell && cell->IsLocked();
}
bool IsLocked(const M3Grid<M3Cell>& cells, const M3PosList& list);  // any of them
inline bool IsLockedByBarrier(const M3Grid<M3Cell>& cells, M3Pos pos) {
  return TryGetBarrier(cells, pos);
}
inline bool IsLockedByCurtain(const M3Grid<M3Cell>& cells, M3Pos pos) {
  return TryGetCurtain(cells, pos);
}
// The IsOverlap functions tell whether a barrier or curtain that is still closed covers the whole rectangle.
bool IsOverlapWithBarrier(const std::vector<M3Barrier*>& list, const M3Rect& rect);
bool IsOverlapWithCurtain(const std::vector<M3Curtain*>& list, const M3Rect& rect);

// FindCell also finds a chip that another one holds.
M3Cell* FindCell(const M3Field& field, const M3Chip* chip);
M3GridIterator<M3Cell> GetAllChips(const M3Field& field, std::int32_t index_zone);  // -1: the whole field
M3ChipList GetNeighbours(const M3Chip& chip, const M3Grid<M3Cell>& cells);
M3ChipList GetBombNeighbours(const M3Chip& chip, const M3Grid<M3Cell>& cells);  // and theirs
bool IsAdjacent(M3Pos p1, M3Pos p2);
// A random idle chip that matches simply, one of the plain colours if there is any.
bool FindRandomRegularChipPos(M3Sim& m3, M3IRandom& rand, const std::vector<std::uint32_t>& ingore_types, M3Pos& pos);

// Goals.
M3Goals::Goal ToGoal(const M3ConfLevelGoal& conf);
const M3ConfLevelGoal* FindGoal(const std::vector<M3ConfLevelGoal>& lst, M3GoalType type, std::uint32_t id);
std::int32_t FindPriorityOfGoal(const std::vector<M3ConfGoalPriority>& priorities, M3GoalType type, std::uint32_t id);
std::vector<M3ConfLevelGoal> GetGoals(const M3ConfLevel& lvl);  // summed over fields and zones
void AddGoals(std::vector<M3ConfLevelGoal>& summed_goals, const std::vector<M3ConfLevelGoal>& goals);

// Level records.
std::int32_t CellIdx(const M3ConfLevelField& field, const M3ConfLevelCell& cell);
void OrderCellsByIdx(M3ConfLevel& lvl);
bool HasBarriers(const M3ConfLevelField& field);
bool HasCurtains(const M3ConfLevelField& field);
bool HasWalls(const M3ConfLevelField& field);
bool HasPortalsForTeleport(const M3ConfLevelField& field);
bool IsMultiCell(const M3ConfChip& conf);
std::string FindPrefabSpawnIcon(const M3ConfRules& rules, M3SpawnIcon type);
const M3ConfTutorialPreset* GetTutorial(const M3ConfLevel& level);
M3SpawnSpec ToM3SpawnSpec(const M3ConfLevelSpawnObj& c);
M3Chip* FindChildForSpecific(M3Chip* chip, M3LevelSpecificsType spec_type);

// Sides of a cell. X and Y point as the view's axes do, ToM3Pos as the board's.
constexpr std::size_t Index(M3Dir side) {
  return std::size_t(side >= M3Dir::DOWN && side <= M3Dir::NONE ? side : M3Dir::NONE);
}
constexpr M3Dir Opposite(M3Dir side) {
  constexpr M3Dir dir_opposites[] = {M3Dir::UP, M3Dir::DOWN, M3Dir::RIGHT, M3Dir::LEFT, M3Dir::NONE};
  return dir_opposites[Index(side)];
}
constexpr bool IsVertical(M3Dir side) {
  return side == M3Dir::LEFT || side == M3Dir::RIGHT;
}
constexpr M3Plane Plane(M3Dir side) {
  return IsVertical(side) ? M3Plane::Vertical : M3Plane::Horizontal;
}
constexpr M3Pos ToM3Pos(M3Dir side) {
  constexpr M3Pos offsets[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}, {0, 0}};
  return offsets[Index(side)];
}
constexpr M3Pos OppositePlanePos(M3Dir side) {  // a quarter turn from ToM3Pos
  constexpr M3Pos offsets[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {0, 0}};
  return offsets[Index(side)];
}
constexpr M3Pos ToPlanePos(M3Dir side, M3Pos pos) {  // of the line on that side of the cell
  return side == M3Dir::DOWN || side == M3Dir::RIGHT ? pos + ToM3Pos(side) : pos;
}
float Angle(M3Dir side);
std::int32_t X(M3Dir side);
std::int32_t Y(M3Dir side);
Vec3 ToVector3(M3Dir side);

M3HintDirection Opposite(M3HintDirection dir);
M3Pos ToM3Pos(M3HintDirection dir);
M3HintDirection ToM3HintDirection(M3Pos from, M3Pos to);  // rows are compared first

}  // namespace M3Extensions

// Looks for targets of a rocket: cells in row order that are neither locked nor marked.
class M3GridIteratorForRocket {
 public:
  M3GridIteratorForRocket(const M3Grid<M3Cell>& grid, std::int32_t start_x, std::int32_t start_y, std::int32_t width,
                          std::int32_t height)
      : it(grid, start_x, start_y, width, height) {}

  bool Next() {
    while (it.Next()) {
      item = it.item;
      if (!item->IsLocked() && !item->HasAnyMark()) return true;
    }
    return false;
  }

  M3Cell* item = nullptr;

 private:
  M3GridIterator<M3Cell> it;
};

}  // namespace game
