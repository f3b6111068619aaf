// Damage of chips, blockers and covers: who takes a hit, for how long it is busy, and what the hit does around it.
#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

// Takes a hit down through the layers of a cell and sets the lives, timers and events that follow
// from it. DamageAt and DamageChip stop at the first curtain or cover that takes the hit, while
// DamageAllLayersAt can go on to the blocker and the chip. The CanDamage questions change nothing,
// and the DoDamage methods rely on their having been asked. A chip's hit spreads to its neighbours
// through DamageAt, so one hit can run on into others. Blockers are only marked when hit and lose
// their life in a later call. Destroy ends a chip and hands its child back to the board.
constexpr M3DamageType REACHES_ALL_ZONES = M3DamageType::MATCH | M3DamageType::SYSTEM;
// MATCH, SYSTEM and DESTROY_DIRECT are left out, so these can reach a chip whose cover did not
// take the hit.
constexpr M3DamageType STOPPED_BY_COVER =
    M3DamageType::COLLATERAL_MATCH | M3DamageType::BOMB_DIRECT | M3DamageType::COLLATERAL_BOMB;

// TakesDamage asks the layers above and below a chip, each of which rests after a hit.
template <class Layer>
bool TakesDamage(const M3Sim& m3, const Layer* layer, M3DamageType damage_type) {
  if (!layer || layer->life == 0 || !layer->is_idle()) return false;
  // Types are sets of flags and one shared flag is enough: a MATCH or SYSTEM flag lifts the zone
  // test for the whole hit.
  if (!HasAny(damage_type, REACHES_ALL_ZONES) && !m3.IsInActiveZone(layer->pos())) return false;
  return HasAny(layer->handled_damage(), damage_type);
}

// Picks the answer by the life that is left, so it must be asked after the hit. With two answers
// listed, life 0 takes the first, life 1 the second, and life 5 also the second, since the index
// stops at the end of the list.
M3DamageResponse Response(const M3Chip& c) {
  const std::vector<M3DamageResponse>& responses = c.conf->damage_responses;
  if (responses.empty()) return c.conf->def_damage_response;
  return responses[std::min(static_cast<std::size_t>(std::max(c.life, 0)), responses.size() - 1)];
}

}  // namespace

// A kind has one handler. A second declaration throws and leaves the first in place, because
// emplace does not replace an entry.
void M3Sim::DeclareDamageHandler(std::uint32_t type, DamageCb cb) {
  if (!dmg_decls.emplace(type, std::move(cb)).second)
    throw Error("the chip " + KindName(type) + " has a damage handler already");
}

void M3Sim::DeclareCanDamageHandler(std::uint32_t type, CanDamageChipCb cb) {
  if (!can_dmg_decls.emplace(type, std::move(cb)).second)
    throw Error("the chip " + KindName(type) + " has a can-damage handler already");
}

// The questions.

bool M3Sim::CanDamageChip(const M3Chip* c, M3DamageType damage_type) const {
  if (!c || c->life == 0 || !IsSupportsDamage(*c, damage_type)) return false;
  if (!HasAny(damage_type, REACHES_ALL_ZONES) && !IsInActiveZone(c->pos())) return false;
  if (M3Extensions::IsLocked(field->cells, c->pos())) return false;
  if (c->can_be_damaged()) return true;
  // The chip is busy here. If neither damage timer runs, something other than an earlier hit holds
  // it, and the hit is refused.
  if (c->damage_sequence_ticks == 0 && c->damage_cooldown_sequence_ticks == 0) return false;
  // Only an earlier hit holds the chip now. Kinds without the cooldown take the next hit at once.
  // The others let through DESTROY_DIRECT alone, compared exactly, so a mix of flags that contains
  // it does not pass.
  return !c->conf->with_damage_cooldown || damage_type == M3DamageType::DESTROY_DIRECT;
}

// A kind without a handler has no objection. A handler can only forbid a hit, because
// CanDamageChip has to agree first.
bool M3Sim::CanDamageChipByHelper(std::uint32_t type, const M3Action& action, M3DamageType damage_type) const {
  const auto handler = can_dmg_decls.find(type);
  return handler == can_dmg_decls.end() || handler->second(action, damage_type);
}

