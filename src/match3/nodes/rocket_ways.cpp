// A rocket helps pieces that can't be hit where they stand: compasses, and keys on their way down.
#include <algorithm>

#include "match3/nodes/rocket_targeting.h"
#include "match3/sim/board/kinds.h"
#include "match3/sim/specifics/specifics.h"

namespace game {

// Compasses

M3RocketTargeting::Target M3RocketTargeting::CollectCompasses() {
  // The compasses are gathered without a damage check, because the next call swaps those that
  // stand free for the cells beside them from which they can be hit.
  CollectChipsByType(KindOf(M3Chips::compass), false);
  CheckCompassesInGoalPosList();
  return PickRandom(goal_pos_list);
}

// The walk runs from the end, so erasing entry i and appending new targets leaves the entries
// still to be visited in place, and appended targets aren't taken for compasses.
void M3RocketTargeting::CheckCompassesInGoalPosList() {
  M3PosList second_choice;
  for (std::size_t i = goal_pos_list.size(); i-- > 0;) {
    const M3Pos pos = goal_pos_list[i];
    M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
    // A compass under a cover or a curtain stays in the list as it is: its own cell is then the
    // target.
    if (!chip || chip->type() != KindOf(M3Chips::compass) || M3Extensions::TryGetCover(m3.field->cells, chip->pos()) ||
        M3Extensions::IsLockedByCurtain(m3.field->cells, pos))
      continue;
    goal_pos_list.erase(goal_pos_list.begin() + static_cast<std::ptrdiff_t>(i));

    const std::int32_t dir = M3Specifics::compass.GetDir(chip, 1);
    // The compass has already left the list, so one without a direction from 1 to 4 adds no
    // target. The check also guards the index into the four offsets.
    if (dir < 1 || dir > 4) continue;
    // For a compass at (3, 3) with dir 2 the offset is (1, 0), so front is (4, 3) and back is (2,
    // 3). The back counts only while life is 2.
    constexpr M3Pos offsets[] = {{0, -1}, {1, 0}, {0, 1}, {-1, 0}};
    const M3Pos front = pos + offsets[dir - 1], back = pos - offsets[dir - 1];
    for (M3Pos target : {front, back}) {
      if (target == back && chip->life != 2) continue;
      if (!CanDamageRocket(target) || m3.field->IsLockedWay(target, pos)) continue;
      (m3.field->IsSimpleDieCell(target) ? goal_pos_list : second_choice).push_back(target);
    }
  }
  // The second choice counts only if no compass gave a simple cell and no covered compass stayed
  // in the list.
  if (goal_pos_list.empty()) goal_pos_list = std::move(second_choice);
}

// Keys

M3RocketTargeting::Target M3RocketTargeting::CollectAmulets() {
  CollectChipsByType(KindOf(M3Chips::key), false);
  while (const Target pos = PickRandom(goal_pos_list)) {
    // A key leaves the list before it is checked, so a key that can't be helped isn't drawn again
    // and the loop comes to an end.
    goal_pos_list.Remove(*pos);
    if (HasBlockOnChip(*pos)) return pos;
    if (const Target block = CheckBlockOnWayToPortal(*pos)) return block;
  }
  return {};
}

// True for a cell behind a curtain, or for a chip that has a child and isn't itself a key. A key's
// own child doesn't count as a block.
bool M3RocketTargeting::HasBlockOnChip(M3Pos pos) const {
  const M3Chip* chip = M3Extensions::TryGetChip(m3.field->cells, pos);
  return M3Extensions::IsLockedByCurtain(m3.field->cells, pos) ||
         (chip && chip->child && chip->type() != KindOf(M3Chips::key));
}

M3RocketTargeting::Target M3RocketTargeting::CheckBlockOnWayToPortal(M3Pos start) {
  way_to_portal.clear();
  // Steps noted on a way that doesn't end at a portal for keys are worthless, so they are dropped
  // even if they could be damaged.
  if (!HasPortalForChipInDirectionOfGravity(start) || way_to_portal.empty()) return {};
  // Steps before the first portal come first, and among them the nearest to it.
  std::stable_sort(way_to_portal.begin(), way_to_portal.end(), [](const PortalWayStep& a, const PortalWayStep& b) {
    // Steps noted as (depth, warps) (1,0), (2,0), (0,1), (1,1) become (2,0), (1,0), (1,1), (0,1).
    // Equal steps, such as the targets of one paint tray, keep the order in which they were noted.
    return a.warps != b.warps ? a.warps < b.warps : a.depth > b.depth;
  });
  // The first pass wants something that blocks, the second takes any chip that can be damaged.
  // Curtains and covers count in both.
  const Target block = HasNonMarkedChipOnWayToPortal(true);
  return block ? block : HasNonMarkedChipOnWayToPortal(false);
}

// Follows the way that a chip falls and notes what could be damaged there.
bool M3RocketTargeting::HasPortalForChipInDirectionOfGravity(M3Pos pos) {
  constexpr std::int32_t MOST_WARPS = 1000;
  const std::int32_t most_steps = m3.field->cells.Width * m3.field->cells.Height;  // more is a circle
  std::int32_t warps = 0;
  for (std::int32_t depth = 1; depth <= most_steps; ++depth) {
    M3Pos next = m3.GetGravityNextPos(pos.x, pos.y);
    if (next == pos) return false;
    if (const M3Portal* portal = m3.field->portals.GetBetween(pos, next)) {
      if (portal->type() == KindOf(M3Portals::for_keys)) return true;
      if (portal->link_out) {
        next = portal->link_out->pos;
        ++warps;
        // The exit cell is noted with depth 0. As depth starts anew here, most_steps limits only
        // the stretch between two portals, and circles through portals need the limit on warps.
        depth = 0;
      }
    }
    if (!m3.IsCellActive(next) || M3Extensions::IsLockedByBarrier(m3.field->cells, pos)) {
      if (!m3.CheckSlipFallPosition(pos, next, false) || M3Extensions::IsLockedByBarrier(m3.field->cells, next))
        return false;
    }
    if (warps >= MOST_WARPS)
      throw Error(
          "Too many warps through portals while searching for rocket target. Stopping to avoid stack overflow.");
    const bool seen = std::any_of(way_to_portal.begin(), way_to_portal.end(),
                                  [&](const PortalWayStep& step) { return step.pos == next; });
    const M3Cell* cell = m3.field->cells.TryAt(next);
    // Coming upon a noted step again ends the walk, unless gravity there is UP. The list holds
    // only what AddWayStep noted, so a circle through other cells runs until a limit stops it.
    if (seen && (!cell || cell->gravity != M3Dir::UP)) return false;
    AddWayStep(next, depth, warps);
    pos = next;
  }
  return false;
}

// One cell can add several steps: itself, the chips that its paint tray needs, and its curtain.
// They share depth and warps, so they rank as if they all lay on the way.
void M3RocketTargeting::AddWayStep(M3Pos pos, std::int32_t depth, std::int32_t warps) {
  const M3Cell* cell = m3.field->cells.TryAt(pos);
  if (!cell) return;
  if (CanRocketDamageCell(*cell)) way_to_portal.push_back({pos, depth, warps});
  if (cell->chip && M3Specifics::IsPaintTray(cell->chip->type())) {
    M3PosList targets;
    CollectChipsForPaintTray(*cell->chip, targets);
    for (M3Pos target : targets) way_to_portal.push_back({target, depth, warps});
  }
  if (cell->curtain) way_to_portal.push_back({cell->curtain->pos(), depth, warps});
}

M3RocketTargeting::Target M3RocketTargeting::HasNonMarkedChipOnWayToPortal(bool only_block) {
  for (const PortalWayStep& step : way_to_portal) {
    const M3Cell* cell = m3.field->cells.TryAt(step.pos);
    if (!cell || cell->HasAnyMark()) continue;
    // The outermost layer decides alone: a curtain that can't be damaged now hides the cover and
    // the chip below it, and the search goes on to the next step.
    if (cell->curtain) {
      if (m3.IsValidToDamage(step.pos)) return cell->curtain->pos();
    } else if (cell->cover) {
      if (m3.CanDamageCover(cell->cover, HIT)) return cell->cover->pos();
    } else if (CanRocketDamageChip(cell->chip)) {
      if (!only_block || m3.IsBlock(cell->chip) || cell->chip->conf->is_still) return cell->chip->pos();
    }
  }
  return {};
}

}  // namespace game
