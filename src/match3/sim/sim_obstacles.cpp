// Curtains, barriers, walls and the objects under blockers: each takes damage, or passes it on, in a way of its own.
#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {

bool M3Sim::DamageAtCurtain(M3Pos pos, M3DamageType damage_type) {
  M3Curtain* curtain = M3Extensions::TryGetCurtain(field->cells, pos);
  if (!CanDamageCurtain(curtain, damage_type)) return false;
  DoDamageCurtain(curtain, damage_type);
  return true;
}

// Rolls up by one cell. The top cell stays covered until the curtain is destroyed.
void M3Sim::DoDamageCurtain(M3Curtain* c, M3DamageType) {
  c->SetLife(c->life - 1);
  // The life is also the length. A curtain at (2, 1) with life 3 drops to 2 and frees (2, 3), its
  // lowest cell; with its last life it frees its own position.
  const M3Pos freed = c->pos() + M3Pos(0, c->life);
  if (c->life == 0)
    RemoveEvent(c, c->goal_tag(), c->pos(), M3GoalAnimType::SIMPLE);
  else if (M3Cell* cell = field->cells.TryAt(freed))
    cell->curtain = nullptr;
  // The chip that comes to light counts as new in this turn, and its cell is queued because it may
  // now complete a match.
  SetSpawnTurn(freed);
  delayed_match_candidates.AddUniqueToEnd(tick_num_, freed);
  c->damage_sequence_ticks = Ticks(EXPLODE_TIME);
  c->damage_cooldown_sequence_ticks = Ticks(DAMAGE_COOLDOWN);
  OnDamageCurtain(c);
}

void M3Sim::DoDestroyCurtain(M3Curtain* curtain, bool force) {
  for (M3Pos pos : curtain->GetCellPosList()) {
    delayed_match_candidates.AddUniqueToEnd(tick_num_, pos);
    SetSpawnTurn(pos);
  }
  CellUnplace(curtain);
  // TickCellObjects may be walking this list. It goes backwards and checks its index, so the
  // removal doesn't disturb it.
  std::erase(field->curtains, curtain);
  OnDestroyCurtain(curtain, force);
}

void M3Sim::DoDestroyBarrier(M3Barrier* barrier, bool force) {
  for (M3Pos pos : barrier->GetCellPosList()) {
    delayed_match_candidates.AddUniqueToEnd(tick_num_, pos);
    SetSpawnTurn(pos);
  }
  CellUnplace(barrier);
  std::erase(field->barriers, barrier);
  OnDestroyBarrier(barrier, force);
}

void M3Sim::ForceDestroyBarrier(M3Barrier* barrier) {
  // The goal is completed by force as well, so that it doesn't stay open for a barrier that is
  // gone.
  if (barrier->goal) barrier->goal->force_complete = true;
  barrier->is_dead = true;
  DoDestroyBarrier(barrier, true);
}

bool M3Sim::IsValidToDamageWall(M3Pos from_pos, M3Pos to_pos) const {
  if (!field->cells.IsValid(to_pos) || !IsInActiveZone(to_pos)) return false;
  // One open side is enough: a wall is out of reach only when the cells on both sides of it are
  // locked.
  return !M3Extensions::IsLocked(field->cells, to_pos) || !M3Extensions::IsLocked(field->cells, from_pos);
}

// The walls on the sides of to_pos that face from_pos; a diagonal step hits two.
void M3Sim::DamageWalls(M3Pos from_pos, M3Pos to_pos) {
  const M3HintDirection dir = M3Extensions::ToM3HintDirection(from_pos, to_pos);
  if (from_pos.x != to_pos.x) {
    // A vertical wall is stored at the cell to its right. The step from (2, 1) to (3, 1) and the
    // step back both give (3, 1), so one wall is hit from either side. Horizontal walls are stored
    // at the cell below them in the same way.
    const M3Pos line = to_pos.x > from_pos.x ? to_pos : to_pos.to_right();
    DamageWallAt(M3Plane::Vertical, line, M3DamageType::BOMB_DIRECT, dir);
  }
  if (from_pos.y != to_pos.y) {
    const M3Pos line = to_pos.y > from_pos.y ? to_pos : to_pos.to_below();
    DamageWallAt(M3Plane::Horizontal, line, M3DamageType::BOMB_DIRECT, dir);
  }
}

void M3Sim::DamageWallAt(M3Plane plane, M3Pos pos, M3DamageType damage_type, M3HintDirection dir) {
  M3Wall* wall = field->walls.TryAt(plane, pos);
  if (!wall) return;
  // Listeners hear of each hit, also of one that the wall doesn't handle. The first hit that it
  // does handle removes it, as no life is counted here.
  OnDamageWall(wall, damage_type);
  if (!HasAny(wall->conf->handled_damage.type, damage_type)) return;
  field->walls.SetAt(plane, pos, nullptr);
  OnDestroyWall(wall, dir);
}

void M3Sim::DamageChipsAbove(const M3Blocked& blocked) {
  for (auto it = field->cells.GetIterator(blocked.rect()); it.Next();) {
    M3Cell& cell = *it.item;
    // Every cell over the object is closed to falling chips for a while, including those whose
    // chip is busy or isn't of the simple kind and so takes no damage.
    cell.SetBlockForFall(Ticks(DAMAGE_COOLDOWN));
    if (cell.chip && cell.chip->is_idle() && IsSimpleMatchable(cell.chip))
      DamageAt(cell.pos, M3DamageType::BOMB_DIRECT);
  }
}

}  // namespace game
