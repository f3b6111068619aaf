// Falling: chips drop cell by cell along each cell's gravity, slide past obstacles and land. A falling chip already
// holds its next cell in the grid while its exact position travels there.
#include <algorithm>

#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

// Moves chips along gravity in the two scans of TickGravity: the first lets idle chips begin a
// fall, the second carries falling chips towards fall_target. A chip that arrives goes back
// through TryFallFrom, which tries a portal, then a straight fall, then a slide; if none takes it,
// it lands and is queued for matching. During a fall pos() is still the cell that the chip left,
// while the grid already shows it in the cell ahead. So a cell counts as free only if the grid
// holds no chip there and FindFallingChipFrom finds none still too close to it.
constexpr FInt MIN_DIST_FOR_FALLING = FInt::FromParts(0, 10);
constexpr FInt MIN_DIST_FOR_SLIP = FInt::FromParts(0, 10);
constexpr FInt INITIAL_FALL_VELOCITY = FInt::FromParts(8, 0);
constexpr FInt MAX_FALL_VELOCITY = FInt::FromParts(25, 0);
// From 8, a gain of 17 per unit of time meets the cap of 25 after exactly one unit: 8 + 17 * 1 =
// 25.
constexpr FInt FALL_ACCEL = FInt::FromParts(17, 0);

// A still chip, and one that holds a still chip, never moves.
bool IsStill(const M3Chip& chip) {
  return chip.conf->is_still || (chip.child && chip.child->conf->is_still);
}

}  // namespace

// TickGravity scans from the bottom row up both times, so that a chip may follow the one below it in the same tick.
void M3Sim::TickGravity() {
  const auto scan = [this](auto visit) {
    for (std::int32_t y = field->cells.Height - 1; y >= 0; --y)
      for (std::int32_t x = 0; x < field->cells.Width; ++x)
        if (M3Cell* cell = field->cells.TryAt({x, y}); cell && cell->chip && !IsStill(*cell->chip)) visit(*cell);
  };
  // A chip that starts here does not get this tick's gravity_tick_num, so the second scan moves it
  // in the same tick.
  scan([this](M3Cell& cell) {
    if (cell.block_for_fall_sequence_ticks > 0 || cell.HasAnyMark() || !cell.chip->is_idle()) return;
    TryFallFrom(*cell.chip, cell.pos, true);
  });
  scan([this](M3Cell& cell) {
    M3Chip& chip = *cell.chip;
    // Where gravity points up or sideways, the scan can meet a chip again in its next cell. The
    // tick number stops a second move.
    if (chip.is_falling() && chip.gravity_tick_num != tick_num_) MoveFallingChip(chip);
  });
}

void M3Sim::MoveFallingChip(M3Chip& chip) {
  chip.gravity_tick_num = tick_num_;
  const M3Pos target = chip.fall_target;
  const FVec2 way = static_cast<FVec2>(target) - chip.fpos;
  const FVec2 moved = chip.fpos + way.Normalized() * chip.fall_velocity * fixed_dt;
  const FVec2 rest = static_cast<FVec2>(target) - moved;
  chip.fall_velocity = std::min(chip.fall_velocity + FALL_ACCEL * fixed_dt, MAX_FALL_VELOCITY);
  chip.fpos = moved;
  // The product is positive while the target is still ahead; zero or less means reached or passed.
  // A fall from rest covers about 0.40, 0.44 and 0.48 of a cell in its first three ticks, so the
  // third ends near 1.32 and the chip has arrived.
  if (FVec2::Dot(way, rest) > FInt()) return;

  // The distance that the chip moved too far counts for the next cell, but not round a bend.
  const bool turns = IsDifferentGravity(chip.pos(), target);
  // The bend is looked up before this call, while pos() is still the old cell. The call also puts
  // fpos on the cell, which is why a straight fall has to restore it.
  chip.set_pos(target);
  if (!turns) chip.fpos = moved;
  if (field->cells.At(target)->block_for_fall_sequence_ticks == 0 && TryFallFrom(chip, target, false)) return;
  chip.fpos = static_cast<FVec2>(target);
  chip.fall_target = M3Pos::None;
  chip.fall_velocity = FInt();
  chip.landing_sequence_ticks = Ticks(LANDING_COOLDOWN);
  OnLanded(&chip);
  // The candidate stays queued while its chip is not idle, so it can be added before the landing
  // cooldown is over.
  delayed_match_candidates.AddUniqueToEnd(tick_num_, chip.pos());
}