bool M3Sim::IsSupportsDamage(const M3Chip& c, M3DamageType damage_type) const {
  return HasAny(c.handled_damage(), damage_type);
}

// Asks about the chip on top, whether its hit goes on to the blocker under it. The overload below
// asks about the blocker itself.
bool M3Sim::CanDamageBlocker(const M3Chip* c) const {
  return c && !c->is_falling() && (IsSimpleMatchable(c) || IsBomb(c->type()));
}

bool M3Sim::CanDamageBlocker(const M3Blocker* b, M3DamageType damage_type) const {
  return TakesDamage(*this, b, damage_type) && !M3Extensions::IsLocked(field->cells, b->pos());
}

bool M3Sim::CanDamageCover(const M3Cover* c, M3DamageType damage_type) const {
  return TakesDamage(*this, c, damage_type) && !M3Extensions::IsLocked(field->cells, c->pos());
}

// A curtain is not tested for a lock: it is the lock.
bool M3Sim::CanDamageCurtain(const M3Curtain* c, M3DamageType damage_type) const {
  return TakesDamage(*this, c, damage_type);
}

bool M3Sim::CanDamageAllLayersAt(const M3Cell* cell, M3DamageType damage_type) const {
  if (!cell) return false;
  if (CanDamageCurtain(cell->curtain, damage_type) || CanDamageCover(cell->cover, damage_type)) return true;
  // Such a chip also shields the blocker under it, so this test stands before both of theirs, as
  // it does in DamageAllLayersAt.
  if (damage_type == M3DamageType::DESTROY_DIRECT && cell->chip && cell->chip->conf->block_destroy_direct) return false;
  return CanDamageBlocker(cell->blocker, damage_type) || CanDamageChip(cell->chip, damage_type);
}

bool M3Sim::IsValidToDamage(M3Pos pos) const {
  return field->cells.IsValid(pos) && IsInActiveZone(pos) && !M3Extensions::IsLockedByBarrier(field->cells, pos);
}

// Tells whether the chip stands on the last living blocker over a blocked piece. The piece can
// span several cells, so its whole rectangle is searched: for one of 2x1, a living blocker on the
// other cell makes the answer no.
bool M3Sim::WillBlockedBeDeleted(const M3Chip& c) const {
  const M3Cell* cell = field->cells.TryAt(c.pos());
  if (!cell || !cell->blocker || !cell->blocked) return false;
  if (!cell->blocker->is_alive() || !cell->blocked->is_alive() || !CanDamageBlocker(&c)) return false;
  for (auto it = field->cells.GetIterator(cell->blocked->rect()); it.Next();) {
    const M3Blocker* other = it.item->blocker;
    if (other && other != cell->blocker && other->is_alive()) return false;
  }
  return true;
}

// Timers, with the life as the damage left it.

std::int32_t M3Sim::GetDamageExplodeTicks(const M3Chip& c) const {
  if (c.conf->long_explode_dmg_cooldown && c.life == 0) return Ticks(LONG_EXPLODE_TIME);
  return Ticks(c.conf->short_interstage_dmg_cooldown && c.life > 0 ? SHORT_EXPLODE_TIME : EXPLODE_TIME);
}

// The last hit, which leaves life 0, gets the full cooldown even for kinds that rest only briefly
// between stages.
std::int32_t M3Sim::GetDamageSequenceTicks(const M3Chip& c) const {
  return Ticks(c.conf->short_interstage_dmg_cooldown && c.life > 0 ? SHORT_DAMAGE_COOLDOWN : DAMAGE_COOLDOWN);
}

// Chips.

M3DamageResponse M3Sim::DamageAt(M3Pos pos, M3DamageType damage_type, M3Pos source_pos, std::uint32_t source_type) {
  const M3Cell* cell = field->cells.TryAt(pos);
  // A cell without a chip is still passed on with a null one, because its curtain, its cover or
  // the bomb tracker may have use for the hit. Outside the field there is no cell and the answer
  // is NONE.
  return cell ? DoDamageChip(cell->chip, pos, damage_type, source_pos, source_type) : M3DamageResponse::NONE;
}

