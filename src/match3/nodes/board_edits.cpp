/*
 * Gives scripts the functions that look up, make, place and block what stands in the cells of a
 * running board. Most are thin calls into M3Sim; what they add are checks on what a script may
 * hand over. A new piece is made first, without a place, and put on the board by a second call to
 * InvadeAt or ReplaceAt, which both pass it through NewAt. BoardEditNatives binds each function to
 * its script name and argument names.
 */
#include "match3/nodes/board_natives.h"
#include "match3/nodes/durations.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

M3Chip* Script_M3GetChip(M3Sim& m3, M3Pos pos) {
  return M3Extensions::TryGetChip(m3.field->cells, pos);
}

// Made here, placed by whoever asked for it.
M3Chip* Script_M3NewChip(M3Sim& m3, std::uint32_t type, std::uint32_t life) {
  // The zero position is only a filler until the piece is placed.
  return m3.CreateChip(type, M3Pos::Zero, std::int32_t(life));
}
M3Chip* Script_M3NewChipEx(M3Sim& m3, M3SpawnSpec obj) {
  return m3.CreateChip(obj, M3Pos::Zero);
}
M3Blocker* Script_M3NewBlocker(M3Sim& m3, std::uint32_t type) {
  return m3.assets->NewBlocker(type, 0);
}
M3Pos Script_M3NewPos(std::int32_t x, std::int32_t y) {
  return {x, y};
}

const M3ConfChip* Script_M3GetConfChip(M3Sim& m3, std::uint32_t type) {
  return &m3.assets->GetConfChip(type);
}

std::int32_t Script_M3CountCellObjects(M3Sim& m3, std::uint32_t type, bool count_marked) {
  M3CellObjectSpecification spec;
  spec.type = type;
  spec.marked = count_marked;
  spec.alive = true;
  return m3.CountCellObjects(spec);
}

// Answers with two values: whether a chip may come here, and the one standing there now. No cell
// gives false and null, an empty cell true and null; an occupied one depends on CanReplace, and
// its chip is returned either way.
std::tuple<bool, M3Chip*> Script_M3CanSpawnChip(M3Sim& m3, M3Pos pos) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  if (!cell) return {false, nullptr};
  if (!cell->chip) return {true, nullptr};
  return {m3.CanReplace(cell, false), cell->chip};
}

bool Script_M3CanInvadeAt(M3Sim& m3, M3Pos pos, M3Chips type, bool empty_cell) {
  return m3.CanInvade(m3.field->cells.TryAt(pos), KindOf(type), empty_cell);
}

// NewAt lets only a new piece onto the board: another would stand in two cells, or hold itself.
M3Chip* NewAt(M3Sim& m3, M3Pos pos, M3Chip& chip) {
  // The list alone would not do: the loop also walks down the chain of children in the target
  // cell, so a piece held inside another there is refused as well. An empty cell ends the loop at
  // once.
  bool is_there = std::ranges::count(m3.field->chips, &chip) != 0;
  for (const M3Chip* held = Script_M3GetChip(m3, pos); held; held = held->child) is_there |= held == &chip;
  if (is_there) throw Error("The piece for " + pos.ToString() + " is on the board already");
  return &chip;
}
bool Script_M3InvadeAt(M3Sim& m3, M3Pos pos, M3Chip& chip, bool empty_cell) {
  return m3.InvadeAt(pos, NewAt(m3, pos, chip), empty_cell);
}
bool Script_M3ReplaceAt(M3Sim& m3, M3Pos pos, M3Chip& chip) {
  return m3.ReplaceAt(pos, NewAt(m3, pos, chip));
}
bool Script_M3ReplaceBlockerAt(M3Sim& m3, M3Pos pos, M3Pos pos_from, M3Blocker& blocker) {
  // Once the game is over no blocker is placed, and the script gets false instead of an error.
  if (m3.IsGameOver(false)) return false;
  return m3.ReplaceBlockerAt(pos, &blocker, M3Extensions::ToM3HintDirection(pos_from, pos));
}

void Script_M3ForceDestroyChip(M3Sim& m3, M3Chip* chip) {
  m3.DestroyChip(chip, false);
}
void Script_M3SwallowChip(M3Sim& m3, M3Chip& chip) {
  m3.SwallowChip(chip);
}
void Script_M3RiderAdd(M3Sim& m3, M3Chip* chip, M3ChipsRider type) {
  // A null chip is passed over here, unlike in the functions that take the chip by reference.
  if (chip) m3.SpawnRider(chip, m3.assets->NewRider(KindOf(type)));
}

M3Chip* Script_M3FindChipWithoutRiders(M3Sim& m3) {
  M3ChipList chips;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    M3Chip* chip = it.item->chip;
    if (chip && chip->is_idle() && m3.IsSimpleMatchable(chip) && !chip->rider) chips.push_back(chip);
  }
  // With no candidate the generator is left alone; a draw is taken only when there is something to
  // choose from.
  if (chips.empty()) return nullptr;
  return chips[m3.rand->DrawIndex(chips.size())];
}