// Returns true if the chip goes on, by a portal or into another cell; MoveFallingChip then skips
// the landing. A cell without gravity has itself as the next one and holds its chip.
bool M3Sim::TryFallFrom(M3Chip& c, M3Pos pos, bool reset_fall_velocity) {
  const M3Pos next = GetGravityNextPos(pos.x, pos.y);
  if (next == pos) return false;
  if (CheckPortalSink(c, next)) {
    ++c.landing_sequence_ticks;
    return true;
  }
  if (NeedWaitFallToPortal(c, next)) return false;
  if (MayFallTo(pos, next)) {
    StartFallingTo(c, pos, next, reset_fall_velocity);
    return true;
  }
  M3Pos slip;
  // A chip does not slide while the cell ahead is blocked for a time or is about to become free,
  // or it would leave a column that it can soon follow.
  if (NeedWaitFallFrom(pos, next) || !CheckSlipFallPosition(pos, slip, true)) return false;
  M3Cell* target = field->cells.At(slip);
  const M3Pos left_source =
      slip - M3Extensions::ToM3Pos(target->gravity) + M3Extensions::OppositePlanePos(target->gravity);
  // Remembers the side of this slide for the turns in SlipThruCheck. The left source must be
  // computed as in GetSlipTarget, or the two would disagree about the sides.
  target->last_slide_on_left_side = left_source == pos;
  StartFallingTo(c, c.pos(), slip, reset_fall_velocity);
  return true;
}

// The caller must have checked that pos_to holds no chip, because its pointer is overwritten. The
// old cell is cleared only if it still holds this chip.
void M3Sim::StartFallingTo(M3Chip& chip, M3Pos pos_from, M3Pos pos_to, bool reset_fall_velocity) {
  if (M3Cell* from = field->cells.TryAt(pos_from); from && from->chip == &chip) from->chip = nullptr;
  if (M3Cell* to = field->cells.TryAt(pos_to)) to->chip = &chip;
  const FVec2 fpos = chip.fpos;
  chip.fall_target = pos_to;
  chip.set_pos(pos_from);
  // set_pos has moved fpos onto the cell, so the exact position is put back and the chip does not
  // jump.
  chip.fpos = fpos;
  CheckFallingThroughCover(pos_from);
  if (reset_fall_velocity)
    chip.fall_velocity = INITIAL_FALL_VELOCITY;
  else
    chip.gravity_tick_num = tick_num_;
}

void M3Sim::CheckFallingThroughCover(M3Pos pos) {
  M3Cover* cover = M3Extensions::TryGetCover(field->cells, pos);
  if (cover && cover->is_idle()) OnFallingThroughCover(cover);
}

M3Pos M3Sim::GetGravityNextPos(std::int32_t x, std::int32_t y) const {
  const M3Pos pos = {x, y};
  return pos + M3Extensions::ToM3Pos(field->cells.At(pos)->gravity);
}

bool M3Sim::TryGetGravity(M3Pos pos, M3Dir& g) const {
  const M3Cell* cell = field->cells.TryAt(pos);
  g = cell ? cell->gravity : M3Dir::DOWN;
  return cell != nullptr;
}

bool M3Sim::IsDifferentGravity(M3Pos pos1, M3Pos pos2) const {
  M3Dir g1, g2;
  return TryGetGravity(pos1, g1) && TryGetGravity(pos2, g2) && g1 != g2;
}

// Falling straight.

bool M3Sim::MayFallTo(M3Pos from_pos, M3Pos dest_pos) const {
  const M3Cell* dest = field->cells.TryAt(dest_pos);
  // A chip takes its next cell in the grid as soon as it sets off, so an empty pointer also means
  // that no other chip is on its way here.
  if (!dest || dest->chip || dest->block_for_fall_sequence_ticks != 0) return false;
  return !field->IsLockedWayForMovementOfChips(from_pos, dest_pos) && IsFallingChipFrom(dest_pos);
}

bool M3Sim::NeedWaitFallFrom(M3Pos pos_from, M3Pos pos_to) const {
  const M3Cell* to = field->cells.TryAt(pos_to);
  if (!to) return false;
  return to->block_for_fall_sequence_ticks >= 1 || NeedWaitFallTo(pos_from, pos_to);
}

bool M3Sim::NeedWaitFallTo(M3Pos from_pos, M3Pos dest_pos) const {
  const M3Cell* dest = field->cells.TryAt(dest_pos);
  if (!dest || field->IsLockedWayForMovementOfChips(from_pos, dest_pos)) return false;
  // After MayFallTo has failed, an empty cell that is not blocked means that the chip leaving it
  // is still too near. That calls for waiting, not for a slide.
  return !dest->chip || dest->chip->IsLeavesPos(dest_pos);
}

