// A bomb that goes off on certain mats leaves a trace: the mat's tracker hears of every cell that the damage reaches,
// also of those that the bomb's script reaches many ticks later.
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

// Keeps one bomb damage callback per mat type, finds the one that a bomb's cell calls for, and
// runs it on cells that damage reaches. The two Check methods look at the cell's mat and return a
// pointer into the table, or null when no trace is due. Peek and Apply use just the top of
// dmg_tracker_stack, so a nested tracker hides the outer one until it is popped. A second
// declaration for the same mat type throws.
void M3Sim::DeclareAboveBombDamageTracker(std::uint32_t type, BombDamageTrackerCb cb) {
  if (!above_dmg_tracker_decls.emplace(type, std::move(cb)).second)
    throw Error("the mat " + KindName(type) + " has a bomb damage tracker already");
}

const M3Sim::BombDamageTrackerCb* M3Sim::CheckBombDamageTrackerAtMat(M3Pos pos, bool is_destroy_direct) const {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell || !cell->mat || cell->IsLocked()) return nullptr;
  if (const M3Chip* chip = cell->chip) {
    // A direct hit asks just for block_destroy_direct. Otherwise a chip that keeps a life after
    // one hit shields the mat: life 2 without push_mat gives null, life 1 lets the lookup go on.
    if (is_destroy_direct ? chip->conf->block_destroy_direct : chip->life > 1 && !chip->conf->push_mat) return nullptr;
  }
  const auto tracker = above_dmg_tracker_decls.find(cell->mat->type());
  return tracker == above_dmg_tracker_decls.end() ? nullptr : &tracker->second;
}

const M3Sim::BombDamageTrackerCb* M3Sim::CheckBombDamageTrackerForMats(const M3Action& action) const {
  const auto first_of = [this](M3Pos first, M3Pos second) {
    const BombDamageTrackerCb* tracker = CheckBombDamageTrackerAtMat(first, false);
    return tracker ? tracker : CheckBombDamageTrackerAtMat(second, false);
  };
  switch (action.type) {
    case M3ActionType::SWAP_BOMB2REG:
    case M3ActionType::SWAP_REG2BOMB:
    case M3ActionType::ACTIVATE: return first_of(action.pos, action.pos2);
    // A combo asks the second cell first, so its tracker wins if both mats have one.
    case M3ActionType::SWAP_COMBO: return first_of(action.pos2, action.pos);
    case M3ActionType::DAMAGE: return CheckBombDamageTrackerAtMat(action.pos, false);
    default: return nullptr;
  }
}

void M3Sim::PopBombDamageTracker() {
  if (dmg_tracker_stack.empty()) throw Error("no bomb damage tracker to pop");
  dmg_tracker_stack.pop_back();
}

const M3Sim::BombDamageTrackerCb* M3Sim::PeekBombDamageTracker() const {
  return dmg_tracker_stack.empty() ? nullptr : dmg_tracker_stack.back();
}

// CanApplyBombDamageTracker tells whether damage that did not hit the chip still leaves its trace there.
bool M3Sim::CanApplyBombDamageTracker(const M3Chip* chip, M3Pos pos, M3DamageType damage_type) const {
  if (!CanDamagePeekBombDamageTracker(damage_type)) return false;
  if (!IsInActiveZone(pos) || M3Extensions::IsLocked(field->cells, pos)) return false;
  // An empty cell passes, and so does a dead or dying chip, since neither can shield the mat.
  return !chip || chip->is_dead || chip->is_going_to_die() || IsSupportsDamage(*chip, damage_type);
}

bool M3Sim::CanDamagePeekBombDamageTracker(M3DamageType damage_type) {
  return damage_type != M3DamageType::COLLATERAL_BOMB && damage_type != M3DamageType::COLLATERAL_MATCH;
}

void M3Sim::ApplyBombDamageTracker(M3Pos pos) const {
  if (const BombDamageTrackerCb* tracker = PeekBombDamageTracker()) (*tracker)(pos);
}

}  // namespace game
