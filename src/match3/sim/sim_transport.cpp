// Chips that leave their cell by other ways than falling: on belts, through portals, or swallowed.
#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {

// Every closed loop of the kind moves by one cell, at most once per turn.
void M3Sim::MoveChipsOnBelt(std::uint32_t belt_type) {
  bool has_moved = false;
  for (auto it = GetActiveZoneCellsIterator(); it.Next();) {
    if (!TryFindCycledBelt(it.item->pos, turns_num_, belt_type)) continue;
    M3Chip* chip = cycled_belt.front()->chip;
    for (std::size_t i = 1; i < cycled_belt.size(); ++i) {
      M3Chip* next = cycled_belt[i]->chip;
      MoveChipOnBelt(*cycled_belt[i], chip, turns_num_);
      chip = next;
    }
    MoveChipOnBelt(*cycled_belt.front(), chip, turns_num_);
    has_moved = true;
  }
  if (has_moved) OnBeltsMoved();
}

bool M3Sim::TryFindCycledBelt(M3Pos first_pos, std::int32_t cur_turn, std::uint32_t belt_type) {
  cycled_belt.clear();
  for (M3Pos pos = first_pos;;) {
    M3Cell* cell = field->cells.TryAt(pos);
    if (!cell || !cell->belt || cell->belt->type() != belt_type || cell->belt->last_turns_num == cur_turn) return false;
    if (!IsInActiveZone(pos) || (cell->chip && cell->chip->is_multi_cell())) return false;
    // The chain may run into a loop that the first cell is no part of.
    if (std::find(cycled_belt.begin(), cycled_belt.end(), cell) != cycled_belt.end()) return false;
    cycled_belt.push_back(cell);
    pos = cell->belt->next_pos;
    if (pos == first_pos) return true;
  }
}

void M3Sim::MoveChipOnBelt(M3Cell& cell, M3Chip* chip, std::int32_t cur_turn) {
  const M3Pos from = chip ? chip->pos() : M3Pos::None;
  cell.SetChip(chip, true);
  cell.belt->last_turns_num = cur_turn;
  if (!chip) return;
  chip->move_on_belt_sequence_ticks = Ticks(MOVE_ON_BELT_TIME);
  OnMoveOnBelt(chip, from, cell.pos);
}

void M3Sim::DeclarePortalSink(std::uint32_t type, PortalSinkCb cb) {
  if (!portal_sinks.emplace(type, std::move(cb)).second)
    throw Error("the portal " + KindName(type) + " has a sink already");
}

// CheckPortalSink leaves a chip under a barrier or a curtain where it is.
bool M3Sim::CheckPortalSink(M3Chip& c, M3Pos dest_pos) {
  M3Portal* portal = field->portals.GetBetween(c.pos(), dest_pos);
  if (!portal || M3Extensions::IsLocked(field->cells, c.pos())) return false;
  const auto sink = portal_sinks.find(portal->type());
  return sink != portal_sinks.end() && sink->second(*portal, c);
}

// A chip waits in front of a portal while the exit is free or clearing.
bool M3Sim::NeedWaitFallToPortal(const M3Chip& c, M3Pos dest_pos) const {
  const M3Portal* portal = field->portals.GetBetween(c.pos(), dest_pos);
  if (!portal || !portal->link_out || !portal_sinks.contains(portal->type())) return false;
  const M3Cell* exit = field->cells.TryAt(portal->link_out->pos);
  if (!exit) return false;
  return exit->block_for_fall_sequence_ticks > 0 || !exit->chip || exit->chip->IsLeavesPos(dest_pos);
}

bool M3Sim::PortalTeleport(M3Portal* portal, M3Chip& chip) {
  if (!portal || !portal->link_out) return false;
  const M3Pos exit = portal->link_out->pos;
  if (M3Extensions::IsLocked(field->cells, exit) || M3Extensions::IsLocked(field->cells, portal->pos)) return false;
  const M3Cell* cell = field->cells.TryAt(exit);
  if (!cell || cell->block_for_fall_sequence_ticks >= 1 || !IsEmptyChip(exit, chip.width(), chip.height()))
    return false;
  chip.teleport_sequence_ticks = Ticks(TELEPORT_TIME);
  chip.fpos = static_cast<FVec2>(exit - M3Extensions::ToM3Pos(cell->gravity));
  StartFallingTo(chip, portal->pos, exit, chip.fall_velocity == FInt());
  return true;
}

// SwallowChip takes the chip off the grid at once; the chip dies when its countdown expires.
void M3Sim::SwallowChip(M3Chip& chip) {
  chip.fall_target = M3Pos::None;
  chip.swallow_sequence_ticks = Ticks(SWALLOW_TIME);
  CellUnplace(&chip);
}

}  // namespace game