// True if no chip is falling out of pos, or if the one that does has moved far enough for another
// to enter.
bool M3Sim::IsFallingChipFrom(M3Pos pos) const {
  const M3Chip* chip = FindFallingChipFrom(pos);
  if (!chip) return true;
  const bool slides = chip->fall_target.x != chip->pos().x && chip->fall_target.y != chip->pos().y;
  return (static_cast<FVec2>(pos) - chip->fpos).Length() > (slides ? MIN_DIST_FOR_SLIP : MIN_DIST_FOR_FALLING);
}

M3Chip* M3Sim::FindFallingChipFrom(M3Pos pos) const {
  for (M3Chip* chip : field->chips)
    if (chip->pos() == pos && chip->is_falling()) return chip;
  return nullptr;
}

// Sliding past an obstacle.

bool M3Sim::CheckSlipFallPosition(M3Pos curr_pos, M3Pos& slip_pos, bool check_cell_content) {
  slip_pos = M3Pos::None;
  M3Dir g;
  if (!TryGetGravity(curr_pos, g)) return false;
  M3Pos left, right;
  GetSlipFallPositions(curr_pos, g, left, right);
  const M3SlipOptions options{.check_cell_content = check_cell_content};
  const bool may_left = SlipThruCheck(curr_pos, left, g, options);
  const bool may_right = SlipThruCheck(curr_pos, right, g, options);
  if (!may_left && !may_right) return false;
  // Depth matters only when both sides are open. Depths of 1 on the left and 2 on the right send
  // the chip right; equal depths send it left.
  const bool prefers_right =
      may_left && may_right && CountDepthTillBlockedCell(right, g) > CountDepthTillBlockedCell(left, g);
  slip_pos = !may_left || prefers_right ? right : left;
  return true;
}

bool M3Sim::GetSlipFallPositions(M3Pos pos, M3Dir g, M3Pos& left_pos, M3Pos& right_pos) {
  const M3Pos ahead = pos + M3Extensions::ToM3Pos(g);
  if (M3Extensions::IsVertical(g)) {  // the sides of a sideways fall
    left_pos = ahead + M3Extensions::OppositePlanePos(M3Extensions::Opposite(g));
    right_pos = ahead + M3Extensions::OppositePlanePos(g);
  } else {
    left_pos = ahead.to_left();
    right_pos = ahead.to_right();
  }
  return true;
}

// The reverse of GetSlipFallPositions: finds the two cells from which a chip can slide into pos,
// one step against its gravity and one to either side.
bool M3Sim::GetSlipTarget(M3Pos pos, M3Dir g, M3Pos& left_pos, M3Pos& right_pos) {
  const M3Dir back = M3Extensions::Opposite(g);
  const M3Pos base = pos + M3Extensions::ToM3Pos(back);
  left_pos = base + M3Extensions::OppositePlanePos(g);
  right_pos = base + M3Extensions::OppositePlanePos(back);
  return true;
}

bool M3Sim::SlipThruCheck(M3Pos curr_pos, M3Pos slip_pos, M3Dir g, M3SlipOptions options) {
  const auto [force, check_cell_content] = options;
  const M3Cell* target = field->cells.TryAt(slip_pos);
  if (!target || (target->chip && check_cell_content && !force)) return false;
  const M3Dir slip_gravity = target->gravity;
  if (!IsCodirectionalPositions(curr_pos, slip_pos, g, slip_gravity)) return false;
  const M3Pos thru_one = curr_pos + M3Extensions::ToM3Pos(g);
  const M3Pos thru_two = slip_pos + M3Extensions::ToM3Pos(M3Extensions::Opposite(g));
  // There are two ways round the corner, and one open way is enough. From {1, 0} to {2, 1} under
  // downward gravity they lead by {1, 1} and {2, 0}. Only walls count at these corner cells, not
  // the chips in them.
  if (IsBlockSlipThru(curr_pos, slip_pos, thru_one, check_cell_content) &&
      IsBlockSlipThru(slip_pos, curr_pos, thru_two, check_cell_content))
    return false;

  // A cell that can be refilled straight along its gravity is never filled by a slide.
  const bool natural = CanNaturallyChipFallHere(slip_pos, force);
  // With force the answer is final here, so the waiting and the turns below apply only to ordinary
  // slides.
  if (natural || force) return !natural;

  if (target->block_for_fall_sequence_ticks >= 1 || !IsFallingChipFrom(slip_pos)) return false;

  // Slides from the left and from the right take turns.
  M3Pos left_source, right_source;
  GetSlipTarget(slip_pos, slip_gravity, left_source, right_source);
  // The side that slid last must yield if the other can slide too. The check of the other side
  // then passes on the flag alone, so the two do not call each other without end.
  if (curr_pos == left_source) return !target->last_slide_on_left_side || CanSlipFromTo(right_source, slip_pos);
  if (curr_pos == right_source) return target->last_slide_on_left_side || CanSlipFromTo(left_source, slip_pos);
  return true;
}