void Script_M3BlockChip(M3Chip& chip, bool enable) {
  // A count and not a flag: two blocks need two releases, so callers must pair them.
  chip.block += enable ? 1 : -1;
}

void Script_M3SetBlockForGravity(M3Sim& m3, M3Pos pos, std::int32_t p, std::int32_t f, Operator op) {
  M3Cell* cell = m3.field->cells.TryAt(pos);
  if (!cell) return;
  const std::int32_t ticks = TicksFromParts(m3, p, f);
  // The flag says whether the value is set outright or only if it is larger. With 12 ticks left
  // and 10 given, EQUALITY makes 10, MAX keeps 12 and ADD makes 22; another operator changes
  // nothing.
  if (op == Operator::EQUALITY) cell->SetBlockForFall(ticks, true);
  if (op == Operator::MAX) cell->SetBlockForFall(ticks, false);
  if (op == Operator::ADD) cell->SetBlockForFall(ticks + cell->block_for_fall_sequence_ticks, true);
}

void Script_M3ShuffleBlock(M3Sim& m3) {
  m3.PushBlockShuffles();
}
void Script_M3ShuffleUnblock(M3Sim& m3) {
  m3.PopBlockShuffles();
}

void Script_M3ActivateAt(M3Sim& m3, M3Pos pos) {
  m3.TryActivateAt(pos);
}

std::vector<M3Chip*> Script_M3FindBombs(M3Sim& m3) {
  std::vector<M3Chip*> bombs;
  // Bombs that are not idle are left out, and the result follows the order of the active zone's
  // iterator.
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (M3Chip* chip = it.item->chip; chip && chip->is_idle() && m3.IsBomb(chip->type())) bombs.push_back(chip);
  return bombs;
}

float Script_M3GetFieldSwitchTime() {
  return FIELD_SWITCH_TIME.ToFloat();
}

void Script_M3Log(M3Sim*, std::string) {}  // for whoever reads the script

}  // namespace

const NativeList& BoardEditNatives() {
  // Built at the first call and kept. A value after the argument names fills in the last argument
  // when a script leaves it out: M3NewChip with two arguments makes a chip with life 1.
  static const NativeList natives{
      Fn("M3GetChip", Script_M3GetChip, {"m3", "pos"}),
      Fn("M3NewChip", Script_M3NewChip, {"m3", "type", "life"}, 1),
      Fn("M3NewChipEx", Script_M3NewChipEx, {"m3", "obj"}),
      Fn("M3NewBlocker", Script_M3NewBlocker, {"m3", "type"}),
      Fn("M3NewPos", Script_M3NewPos, {"x", "y"}),
      Fn("M3GetConfChip", Script_M3GetConfChip, {"m3", "type"}),
      Fn("M3CountCellObjects", Script_M3CountCellObjects, {"m3", "type", "count_marked"}, true),
      Fn("M3CanSpawnChip", Script_M3CanSpawnChip, {"m3", "pos"}),
      Fn("M3CanInvadeAt", Script_M3CanInvadeAt, {"m3", "pos", "type", "empty_cell"}),
      Fn("M3InvadeAt", Script_M3InvadeAt, {"m3", "pos", "chip", "empty_cell"}, false),
      Fn("M3ReplaceAt", Script_M3ReplaceAt, {"m3", "pos", "chip"}),
      Fn("M3ReplaceBlockerAt", Script_M3ReplaceBlockerAt, {"m3", "pos", "pos_from", "blocker"}),
      Fn("M3ForceDestroyChip", Script_M3ForceDestroyChip, {"m3", "chip"}),
      Fn("M3SwallowChip", Script_M3SwallowChip, {"m3", "chip"}),
      Fn("M3RiderAdd", Script_M3RiderAdd, {"m3", "chip", "type"}),
      Fn("M3FindChipWithoutRiders", Script_M3FindChipWithoutRiders, {"m3"}),
      Fn("M3BlockChip", Script_M3BlockChip, {"chip", "enable"}),
      Fn("M3SetBlockForGravity", Script_M3SetBlockForGravity, {"m3", "pos", "p", "f", "op"}, Operator::EQUALITY),
      Fn("M3ShuffleBlock", Script_M3ShuffleBlock, {"m3"}),
      Fn("M3ShuffleUnblock", Script_M3ShuffleUnblock, {"m3"}),
      Fn("M3ActivateAt", Script_M3ActivateAt, {"m3", "pos"}),
      Fn("M3FindBombs", Script_M3FindBombs, {"m3"}),
      Fn("M3GetFieldSwitchTime", Script_M3GetFieldSwitchTime),
      Fn("M3Log", Script_M3Log, {"m3", "msg"}),
  };
  return natives;
}

}  // namespace game
