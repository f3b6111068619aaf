#include "match3/nodes/board_natives.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

bool Script_M3IsChip(M3ICellObject* obj) {
  return dynamic_cast<M3Chip*>(obj) != nullptr;
}
bool Script_M3IsRider(M3ICellObject* obj) {
  return dynamic_cast<M3Rider*>(obj) != nullptr;
}

// M3ChipsGetAllByType lists one chip per cell: the outer one, or the one inside of it when only that has the type.
std::vector<M3Chip*> Script_M3ChipsGetAllByType(M3Sim& m3, std::uint32_t type) {
  std::vector<M3Chip*> chips;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (!chip || !chip->is_alive()) continue;
    if (chip->type() == type)
      chips.push_back(chip);
    else if (chip->child && chip->child->type() == type)
      chips.push_back(chip->child);
  }
  return chips;
}

void Script_M3ChipsMoveOnBelt(M3Sim& m3, M3Belts type) {
  m3.MoveChipsOnBelt(KindOf(type));
}
void Script_M3SwapNoMatch(M3Sim& m3, M3Pos pos1, M3Pos pos2) {
  for (M3Pos pos : {pos1, pos2}) native::Required(m3.field->cells.TryAt(pos));
  m3.SwapNoMatch(pos1, pos2);
}

// The board hears of a swap in the moment that its chips come to rest: the match that they make goes first.
Wait<> Script_M3WaitIdleCell(M3Sim& m3, M3Pos pos) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  while (!cell || !cell->IsIdle() || m3.IsInPotentialMatch(cell->chip)) co_await NextTick{};
}

bool Script_M3ChipIsSimpleMatchable(M3Sim& m3, M3Pos pos) {
  const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
  return !chip || m3.IsSimpleMatchable(chip);
}

M3Dir Script_M3GetGravity(M3Sim& m3, M3Pos pos) {
  M3Dir gravity = M3Dir::DOWN;
  return m3.TryGetGravity(pos, gravity) ? gravity : M3Dir::DOWN;
}
bool Script_M3GravityIsOnlyDefault(M3Sim& m3) {
  for (const M3Cell& cell : m3.field->all_cells())
    if (cell.gravity != M3Dir::DOWN) return false;
  return true;
}

// These rotations turn an effect that flies from one cell to another, or along the gravity.
float Script_M3UIGetRotationZVFXMove(M3Pos pos1, M3Pos pos2) {
  constexpr float angles[3][3] = {{-135, -90, -45}, {180, 0, 0}, {135, 90, 45}};  // by column, then by row
  const auto sign = [](std::int32_t from, std::int32_t to) { return (to > from) - (to < from) + 1; };
  return angles[sign(pos1.x, pos2.x)][sign(pos1.y, pos2.y)];
}
float Script_M3UIGetRotationZVFXGravity(M3Dir gravity) {
  switch (gravity) {
    case M3Dir::DOWN: return -90;
    case M3Dir::UP: return 90;
    case M3Dir::LEFT: return 180;
    default: return 0;
  }
}

}  // namespace

const NativeList& ChipNatives() {
  static const NativeList natives{
      Fn("M3IsChip", Script_M3IsChip, {"obj"}),
      Fn("M3IsRider", Script_M3IsRider, {"obj"}),
      Fn("M3ChipsGetAllByType", Script_M3ChipsGetAllByType, {"m3", "type"}),
      Fn("M3ChipsMoveOnBelt", Script_M3ChipsMoveOnBelt, {"m3", "type"}),
      Fn("M3SwapNoMatch", Script_M3SwapNoMatch, {"m3", "pos1", "pos2"}),
      Fn("M3WaitIdleCell", Script_M3WaitIdleCell, {"m3", "pos"}),
      Fn("M3ChipIsSimpleMatchable", Script_M3ChipIsSimpleMatchable, {"m3", "pos"}),
      Fn("M3GravityIsOnlyDefault", Script_M3GravityIsOnlyDefault, {"m3"}),
      Fn("M3GetGravity", Script_M3GetGravity, {"m3", "pos"}),
      Fn("M3UIGetRotationZVFXMove", Script_M3UIGetRotationZVFXMove, {"pos1", "pos2"}),
      Fn("M3UIGetRotationZVFXGravity", Script_M3UIGetRotationZVFXGravity, {"gravity"}),
  };
  return natives;
}

}  // namespace game
