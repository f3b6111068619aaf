// Searches for the place where a booster, honey or foam goes next. The draws and their order are rules of the game.
#include "match3/nodes/searches.h"

#include "match3/nodes/board_natives.h"
#include "match3/nodes/board_parts.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

// The chips come in the order of the zone's iterator. PickRandom draws an index into this list, so
// another order would give another chip for the same draw.
M3ChipList GetCandidatesForReplacement(M3Sim& m3, std::uint32_t type, bool check_starting_boosters_protection) {
  M3ChipList chips;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();) {
    const M3Cell* cell = it.item;
    if (check_starting_boosters_protection && cell->cover) continue;
    if (m3.CanReplace(cell, check_starting_boosters_protection) && cell->chip && cell->chip->type() != type)
      chips.push_back(cell->chip);
  }
  return chips;
}

namespace {

using Neighbours = std::vector<M3Pos>;

// The order is left, right, above, below, and TryAround draws indexes into it, so it must not
// change. Positions may lie off the board: those who use them have to check.
Neighbours NeighboursOf(M3Pos pos) {
  return {pos.to_left(), pos.to_right(), pos.to_above(), pos.to_below()};
}

// An empty list gives null and takes no draw, while a list of one still calls DrawIndex.
M3Chip* PickRandom(M3Sim& m3, const M3ChipList& chips) {
  if (chips.empty()) return nullptr;
  return chips[m3.rand->DrawIndex(chips.size())];
}

// The walk uses the game's own generator, not a copy. It covers the active zone's rectangle, but
// neighbours of its cells may lie outside, hence the extra IsInActiveZone checks in the searches.
M3GridRandAllIterator<M3Cell> RandomWalk(M3Sim& m3) {
  return {m3.field->cells, *m3.rand, m3.GetActiveZoneRect()};
}

// TryAround finds any neighbour that passes, and tries each once.
template <class Check>
bool TryAround(M3Sim& m3, M3Pos center, M3Pos& target, Check check) {
  // A neighbour that fails is erased, so the draws go over 4, then 3, then 2, then 1 positions
  // until one passes. The target is overwritten on every try and means something only when the
  // result is true.
  for (Neighbours left = NeighboursOf(center); !left.empty();) {
    const auto it = left.begin() + static_cast<std::ptrdiff_t>(m3.rand->DrawIndex(left.size()));
    target = *it;
    if (check(target, center)) return true;
    left.erase(it);
  }
  return false;
}

M3Chip* Script_M3FindChipForReplace(M3Sim& m3, std::uint32_t type, bool check_starting_boosters_protection) {
  return PickRandom(m3, GetCandidatesForReplacement(m3, type, check_starting_boosters_protection));
}

// The chips around a group of one type.
struct Surroundings {
  // A flood fill: chips of the type widen the group, others become candidates. The center's own
  // type isn't looked at, so the fill starts from whatever stands there. Noting a position before
  // its checks is what ends the recursion.
  void FillAround(M3Pos center) {
    for (M3Pos pos : NeighboursOf(center)) {
      if (checked_positions.Has(pos)) continue;
      checked_positions.push_back(pos);
      const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
      if (!chip || !chip->is_idle() || !m3.IsInActiveZone(pos) || m3.field->IsLockedWay(pos, center)) continue;
      // The chip's own position is what gets listed, and listed once, so a chip met from two sides
      // doesn't get a double chance in the draw.
      if (chip->type() == type)
        FillAround(chip->pos());
      else if (!available_positions.Has(chip->pos()))
        available_positions.push_back(chip->pos());
    }
  }

