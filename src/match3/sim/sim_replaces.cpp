// Matched chips that shrink away to make room for a special piece, and the direct edits of scripts.
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {

// The chips keep their life: they vanish together when their timers run out.
void M3Sim::Replace(Replacement repl, bool init_by_player) {
  for (M3Chip* chip : repl.chips) {
    chip->replace_sequence_ticks = Ticks(REPLACE_TIME);
    M3Cell* cell = field->cells.TryAt(chip->pos());
    // A cover takes the hit in place of the neighbours: collateral damage spreads only from cells
    // without one.
    if (cell && cell->cover)
      DamageAtCover(cell->pos, M3DamageType::COLLATERAL_MATCH);
    else
      SpreadCollateralDamage(chip, M3DamageType::COLLATERAL_MATCH, M3Pos::None);
    if (!cell) continue;
    // A chip that holds another one shields the blocker in its cell from this damage.
    if (!cell->chip || !cell->chip->child)
      DamageBlocker(cell->blocker, M3DamageType::MATCH, chip->replace_sequence_ticks);
    // The cells stay closed for longer than the chips need to shrink, so that nothing falls in,
    // and TickSpawner makes nothing there, before the new piece has had time to appear.
    cell->SetBlockForFall(chip->replace_sequence_ticks + Ticks(SPAWN_TIME_FROM_PARENT));
  }
  // The listeners must be called before the next line, which moves the chips out of repl.
  OnReplace(repl, init_by_player, combo_counter_);
  pending_replaces.push_back(std::move(repl));
}

void M3Sim::TickReplaces() {
  for (std::size_t i = pending_replaces.size(); i-- > 0;) {
    // The first chip speaks for all of them, since Replace gave them the same countdown in the
    // same tick.
    if (!pending_replaces[i].chips.front()->is_replaced) continue;
    // The entry leaves the list before any chip is destroyed, so the events that follow no longer
    // find it there.
    Replacement repl = std::move(pending_replaces[i]);
    pending_replaces.erase(pending_replaces.begin() + static_cast<std::ptrdiff_t>(i));
    for (M3Chip* chip : repl.chips) {
      ChipRemoveEvent(*chip, repl.pos, M3GoalAnimType::REPLACE);
      Destroy(chip);
    }
    // SpawnAt wants an empty cell, and repl.pos belongs to one of the matched chips, so the piece
    // can come only after the loop above.
    SpawnAt(repl.pos, assets->NewChip(repl.type, 1), M3SourceSpawn::from_replace);
    KeepSpareList(std::move(repl.chips));
  }
}

// The most recently queued position wins; the piece then lands on the lowest chip of that column.
bool M3Sim::FindNiceReplacementPos(const M3ChipList& replaceable_set, const M3PosCandidateList& pos_candidates,
                                   M3Pos& pos) {
  pos = M3Pos::None;
  // Starting from 0 means that a candidate with tick 0 is never chosen, and that of two with equal
  // ticks the first in the list stays. If nothing is found, pos remains None and the result is
  // false.
  std::uint64_t best = 0;
  for (const M3Chip* chip : replaceable_set) {
    M3PosCandidate candidate;
    if (!pos_candidates.Find(chip->pos(), candidate) || candidate.tick <= best) continue;
    best = candidate.tick;
    pos = candidate.pos;
  }
  for (const M3Chip* chip : replaceable_set)
    if (chip->pos().x == pos.x && chip->pos().y > pos.y) pos = chip->pos();
  return best != 0;
}

// DestroyAt counts the chip for the goals, and all that it holds.
bool M3Sim::DestroyAt(M3Pos pos) {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell) return false;
  M3Chip* chip = cell->chip;
  // An empty cell counts as success, because the caller wants the place free. ReplaceAt relies on
  // this.
  if (!chip) return true;
  if (!chip->can_be_damaged()) return false;
  for (M3Chip* gone = chip; gone; gone = gone->child) {
    // The chips inside take over the position of the outer one, so that their removal is reported
    // from the place where they really were. A layer with no life left is passed over.
    gone->set_pos(chip->pos());
    if (gone->life != 0) ChipRemoveEvent(*gone, pos, M3GoalAnimType::SIMPLE);
  }
  ForceDestroy(chip, true);
  return true;
}

