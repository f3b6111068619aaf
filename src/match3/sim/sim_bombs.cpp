// Bombs are the chips with a bomb handler. Two of them swapped may make a combo.
#include "match3/sim/board/kinds.h"
#include "match3/sim/sim.h"

namespace game {

// Keeps the handlers of single bombs and of bomb pairs, and sets bombs off. Handlers are declared
// first, one per chip type and one per unordered pair; a swap of two bombs can then be looked up
// with TryMatchCombo and carried out by ExplodeCombo, while TryActivateAt fires a single bomb on
// the player's behalf. The combo counter is closed separately, from TickCombo, once the board is
// idle.
int M3Sim::BombCombo::Matches(std::uint32_t t1, std::uint32_t t2) const {
  if (t1 == type1 && t2 == type2) return 1;
  // 1 means the declared order, 2 the reverse; two equal types give 1.
  return t1 == type2 && t2 == type1 ? 2 : 0;
}

void M3Sim::DeclareBomb(std::uint32_t type, BombCb cb) {
  if (!type2bomb.emplace(type, std::move(cb)).second)
    throw Error("the chip " + KindName(type) + " has a bomb handler already");
}

bool M3Sim::IsActivatableBomb(const M3Chip* chip) const {
  return chip && chip->conf->can_be_activated && IsBomb(chip->type());
}

// The lookup ignores order, so declaring (B, A) after (A, B) throws as well.
void M3Sim::DeclareCombo(std::uint32_t type1, std::uint32_t type2, BombCb cb) {
  if (TryMatchCombo(type1, type2))
    throw Error("the combo of " + KindName(type1) + " and " + KindName(type2) + " is declared twice");
  bomb_combos.push_back({type1, type2, std::move(cb)});
}

// The pointer leads into bomb_combos, so treat it as valid only until the next DeclareCombo.
const M3Sim::BombCombo* M3Sim::TryMatchCombo(std::uint32_t type1, std::uint32_t type2) const {
  for (const BombCombo& combo : bomb_combos)
    if (combo.Matches(type1, type2) != 0) return &combo;
  return nullptr;
}

// The bombs' own effects do not run: the combo's script does everything.
void M3Sim::ExplodeCombo(M3Chip* c1, M3Chip* c2, const BombCombo& combo) {
  const M3Action action = M3Action::NewCombo(c1, c2, c1->pos(), c2->pos());
  // The tracker stays in scope to the end, so it spans both the damage below and the combo's
  // callback.
  const TrackerScope tracker(*this, CheckBombDamageTrackerForMats(action));
  const M3Cell* cell1 = field->cells.At(action.pos);
  const M3Cell* cell2 = field->cells.At(action.pos2);
  OnCombo(c1, c2);
  DoDamage(c1, M3DamageType::MATCH, 1);
  DoDamage(c2, M3DamageType::MATCH, 1);
  DamageBlocker(cell1->blocker, M3DamageType::BOMB_DIRECT, c1->damage_sequence_ticks);
  DamageBlocker(cell2->blocker, M3DamageType::BOMB_DIRECT, c2->damage_sequence_ticks);
  combo.cb(action);
}

bool M3Sim::TryActivateAt(M3Pos pos) {
  if (block_input > 0 || no_turns_left()) return false;
  const M3Cell* cell = field->cells.TryAt(pos);
  const auto has_bomb = [&] { return cell && !cell->cover && IsActivatableBomb(cell->chip); };
  if (!has_bomb()) return false;
  // As before a swap: the end of the last turn may take the bomb.
  CheckPendingAfterTurnHook(false);
  if (!has_bomb()) return false;
  // The chip is read only now, since the hook above may have changed what the cell holds.
  M3Chip* chip = cell->chip;
  CheckUserTurn();
  return DamageWithAction(chip, M3Action::NewActivate(chip, pos, pos), M3DamageType::BOMB_DIRECT) !=
         M3DamageResponse::NONE;
}

void M3Sim::ActivateBombWave(M3Pos pos) {
  if (IsInActiveZone(pos)) OnBombWave(pos);
}

// The counter is cleared even with no turns left, but then OnComboEnd is not called: a combo of 4
// on the last turn ends silently.
void M3Sim::ComboEnd() {
  if (turns_left_ > 0) OnComboEnd(combo_counter_);
  combo_counter_ = 0;
}

void M3Sim::TickCombo() {
  if (combo_counter_ != 0 && IsIdle({.check_marks = true})) ComboEnd();
}

}  // namespace game