  M3Sim& m3;
  std::uint32_t type;
  M3PosList available_positions, checked_positions;
};

M3Chip* Script_M3FindChipForReplaceAround(M3Sim& m3, std::uint32_t type, M3Pos pos, std::vector<M3Pos> mark_positions) {
  Surroundings group{m3, type, {}, {}};
  group.FillAround(pos);
  // All groups share the two lists, so the marked positions add to the surroundings of the first
  // one without repeating cells that were already looked at.
  for (M3Pos marked : mark_positions) group.FillAround(marked);
  M3ChipList chips;
  for (M3Pos available : group.available_positions) {
    const M3Cell* cell = m3.field->cells.TryAt(available);
    if (m3.CanReplace(cell, false)) chips.push_back(cell->chip);
  }
  return PickRandom(m3, chips);
}

std::tuple<bool, M3Pos> Script_M3FindRandomChipReplacePos(M3Sim& m3) {
  for (auto it = RandomWalk(m3); it.Next();)
    if (const M3Chip* chip = it.item->chip; chip && chip->is_idle() && m3.IsSimpleMatchable(chip))
      return {true, chip->pos()};
  return {false, M3Pos()};
}

bool IsHoney(const M3Blocker* blocker) {
  return blocker && blocker->type() == KindOf(M3ChipsBlocker::honey);
}

// Gives whether a place was found, the cell that the honey goes to and the cell that it comes
// from.
std::tuple<bool, M3Pos, M3Pos> Script_M3FindHoneySpreadPos(M3Sim& m3) {
  const auto check = [&](M3Pos pos, M3Pos from) {
    const M3Cell* cell = m3.field->cells.TryAt(pos);
    // Honey needs a cell with an idle chip and neither a blocker nor a belt. A null cell is a
    // neighbour off the board.
    if (!cell || cell->blocker || cell->belt || !cell->chip || !cell->chip->is_idle()) return false;
    return m3.IsInActiveZone(pos) && !m3.field->IsLockedWay(pos, from) &&
           (m3.IsSimpleMatchable(cell->chip) || cell->chip->conf->welcomes_invaders);
  };
  if (M3Blackboard* blackboard = FindBlackboard(m3)) {
    // A target set on the blackboard goes first and needs no draw from these searches, as its four
    // neighbours are tried in their fixed order.
    const M3Pos wanted = blackboard->GetDefaultHoneyTarget();
    if (!wanted.is_none())
      for (M3Pos from : NeighboursOf(wanted)) {
        const M3Cell* cell = m3.field->cells.TryAt(from);
        if (!cell || !IsHoney(cell->blocker) || !cell->blocker->is_idle() || !check(wanted, from)) continue;
        // The wish is cleared only once it is fulfilled. If no idle honey next to it can spread
        // there, it stays for a later call and the random search goes on.
        blackboard->ResetDefaultHoneyTarget();
        return {true, wanted, from};
      }
  }
  M3Pos target;
  for (auto it = RandomWalk(m3); it.Next();) {
    const M3Cell& cell = *it.item;
    // Honey beneath a chip spreads only if that chip's configuration lets it, while honey in a
    // cell without a chip may always try.
    if (!IsHoney(cell.blocker) || (cell.chip && !cell.chip->conf->spred_invaders)) continue;
    if (TryAround(m3, cell.blocker->pos(), target, check)) return {true, target, cell.blocker->pos()};
  }
  return {false, M3Pos(), M3Pos()};
}

// Works like the search for honey, but foam takes the place of a chip: the neighbour must be
// replaceable and simply matchable, and the way is checked by the rules for moving chips. Where
// the foam comes from isn't told.
std::tuple<bool, M3Pos> Script_M3FindFoamSpreadPos(M3Sim& m3) {
  const auto is_foam = [](const M3Chip* chip) { return chip && chip->type() == KindOf(M3Chips::foam); };
  const auto check = [&](M3Pos pos, M3Pos from) {
    const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    return chip && chip->is_idle() && m3.IsInActiveZone(pos) && !m3.field->IsLockedWayForMovementOfChips(pos, from) &&
           chip->conf->can_be_replaced && m3.IsSimpleMatchable(chip);
  };
  if (M3Blackboard* blackboard = FindBlackboard(m3)) {
    const M3Pos wanted = blackboard->GetDefaultFoamTarget();
    if (!wanted.is_none())
      for (M3Pos from : NeighboursOf(wanted)) {
        const M3Chip* foam = M3Extensions::TryGetChip(m3.field->cells, from);
        if (!is_foam(foam) || !foam->is_idle() || !check(wanted, from)) continue;
        blackboard->ResetDefaultFoamTarget();
        return {true, wanted};
      }
  }
  M3Pos target;
  // The first foam of the random walk that has a fitting neighbour wins. Foam without one has
  // still used up its four draws, or fewer if it passes sooner.
  for (auto it = RandomWalk(m3); it.Next();)
    if (is_foam(it.item->chip) && TryAround(m3, it.item->chip->pos(), target, check)) return {true, target};
  return {false, M3Pos()};
}

}  // namespace

// The list is built on the first call and the same one is handed out from then on.
const NativeList& SearchNatives() {
  static const NativeList natives{
      Fn("M3FindChipForReplace", Script_M3FindChipForReplace, {"m3", "type", "check_starting_boosters_protection"},
         false),
      Fn("M3FindChipForReplaceAround", Script_M3FindChipForReplaceAround, {"m3", "type", "pos", "mark_positions"}),
      Fn("M3FindRandomChipReplacePos", Script_M3FindRandomChipReplacePos, {"m3"}),
      Fn("M3FindHoneySpreadPos", Script_M3FindHoneySpreadPos, {"m3"}),
      Fn("M3FindFoamSpreadPos", Script_M3FindFoamSpreadPos, {"m3"}),
  };
  return natives;
}

}  // namespace game
