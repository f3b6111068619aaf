/*
 * Gives scripts single hits on the match-3 board: they strike a cell or all its layers, ask
 * beforehand whether a strike could work, and change a chip's damage countdowns. Marks tie the
 * calls together: a script puts a number on a cell, later finds or waits for the cell by that
 * number, and strikes it. A chip has room for one mark, with 0 for none, while cells take theirs
 * through AddMark and RemoveMark.
 */
#include "match3/nodes/board_natives.h"
#include "match3/nodes/durations.h"
#include "match3/sim/extensions.h"

namespace game {
namespace {

M3DamageResponse Script_M3DamageAt(M3Sim& m3, M3Pos pos, M3DamageType damage_type, std::uint32_t source_type) {
  return m3.DamageAt(pos, damage_type, M3Pos::None, source_type);
}

bool Script_M3CanDamageAt(M3Sim& m3, M3Pos pos, M3DamageType damage_type) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  // Either layer is enough: with a chip that resists and a cover that does not, the answer is
  // true. A position without a cell answers false.
  return cell && (m3.CanDamageChip(cell->chip, damage_type) || m3.CanDamageCover(cell->cover, damage_type));
}
bool Script_M3CanDamageAllLayersAt(M3Sim& m3, M3Pos pos, M3DamageType damage_type) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  return cell && m3.CanDamageAllLayersAt(cell, damage_type);
}
M3DamageResponse Script_M3DamageAllLayersAt(M3Sim& m3, M3Pos pos, M3DamageType damage_type) {
  return m3.DamageAllLayersAt(pos, damage_type, M3Pos::None, M3Pos::None);
}

void Script_M3DamageMarkedCell(M3Sim& m3, std::uint32_t mark, M3DamageType damage_type) {
  M3Cell* cell = m3.FindMarkedCell(mark);
  if (!cell) return;
  m3.DamageAt(cell->pos, damage_type);
  cell->RemoveMark(mark);
  // The chip is read only after the hit, so this is whatever stands there by then. A chip that
  // bears another number keeps it.
  if (cell->chip && cell->chip->mark == mark) cell->chip->mark = 0;
}

// A hit may change the board, even to its next field: it is looked at anew for each cell.
void Script_M3DamageAllMarkedChips(M3Sim& m3, std::uint32_t mark, M3DamageType damage_type) {
  for (std::int32_t y = 0; y < m3.field->cells.Height; ++y)
    for (std::int32_t x = 0; x < m3.field->cells.Width; ++x) {
      M3Cell* cell = m3.field->cells.TryAt({x, y});
      if (!cell) continue;
      if (cell->chip && cell->chip->mark == mark) {
        // Cleared before the hit, since afterwards the cell may hold another chip or none.
        cell->chip->mark = 0;
        m3.DamageAt(cell->pos, damage_type);
      }
      if (cell->HasMark(mark)) {
        cell->RemoveMark(mark);
        m3.DamageAt(cell->pos, damage_type);
      }
    }
}

void Script_M3DamageSetSequenceTicks(M3Sim& m3, M3Chip* chip, std::int32_t p, std::int32_t f, Operator op) {
  // With 30 ticks left and 20 given, EQUALITY leaves 20, MAX 30 and ADD 50.
  if (chip) ChangeTicks(chip->damage_sequence_ticks, TicksFromParts(m3, p, f), op);
}
void Script_M3DamageCooldownSetSequenceTicks(M3Sim& m3, M3Chip* chip, std::int32_t p, std::int32_t f, Operator op) {
  if (chip) ChangeTicks(chip->damage_cooldown_sequence_ticks, TicksFromParts(m3, p, f), op);
}

M3Chip* Script_M3FindMarkedChip(M3Sim& m3, std::uint32_t mark) {
  return m3.FindMarkedChip(mark);
}
M3Cell* Script_M3FindMarkedCell(M3Sim& m3, std::uint32_t mark) {
  return m3.FindMarkedCell(mark);
}

Wait<M3Cell*> Script_M3WaitMarkedCell(M3Sim& m3, std::uint32_t mark) {
  // The search comes before the wait, so a cell that is already marked is answered in the same
  // tick. There is no time limit: without such a cell the script goes on waiting.
  M3Cell* cell = nullptr;
  while (!(cell = m3.FindMarkedCell(mark))) co_await NextTick{};
  co_return cell;
}

void Script_M3AddMarkCell(M3Sim& m3, M3Pos pos, std::uint32_t mark) {
  if (M3Cell* cell = m3.field->cells.TryAt(pos)) cell->AddMark(mark);
}
void Script_M3RemoveMarkCell(M3Sim& m3, std::uint32_t mark) {
  if (M3Cell* cell = m3.FindMarkedCell(mark)) cell->RemoveMark(mark);
}
void Script_M3RemoveMarkInChip(M3Chip* m3_chip) {
  if (m3_chip) m3_chip->mark = 0;
}

}  // namespace

const NativeList& DamageNatives() {
  static const NativeList natives{
      Fn("M3DamageAt", Script_M3DamageAt, {"m3", "pos", "damage_type", "source_type"}, 0),
      Fn("M3CanDamageAt", Script_M3CanDamageAt, {"m3", "pos", "damage_type"}),
      Fn("M3CanDamageAllLayersAt", Script_M3CanDamageAllLayersAt, {"m3", "pos", "damage_type"}),
      Fn("M3DamageAllLayersAt", Script_M3DamageAllLayersAt, {"m3", "pos", "damage_type"}),
      Fn("M3DamageMarkedCell", Script_M3DamageMarkedCell, {"m3", "mark", "damage_type"}),
      Fn("M3DamageAllMarkedChips", Script_M3DamageAllMarkedChips, {"m3", "mark", "damage_type"}),
      Fn("M3DamageSetSequenceTicks", Script_M3DamageSetSequenceTicks, {"m3", "chip", "p", "f", "op"},
         Operator::EQUALITY),
      Fn("M3DamageCooldownSetSequenceTicks", Script_M3DamageCooldownSetSequenceTicks, {"m3", "chip", "p", "f", "op"},
         Operator::EQUALITY),
      Fn("M3FindMarkedChip", Script_M3FindMarkedChip, {"m3", "mark"}),
      Fn("M3FindMarkedCell", Script_M3FindMarkedCell, {"m3", "mark"}),
      Fn("M3WaitMarkedCell", Script_M3WaitMarkedCell, {"m3", "mark"}),
      Fn("M3AddMarkCell", Script_M3AddMarkCell, {"m3", "pos", "mark"}),
      Fn("M3RemoveMarkCell", Script_M3RemoveMarkCell, {"m3", "mark"}),
      Fn("M3RemoveMarkInChip", Script_M3RemoveMarkInChip, {"m3_chip"}),
  };
  return natives;
}

}  // namespace game