bool M3Sim::ReplaceAt(M3Pos pos, M3Chip* chip) {
  // The old chip is destroyed first, because SpawnAt refuses an occupied place. If it can't be
  // destroyed, the new one is not placed.
  return DestroyAt(pos) && SpawnAt(pos, chip, M3SourceSpawn::from_invasion);
}

bool M3Sim::CanReplace(const M3Cell* cell, bool check_starting_boosters_protection) {
  if (!cell || (check_starting_boosters_protection && cell->conf->protected_from_starting_boosters)) return false;
  const M3Chip* chip = cell->chip;
  return chip && chip->is_idle() && !cell->IsLocked() && !IsInPotentialMatch(chip) && chip->conf->can_be_replaced &&
         IsSimpleMatchable(chip);
}

// CanInvade spares the other zones, where nobody could get at the invader.
bool M3Sim::CanInvade(const M3Cell* cell, std::uint32_t type, bool empty_cell) {
  if (!cell || !IsInActiveZone(cell->pos)) return false;
  const M3Chip* chip = cell->chip;
  if (!chip) return empty_cell;
  if (!chip->is_idle() || cell->IsLocked() || IsInPotentialMatch(chip) || chip->is_multi_cell()) return false;
  if (!chip->conf->can_be_replaced || !chip->conf->is_user_interactive) return false;
  // A chip that holds nothing can be invaded by any type. One that already holds another is spared
  // by its own type, so an invader isn't wrapped in a second of the same kind.
  return !chip->child || chip->type() != type;
}

// The invader takes the old chip as its child.
bool M3Sim::InvadeAt(M3Pos pos, M3Chip* chip, bool empty_cell) {
  M3Cell* cell = field->cells.TryAt(pos);
  M3Chip* old = cell ? cell->chip : nullptr;
  if (!old && empty_cell) return SpawnAt(pos, chip, M3SourceSpawn::from_invasion);
  if (!old || !old->is_idle()) return false;
  chip->child = old;
  old->forced_destruction = true;
  // The old chip leaves both the list and the cell before SpawnAt is called, as that needs an
  // empty cell. It lives on as the child of the invader; if SpawnAt refuses, the lines at the end
  // put it back in both places.
  std::erase(field->chips, old);
  cell->chip = nullptr;
  OnDestroy(old, old->is_child_spawned, true);
  if (SpawnAt(pos, chip, M3SourceSpawn::from_invasion)) return true;
  cell->chip = old;
  field->chips.push_back(old);
  return false;
}

bool M3Sim::ReplaceBlockerAt(M3Pos pos, M3Blocker* blocker, M3HintDirection dir) {
  // The new blocker may cover several cells, and SpawnAtBlocker needs all of them empty.
  for (M3RectIterator it(GetRectAt(pos, *blocker)); it.Next();) ForseDestroyBlockerAt(it.pos);
  return SpawnAtBlocker(pos, blocker, dir);
}

bool M3Sim::ForseDestroyBlockerAt(M3Pos pos) {
  M3Cell* cell = field->cells.TryAt(pos);
  M3Blocker* blocker = cell ? cell->blocker : nullptr;
  if (!blocker) return true;
  // The removal is reported for the goals only while there is life left, and this must be asked
  // before the life is set to 0. A cell without a blocker has already counted as success above.
  if (blocker->life != 0) RemoveEvent(blocker, blocker->goal_tag(), pos, M3GoalAnimType::SIMPLE);
  blocker->life = 0;
  blocker->is_dead = true;
  blocker->damage_sequence_ticks = 0;
  CellUnplace(blocker);
  OnDestroyBlocker(blocker, true);
  return true;
}

}  // namespace game