bool M3Sim::IsBlockSlipThru(M3Pos pos_start, M3Pos pos_finish, M3Pos pos_thru, bool check_cell_content) const {
  if (check_cell_content &&
      (M3Extensions::IsLocked(field->cells, pos_start) || M3Extensions::IsLocked(field->cells, pos_finish)))
    return true;
  return field->walls.HasBetween(pos_start, pos_thru) || field->walls.HasBetween(pos_finish, pos_thru);
}

// CanSlipFromTo tells whether the competing source leaves the slide free.
bool M3Sim::CanSlipFromTo(M3Pos pos, M3Pos slip_pos) {
  const M3Cell* cell = field->cells.TryAt(pos);
  if (!cell || !cell->chip || IsStill(*cell->chip)) return true;
  return !SlipThruCheck(pos, slip_pos, cell->gravity);
}

bool M3Sim::IsCodirectionalPositions(M3Pos p1, M3Pos p2, M3Dir g1, M3Dir g2) {
  // With unlike gravities, the sideways part of the slide must be the target's own direction. From
  // {1, 0} to {2, 1} under downward gravity that part is {1, 0}, so a target that pulls right is
  // accepted.
  return g1 == g2 || p2 - p1 - M3Extensions::ToM3Pos(g1) == M3Extensions::ToM3Pos(g2);
}

std::int32_t M3Sim::CountDepthTillBlockedCell(M3Pos from, M3Dir g) const {
  const M3Pos step = M3Extensions::ToM3Pos(g);
  // Without gravity the step is zero, and the loop would stay on one empty cell for ever.
  if (step == M3Pos::Zero) return 0;
  std::int32_t depth = 0;
  for (M3Pos pos = from; IsEmptyChip(pos); pos = pos + step) ++depth;
  return depth;
}

// CanNaturallyChipFallHere tells whether a chip will come straight along the gravity: from a generator, a portal or a
// chip further back.
bool M3Sim::CanNaturallyChipFallHere(M3Pos pos, bool force) {
  // The list is a member that is reused between calls. It holds the cells already walked, and
  // clearing it keeps an earlier walk from ending this one.
  fall_check_stack.clear();
  for (;;) {
    const M3Cell* cell = field->cells.TryAt(pos);
    if (!cell) return false;
    if (IsGeneratingCell(*cell, force)) return true;
    fall_check_stack.push_back(pos);
    const M3Cell* prev = GetPrevGravityCell(pos);
    if (!prev) return false;
    // The nearest chip upstream decides: one that can move will come, a still one cuts off
    // whatever is behind it. With force chips are ignored and the walk goes on.
    if (!force && prev->chip) return !IsStill(*prev->chip);
    pos = prev->pos;
    // Gravities that point at each other in a loop bring nothing.
    if (std::find(fall_check_stack.begin(), fall_check_stack.end(), pos) != fall_check_stack.end()) return false;
  }
}

M3Cell* M3Sim::GetPrevGravityCell(M3Pos pos) const {
  for (M3Pos offset : pos_directions) {
    M3Cell* cell = field->cells.TryAt(pos + offset);
    // The neighbour must point at pos: the one above has the offset {0, -1}, so its gravity has to
    // be down.
    if (!cell || cell->gravity == M3Dir::NONE || M3Extensions::ToM3Pos(M3Extensions::Opposite(cell->gravity)) != offset)
      continue;
    if (!field->IsLockedWayForMovementOfChips(cell->pos, pos)) return cell;
  }
  return nullptr;
}

bool M3Sim::IsGeneratingCell(const M3Cell& cell, bool force) const {
  if (cell.spawner) return true;
  const M3Portal* portal = field->portals.At(M3Extensions::Opposite(cell.gravity), cell.pos);
  if (!portal || portal->dir != cell.gravity || !portal->link_in) return false;
  if (force) return true;
  const M3Cell* entry = field->cells.TryAt(portal->link_in->pos);
  // The exit feeds its cell only while the entry holds a chip that can move and is not locked.
  // With force the link alone is enough.
  return entry && entry->chip && !entry->chip->conf->is_still && !entry->IsLocked();
}

}  // namespace game
