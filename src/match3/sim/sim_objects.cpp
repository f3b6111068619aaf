// Countdowns of the board's objects. A countdown expires in the tick that takes it from 1 to 0.
#include <utility>

#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

// A countdown at 0 is switched off and stays at 0. Going from 3 to 2 gives false, from 1 to 0
// true, and then false until somebody sets it again, so the work behind it is done once per
// countdown.
bool Expires(std::int32_t& ticks) {
  return ticks > 0 && --ticks == 0;
}

}  // namespace

// TickCellObjects goes from the last object to the first: one that dies leaves its list at once, and new ones wait for
// the next tick.
void M3Sim::TickCellObjects() {
  // The index is checked again before each call because one tick may remove several objects and
  // leave the list shorter than i.
  const auto walk = [](auto& list, auto tick) {
    for (std::size_t i = list.size(); i-- > 0;)
      if (i < list.size()) tick(*list[i]);
  };
  walk(field->chips, [this](M3Chip& chip) { TickChip(chip); });
  for (M3Cell& cell : field->all_cells()) {
    if (cell.cover) TickCover(*cell.cover);
    if (cell.blocker) TickBlocker(*cell.blocker);
    // An object that covers several cells is found in each of them. Only the cell at its own
    // position ticks it; otherwise its countdown would run several times as fast.
    if (cell.blocked && cell.blocked->pos() == cell.pos) TickBlocked(*cell.blocked);
  }
  walk(field->curtains, [this](M3Chip& curtain) { TickChip(curtain); });
  walk(field->barriers, [this](M3Barrier& barrier) { TickBarrier(barrier); });
}

void M3Sim::TickChip(M3Chip& chip) {
  const auto queue = [this, &chip] { delayed_match_candidates.AddUniqueToEnd(tick_num_, chip.pos()); };
  if (Expires(chip.match_sequence_ticks)) {
    const M3Action action = M3Action::NewDamage(&chip, chip.pos(), M3Pos::None, 0);
    DamageWithAction(&chip, action, M3DamageType::MATCH);
  }
  Expires(chip.spawn_sequence_ticks);
  Expires(chip.landing_sequence_ticks);
  if (Expires(chip.move_on_belt_sequence_ticks)) queue();
  Expires(chip.shuffle_sequence_ticks);
  Expires(chip.damage_cooldown_sequence_ticks);
  if (Expires(chip.damage_sequence_ticks)) {
    // A chip without life dies and lets its child out. One that still has life and holds a child
    // stays, and its place is queued, since it may match again by what it holds.
    if (chip.life == 0) {
      if (chip.child) chip.is_child_spawned = true;
      chip.is_dead = true;
    } else if (chip.life > 0 && chip.child) {
      queue();
    }
  }
  if (Expires(chip.swallow_sequence_ticks)) {
    chip.is_dead = true;
    ChipRemoveEvent(chip, chip.pos(), M3GoalAnimType::SIMPLE);
  }
  if (Expires(chip.replace_sequence_ticks)) chip.is_replaced = true;
  Expires(chip.teleport_sequence_ticks);
  if (chip.conf->auto_removed && chip.is_idle()) DoDamage(&chip, M3DamageType::MATCH, 0);
  // This comes last because Destroy ends the chip's part in the tick: the countdowns above only
  // mark it as dead and still use it.
  if (chip.is_dead) Destroy(&chip);
}

void M3Sim::TickCover(M3Cover& cover) {
  if (Expires(cover.damage_sequence_ticks) && cover.life == 0) cover.is_dead = true;
  if (!cover.is_dead) return;
  CellUnplace(&cover);
  OnDestroyCover(&cover, false);
}

void M3Sim::TickBlocker(M3Blocker& blocker) {
  if (Expires(blocker.wait_dmg_sequence_ticks)) DoDamage(&blocker);
  if (Expires(blocker.damage_sequence_ticks) && blocker.life == 0) blocker.is_dead = true;
  if (!blocker.is_dead) return;
  CellUnplace(&blocker);
  OnDestroyBlocker(&blocker, false);
}

// Waits until the last blocker over it is gone. Meanwhile a new one may grow, and then it rests again.
void M3Sim::TickBlocked(M3Blocked& blocked) {
  if (blocked.vanish_sequence_ticks == 0) {
    // The flag is cleared and worked out anew in each tick, so a blocker that grows back makes the
    // object rest again. The old value lets DamageChipsAbove run only when the flag goes from
    // false to true.
    const bool was_free = std::exchange(blocked.will_be_destroyed, false);
    for (auto it = field->cells.GetIterator(blocked.rect()); it.Next();)
      if (it.item->blocker && !it.item->blocker->will_be_destroyed) return;
    if (!was_free) DamageChipsAbove(blocked);
    blocked.will_be_destroyed = true;
    // Blockers that are about to be destroyed don't hold up the flag, but they still occupy their
    // cells. The vanishing starts only when the layer is really empty.
    if (!IsEmpty(M3Cell::LAYER_BLOCKER, blocked.rect())) return;
    blocked.vanish_sequence_ticks = Ticks(EXPLODE_TIME);
  }
  if (Expires(blocked.vanish_sequence_ticks)) {
    blocked.is_dead = true;
    RemoveEvent(&blocked, blocked.goal_tag(), blocked.pos(), M3GoalAnimType::SIMPLE);
  }
  if (!blocked.is_dead) return;
  CellUnplace(&blocked);
  OnDestroyBlocked(&blocked);
}

void M3Sim::TickBarrier(M3Barrier& barrier) {
  // The end of the countdown alone doesn't remove a barrier: its goal must also be complete at
  // that moment.
  if (Expires(barrier.complete_sequence_ticks) && barrier.goal && barrier.goal->is_complete()) barrier.is_dead = true;
  if (barrier.is_dead) DoDestroyBarrier(&barrier, false);
}

}  // namespace game