M3DamageResponse M3Sim::DamageChip(M3Chip* chip, M3Pos pos, M3DamageType damage_type, M3Pos source_pos,
                                   std::uint32_t source_type) {
  // The curtain, the cover and the bomb tracker are looked up at pos, while the action is made at
  // the chip's own position. The two may differ.
  return DoDamageChip(chip, pos, damage_type, source_pos, source_type);
}

// A hit from above meets the curtain, then the cover, then the chip.
M3DamageResponse M3Sim::DoDamageChip(M3Chip* chip, M3Pos pos, M3DamageType damage_type, M3Pos source_pos,
                                     std::uint32_t source_type) {
  // A layer that takes the hit uses it up, and the answer is NONE because no chip was hit. If the
  // curtain takes it, the cover is not even asked.
  if (DamageAtCurtain(pos, damage_type) || DamageAtCover(pos, damage_type)) return M3DamageResponse::NONE;
  // A cover that is still resting did not take the hit above, yet it keeps these types from the
  // chip.
  if (HasAny(damage_type, STOPPED_BY_COVER) && M3Extensions::TryGetCover(field->cells, pos))
    return M3DamageResponse::NONE;
  if (chip && !IsInPotentialMatch(chip)) {
    const M3Action action = M3Action::NewDamage(chip, chip->pos(), source_pos, source_type);
    const M3DamageResponse response = DamageWithAction(chip, action, damage_type);
    if (response != M3DamageResponse::NONE) return response;
  }
  // DoDamage applies the tracker itself for a chip that loses life. This covers a position where
  // no chip answered, such as an empty cell or a chip spared for a potential match.
  if (CanApplyBombDamageTracker(chip, pos, damage_type)) ApplyBombDamageTracker(pos);
  return M3DamageResponse::NONE;
}

M3DamageResponse M3Sim::DamageWithAction(M3Chip* c, const M3Action& action, M3DamageType damage_type) {
  if (!CanDamageChip(c, damage_type)) {
    // A bomb that is dying already still breaks the blocker under it.
    if (!c || damage_type != M3DamageType::BOMB_DIRECT || c->life != 0 || !CanDamageBlocker(c))
      return M3DamageResponse::NONE;
    const M3Cell* cell = field->cells.TryAt(c->pos());
    const bool is_hit = cell && DamageBlocker(cell->blocker, damage_type, Ticks(EXPLODE_TIME));
    return is_hit ? c->conf->def_damage_response : M3DamageResponse::NONE;
  }
  // The chip's own veto comes before the first effect, so a refused hit leaves the blocker and the
  // neighbours alone.
  if (!CanDamageChipByHelper(c->type(), action, damage_type)) return M3DamageResponse::NONE;

  const M3Cell* cell = field->cells.TryAt(c->pos());
  // Life 1 means that this hit is the last, which can only be seen before DoDamage lowers it. An
  // immortal chip does not pass the hit on to its blocker.
  if (cell && c->life == 1 && !c->is_immortal() && CanDamageBlocker(c))
    DamageBlocker(cell->blocker, damage_type, Ticks(EXPLODE_TIME));
  // Held to the end of the method, so the spread, the bomb and the handler below all run inside
  // its scope.
  const TrackerScope tracker(*this, CheckBombDamageTrackerForMats(action));
  // A matched bomb spreads as a bomb. A matched chip under a cover spends its spread on that
  // cover, and its neighbours feel nothing.
  if (HasAny(damage_type, M3DamageType::MATCH)) {
    if (IsBomb(c->type()))
      SpreadCollateralDamage(c, M3DamageType::COLLATERAL_BOMB, M3Pos::None);
    else if (cell && cell->cover)
      DamageAtCover(cell->cover->pos(), M3DamageType::COLLATERAL_MATCH);
    else
      SpreadCollateralDamage(c, M3DamageType::COLLATERAL_MATCH, M3Pos::None);
  } else if (HasAny(damage_type, M3DamageType::BOMB_DIRECT)) {
    SpreadCollateralDamage(c, M3DamageType::COLLATERAL_BOMB, M3Pos::None);
  }
  DoDamage(c, damage_type, action.source_type);
  const auto bomb = type2bomb.find(c->type());
  // Runs after the life was taken: if that was the last one, a blast that comes back to this cell
  // finds life 0 and can still break the blocker through the branch for a dying chip.
  if (bomb != type2bomb.end()) bomb->second(action);
  const auto handler = dmg_decls.find(c->type());
  if (handler != dmg_decls.end()) handler->second(action, damage_type);
  return Response(*c);
}

