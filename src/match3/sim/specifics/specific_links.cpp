/*
 * Reads the links of bowknots and follows the threads of bobbins over the board. A bobbin piece's
 * record names in [3] and [4] the cell of the next piece towards the end. Walking that way just
 * follows the records, while walking back to the head means searching the board for the piece that
 * points here.
 */
#include "match3/sim/specifics/specific_links.h"

#include "match3/sim/board/field.h"

namespace game {

bool M3SpecificBowknot::IsForChip(std::uint32_t chip) const {
  return chip == KindOf(M3Chips::bowknot) || chip == KindOf(M3Chips::bowknot_violet);
}

M3LinkDirection M3SpecificBowknot::CellGetLinks(const M3ConfLevelSpecifics& s) const {
  return static_cast<M3LinkDirection>(Get(s, 3));
}

// Entry [3] is a set of bits, one or more per direction, so a piece can be linked to several
// sides.
bool M3SpecificBowknot::CellIsConnected(const M3ConfLevelSpecifics& s, M3LinkDirection direction) const {
  return (Get(s, 3) & std::int32_t(direction)) != 0;
}

bool M3SpecificBobbin::IsForChip(std::uint32_t chip) const {
  return chip == KindOf(M3Chips::bobbin) || chip == KindOf(M3Chips::bobbin_line) ||
         chip == KindOf(M3Chips::bobbin_turn_l) || chip == KindOf(M3Chips::bobbin_turn_r);
}

M3Pos M3SpecificBobbin::GetLastPos(const M3ConfLevelSpecifics& specifics) const {
  return {Get(specifics, 3), Get(specifics, 4)};
}

M3Chip* M3SpecificBobbin::PieceAt(const M3Field& field, M3Pos pos) const {
  const M3Cell* cell = field.cells.TryAt(pos);
  return cell && cell->chip && IsForChip(cell->chip->type()) ? cell->chip : nullptr;
}

// A thread also ends where the cell it points to is off the board, empty or holds some other chip.
bool M3SpecificBobbin::IsEnd(const M3Field& field, const M3ConfLevelSpecifics& specifics) const {
  return IsEnd(specifics) || !PieceAt(field, GetLastPos(specifics));
}

bool M3SpecificBobbin::IsPreEnd(const M3Field& field, const M3ConfLevelSpecifics& specifics) const {
  const M3Cell* next = field.cells.TryAt(GetLastPos(specifics));
  const M3ConfLevelSpecifics* s = next ? FindSpecifics(next->chip) : nullptr;
  return s && IsEnd(field, *s);
}

// Steps backwards until it meets a chip of type bobbin. If (0,0) points to (1,0) and that to
// (1,1), a start at (1,1) goes through (1,0) to (0,0). A piece that nobody points to and that is
// no bobbin gives null.
M3Chip* M3SpecificBobbin::GetStartChipFor(const M3Field& field, M3Chip* chip) const {
  // A thread is at most as long as the board has cells: records that point in a circle have no head.
  for (std::int32_t steps = field.cells.Width * field.cells.Height; chip && steps > 0; --steps) {
    if (chip->type() == KindOf(M3Chips::bobbin)) return chip;
    M3Chip* before = nullptr;
    for (auto it = field.cells.GetIterator(); !before && it.Next();) {
      const M3ConfLevelSpecifics* s = PieceAt(field, it.item->pos) ? FindSpecifics(it.item->chip) : nullptr;
      if (s && !IsEnd(*s) && GetLastPos(*s) == chip->pos()) before = it.item->chip;
    }
    chip = before;
  }
  return nullptr;
}

M3ChipList M3SpecificBobbin::GetBodyChipsByStart(const M3Field& field, M3Chip* start_chip) const {
  M3ChipList pieces;
  // The Contains check ends the walk when records lead back to a piece already listed.
  for (M3Chip* piece = start_chip; piece && IsForChip(piece->type()) && !pieces.Contains(piece);) {
    pieces.push_back(piece);
    const M3ConfLevelSpecifics* s = FindSpecifics(piece);
    piece = s && !IsEnd(field, *s) ? PieceAt(field, GetLastPos(*s)) : nullptr;
  }
  return pieces;
}

M3Dir M3SpecificBobbin::GetLastDir(const M3ConfLevelSpecifics& specifics) const {
  return GetLastDir(GetPos(specifics), GetLastPos(specifics));
}

// The x difference decides first, and y grows downwards: from (2,3) to (2,2) is UP. Equal
// positions give DOWN.
M3Dir M3SpecificBobbin::GetLastDir(M3Pos curr_pos, M3Pos last_pos) {
  if (last_pos.x != curr_pos.x) return last_pos.x > curr_pos.x ? M3Dir::RIGHT : M3Dir::LEFT;
  return last_pos.y < curr_pos.y ? M3Dir::UP : M3Dir::DOWN;
}

std::int32_t M3SpecificBobbin::AngleLine(M3Dir dir) {
  switch (dir) {
    case M3Dir::UP: return 180;
    case M3Dir::LEFT: return 270;
    case M3Dir::RIGHT: return 90;
    default: return 0;
  }
}

// A left turn is 90 degrees less than a right turn in the same direction, counted round the
// circle: for UP, 270 against 0.
std::int32_t M3SpecificBobbin::AngleTurn(M3Dir dir, bool is_left) {
  switch (dir) {
    case M3Dir::DOWN: return is_left ? 90 : 180;
    case M3Dir::UP: return is_left ? 270 : 0;
    case M3Dir::LEFT: return is_left ? 0 : 90;
    case M3Dir::RIGHT: return is_left ? 180 : 270;
    default: return 0;
  }
}

std::int32_t M3SpecificBobbin::GetLastPosAngle(std::uint32_t type, M3Dir dir) {
  if (type == KindOf(M3Chips::bobbin) || type == KindOf(M3Chips::bobbin_line)) return AngleLine(dir);
  if (type == KindOf(M3Chips::bobbin_turn_l)) return AngleTurn(dir, true);
  if (type == KindOf(M3Chips::bobbin_turn_r)) return AngleTurn(dir, false);
  return 0;
}

}  // namespace game
