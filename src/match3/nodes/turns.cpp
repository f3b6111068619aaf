/*
 * Gives scripts control over the turns left, the input lock, pauses and random draws of a board.
 * The plain functions pass straight through to the simulation. The waiting ones are coroutines
 * that look at the board once a tick and end when their condition holds. Draws go through m3.rand,
 * which a script can swap for a clone and later put back.
 */
#include "match3/nodes/board_natives.h"
#include "match3/nodes/durations.h"
#include "match3/sim/spawning/random.h"

namespace game {
namespace {

void Script_M3AddTurns(M3Sim& m3, std::int32_t amount) {
  m3.AddTurns(amount);
}
std::int32_t Script_M3GetTurnsLeft(M3Sim& m3) {
  return m3.turns_left();
}
void Script_M3DecTurnsLeft(M3Sim& m3) {
  m3.DecTurnsLeft();
}

void Script_M3BlockInput(M3Sim& m3, bool enable) {
  m3.BlockInput(enable);
}
// Looks before it waits, so it ends without losing a tick when the input is already free.
Wait<> Script_M3WaitUnblockInput(M3Sim& m3) {
  while (m3.block_input != 0) co_await NextTick{};
}

bool Script_M3IsIdleState(M3Sim& m3, bool check_marks) {
  return m3.IsIdle({.check_marks = check_marks});
}

// Rest counts once it has lasted for two ticks in a row.
Wait<> Script_M3WaitIdleState(M3Sim& m3, bool check_marks) {
  for (int checks_left = 2;; co_await NextTick{}) {
    // Any unrest sets the count back to 2: idle, busy, idle, idle gives 1, 2, 1, 0 and ends at the
    // fourth look.
    checks_left = m3.IsIdle({.check_marks = check_marks}) ? checks_left - 1 : 2;
    if (checks_left == 0) co_return;
  }
}

Wait<> Script_M3WaitCellNotEmpty(M3Sim& m3, M3Pos pos) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  // A position without a cell could never be filled, so the wait fails instead of going on
  // forever.
  if (!cell) co_await Fail{};
  while (!cell->chip) co_await NextTick{};
}

Wait<> Script_M3WaitFixed(M3Sim& m3, std::int32_t p, std::int32_t f) {
  // With zero ticks or fewer the loop is skipped and the script goes on at once.
  for (std::int32_t ticks = TicksFromParts(m3, p, f); ticks > 0; --ticks) co_await NextTick{};
}

std::int32_t Script_M3RandRange(M3Sim& m3, std::int32_t p1, std::int32_t p2) {
  return m3.rand->GetRandomRange(p1, p2);
}

// M3RandClone lets draws leave the original as it is, until that comes back.
std::shared_ptr<M3IRandom> Script_M3RandClone(M3Sim& m3) {
  // The temporary generator keeps the current one next to its clone. Cloning twice therefore nests
  // them, and each step back undoes one layer.
  m3.rand = std::make_shared<M3TmpRand>(m3.rand, m3.rand->Clone());
  return m3.rand;
}
void Script_M3RandSetOriginalFromClone(M3Sim& m3, M3IRandom* rnd) {
  // A null or a generator that isn't temporary changes nothing.
  if (const auto* temporary = dynamic_cast<M3TmpRand*>(rnd)) m3.rand = temporary->orig();
}

}  // namespace

const NativeList& TurnNatives() {
  static const NativeList natives{
      Fn("M3RandRange", Script_M3RandRange, {"m3", "p1", "p2"}),
      Fn("M3RandClone", Script_M3RandClone, {"m3"}),
      Fn("M3RandSetOriginalFromClone", Script_M3RandSetOriginalFromClone, {"m3", "rnd"}),
      Fn("M3WaitFixed", Script_M3WaitFixed, {"m3", "p", "f"}),
      Fn("M3AddTurns", Script_M3AddTurns, {"m3", "amount"}),
      Fn("M3GetTurnsLeft", Script_M3GetTurnsLeft, {"m3"}),
      Fn("M3DecTurnsLeft", Script_M3DecTurnsLeft, {"m3"}),
      Fn("M3BlockInput", Script_M3BlockInput, {"m3", "enable"}),
      Fn("M3WaitUnblockInput", Script_M3WaitUnblockInput, {"m3"}),
      Fn("M3WaitIdleState", Script_M3WaitIdleState, {"m3", "check_marks"}, true),
      Fn("M3WaitCellNotEmpty", Script_M3WaitCellNotEmpty, {"m3", "pos"}),
      Fn("M3IsIdleState", Script_M3IsIdleState, {"m3", "check_marks"}, true),
  };
  return natives;
}

}  // namespace game