void M3Sim::DoDamage(M3Chip* c, M3DamageType damage_type, std::uint32_t source_type) {
  const std::int32_t life = c->life;
  if (damage_type == M3DamageType::DESTROY_DIRECT && c->conf->full_destroy_direct) {
    // From life 4 with restore_life 1, the life drops to 1 and fire_goal_count becomes 3, the
    // lives taken at once. A negative restore_life counts as 0.
    c->SetLife(std::max(c->conf->restore_life, 0));
    c->fire_goal_count = life - c->life;
  } else {
    c->SetLife(life - 1);
  }

  // Both timers are worked out from the new life, so they must be set after it.
  c->damage_sequence_ticks = GetDamageExplodeTicks(*c);
  if (c->is_going_to_die()) {
    ChipRemoveEvent(*c, c->pos(), M3GoalAnimType::SIMPLE);
    // The cell is blocked for falling chips as long as this chip explodes, since the piece under
    // the blocker is about to go as well.
    if (WillBlockedBeDeleted(*c)) field->cells.At(c->pos())->SetBlockForFall(c->damage_sequence_ticks);
  }
  c->damage_cooldown_sequence_ticks = GetDamageSequenceTicks(*c);
  if (CanDamagePeekBombDamageTracker(damage_type)) ApplyBombDamageTracker(c->pos());
  // Comes last, so that listeners find the new life and the running timers.
  OnDamage(c, damage_type, source_type);
}

// The result says whether the chip spreads at all, not whether a neighbour was hurt.
// DamageAllLayersAt needs this to know if the child should spread in its place. A chip without
// offsets of its own uses pos_directions.
bool M3Sim::SpreadCollateralDamage(const M3Chip* c, M3DamageType damage_type, M3Pos exclude_pos) {
  if (!c || !c->conf->create_collateral_damage) return false;
  const M3Pos from = c->pos();
  const auto hit = [&](M3Pos offset) {
    const M3Pos pos = from + offset;
    if (pos != exclude_pos && !field->IsLockedWay(from, pos)) DamageAt(pos, damage_type, from, c->type());
  };
  if (c->conf->pos_collateral_damage.empty())
    for (M3Pos offset : pos_directions) hit(offset);
  else
    for (const M3ConfPos& offset : c->conf->pos_collateral_damage) hit(offset);
  return true;
}

// The hit of a destroying wave, which spares the cell it goes to next.
M3DamageResponse M3Sim::DamageAllLayersAt(M3Pos pos, M3DamageType damage_type, M3Pos source_pos, M3Pos next_pos) {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell) return M3DamageResponse::NONE;
  if (DamageAtCurtain(pos, damage_type)) return M3DamageResponse::HIT;
  const M3Cover* cover = cell->cover;
  // Here a cover that takes the hit does not end it, unlike in DoDamageChip, unless the cover is
  // set to block direct destruction.
  bool is_hit = DamageAtCover(pos, damage_type);
  if (is_hit && cover->conf->block_destroy_direct) return M3DamageResponse::HIT;
  M3Chip* chip = cell->chip;
  // Answers HIT although neither this chip nor the blocker under it is touched.
  if (damage_type == M3DamageType::DESTROY_DIRECT && chip && chip->conf->block_destroy_direct)
    return M3DamageResponse::HIT;
  is_hit |= DamageBlocker(cell->blocker, damage_type, Ticks(EXPLODE_TIME));
  if (!chip) return is_hit ? M3DamageResponse::HIT : M3DamageResponse::NONE;

  const bool has_spread = SpreadCollateralDamage(chip, M3DamageType::COLLATERAL_BOMB, next_pos);
  const auto damage = [&](M3Chip* hit_chip) {
    const M3Action action = M3Action::NewDamage(hit_chip, chip->pos(), source_pos, 0);
    is_hit |= DamageWithAction(hit_chip, action, damage_type) != M3DamageResponse::NONE;
  };
  if (M3Chip* child = chip->child) {
    // The spread starts from the child's own position, so the child must be given its parent's
    // first.
    child->set_pos(chip->pos());
    if (!has_spread) SpreadCollateralDamage(child, M3DamageType::COLLATERAL_BOMB, next_pos);
    // The child is hit before its parent. If it has no life left, Destroy does not put it on the
    // board when the parent goes.
    if (child->conf->full_destroy_direct) damage(child);
  }
  damage(chip);
  return is_hit ? M3DamageResponse::HIT : M3DamageResponse::NONE;
}

// Blockers and covers.

bool M3Sim::DamageBlocker(M3Blocker* blocker, M3DamageType damage_type, std::int32_t wait_dmg_sequence_ticks) {
  if (!blocker || !HasAny(blocker->handled_damage(), damage_type)) return false;
  // The blocker's life is not touched yet; DoDamage takes it later. A second hit in the meantime
  // sets the wait anew and is not added to the first.
  blocker->wait_dmg_sequence_ticks = wait_dmg_sequence_ticks;
  if (damage_type == M3DamageType::DESTROY_DIRECT || blocker->life == 1) blocker->will_be_destroyed = true;
  return true;
}

void M3Sim::DoDamage(M3Blocker* blocker) {
  const bool was_dying = blocker->life == 0;  // hit again before it went: it counts once
  // The mark takes all lives at once: life 3 goes to 0 with it and to 2 without it.
  blocker->SetLife(blocker->will_be_destroyed ? 0 : blocker->life - 1);
  if (blocker->life == 0 && !was_dying)
    RemoveEvent(blocker, blocker->goal_tag(), blocker->pos(), M3GoalAnimType::SIMPLE);
  blocker->wait_dmg_sequence_ticks = 0;
  blocker->damage_sequence_ticks = Ticks(EXPLODE_TIME);
  OnDamageBlocker(blocker);
}

bool M3Sim::DamageAtCover(M3Pos pos, M3DamageType damage_type) {
  M3Cover* cover = M3Extensions::TryGetCover(field->cells, pos);
  if (!CanDamageCover(cover, damage_type)) return false;
  DoDamageCover(cover, damage_type);
  return true;
}

// A cover loses its life at the hit itself, with no wait as for a blocker.
void M3Sim::DoDamageCover(M3Cover* c, M3DamageType damage_type) {
  c->SetLife(HasAny(damage_type, M3DamageType::DESTROY_DIRECT) ? 0 : c->life - 1);
  if (c->life == 0) RemoveEvent(c, c->goal_tag(), c->pos(), M3GoalAnimType::SIMPLE);
  c->damage_sequence_ticks = Ticks(DAMAGE_COOLDOWN);
  OnDamageCover(c);
}

// Destruction.

void M3Sim::Destroy(M3Chip* c) {
  // Listeners may ask for the same chip to be destroyed again while it goes. The second call must
  // not remove it or release its child twice.
  if (c->destroy_guard) return;
  c->destroy_guard = true;
  c->rider = nullptr;
  if (c->is_curtain()) return DoDestroyCurtain(static_cast<M3Curtain*>(c), false);
  std::erase(field->chips, c);
  // Done before OnDestroy and before the child is spawned, so that listeners see the cell without
  // the chip and the child finds its place free.
  CellUnplace(c);
  OnDestroy(c, c->is_child_spawned, c->forced_destruction);
  // The chip is read again after its listeners have run, so it must still exist then. A child that
  // is dying itself is not put back.
  if (!c->is_child_spawned || !c->child || c->child->is_going_to_die()) return;
  if (SpawnAt(c->pos(), c->child, M3SourceSpawn::from_parent)) return;
  // Another chip has followed the falling one. The cell ahead was kept free for it.
  if (!SpawnAt(c->fall_target, c->child, M3SourceSpawn::from_parent)) OnDestroy(c->child, false, true);
}

void M3Sim::ForceDestroy(M3Chip* c, bool forced_destruction) {
  c->forced_destruction = forced_destruction;
  // Both flags must be set before Destroy, which hands the forced one to the listeners.
  c->is_dead = true;
  Destroy(c);
}

void M3Sim::DestroyChip(M3Chip* c, bool forced_destruction) {
  if (c) ForceDestroy(c, forced_destruction);
}

}  // namespace game
