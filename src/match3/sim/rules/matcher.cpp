/*
 * Searches for a declared shape around one cell. Match picks the zone or zones to search,
 * FloodFill collects the connected cells of the start chip's type, and FitMatch lays each shape
 * over that region so that it includes the start cell. The region is kept in members that the next
 * search overwrites. The result points into the list of shapes, and its chips and positions last
 * only until that shape is tried again.
 */
#include "match3/sim/rules/matcher.h"

#include <algorithm>
#include <limits>

#include "match3/sim/extensions.h"
#include "match3/sim/setup/assets.h"

namespace game {

M3Matcher::M3Matcher(bool decl_defaults) {
  if (decl_defaults) DeclareDefaults();
}

void M3Matcher::DeclareDefaults() {
  DeclareMatch(0, {{0, 0}, {1, 0}, {2, 0}});
  DeclareMatch(0, {{0, 0}, {0, 1}, {0, 2}});
}

// The order of calls sets the priority, as TryMatches starts from the last shape. The list may
// move when it grows, so a pointer that Match returned earlier must not be used after this.
void M3Matcher::DeclareMatch(std::uint32_t type, const M3PosList& cells) {
  M3Match& match = decls.emplace_back();
  match.type = type;
  match.cells = cells;
  GetSize(cells, match.size_x, match.size_y);
  match.matched_chips.reserve(cells.size());
  match.matched_pos.reserve(cells.size());
}

bool M3Matcher::IsDeclared(const M3Match& m) const {
  // Each list must contain the other, so the order of cells doesn't matter, but their offset does:
  // a shape shifted by one cell counts as a different one.
  return std::any_of(decls.begin(), decls.end(), [&m](const M3Match& decl) {
    return decl.type == m.type && decl.cells.Contains(m.cells) && m.cells.Contains(decl.cells);
  });
}

M3Match* M3Matcher::Match(const M3Assets& m3, M3Pos start_pos, bool check_zone) {
  const M3Field& field = m3.fields.current();
  // A field with a single zone takes the other path even without check_zone, because GetActiveZone
  // then gives the whole grid and ignores that zone's own rectangle. A field without zones ends up
  // here and finds nothing.
  if (!check_zone && field.zones.size() != 1) return TryMatchesInAllZones(m3, start_pos);
  return TryMatchesInOneZone(m3, start_pos, GetActiveZone(field));
}

M3Rect M3Matcher::GetActiveZone(const M3Field& field) {
  if (field.zones.size() == 1) return {M3Pos::Zero, field.cells.Width, field.cells.Height};
  return field.zone->rect;
}

void M3Matcher::GetSize(const M3PosList& ps, std::int32_t& max_size_x, std::int32_t& max_size_y, M3PosList* norm_ps) {
  M3Pos min, max;
  GetMinMaxPos(ps, min, max);
  // Both ends count, hence the + 1: cells at x = 1 and x = 3 span 3. With norm_ps they are also
  // appended, moved to x = 0 and x = 2; the list is not cleared first.
  max_size_x = max.x - min.x + 1;
  max_size_y = max.y - min.y + 1;
  if (!norm_ps) return;
  for (M3Pos pos : ps) norm_ps->push_back(pos - min);
}

void M3Matcher::GetMinMaxPos(const M3PosList& ps, M3Pos& min, M3Pos& max) {
  constexpr std::int32_t most = std::numeric_limits<std::int32_t>::max();
  min = {most, most};
  // This start lies just below the lowest grid coordinate, so positions are expected not to be
  // negative. An empty list leaves both start values as they are.
  max = {-1, -1};
  for (M3Pos pos : ps) {
    min = {std::min(min.x, pos.x), std::min(min.y, pos.y)};
    max = {std::max(max.x, pos.x), std::max(max.y, pos.y)};
  }
}

M3Match* M3Matcher::TryMatchesInAllZones(const M3Assets& m3, M3Pos start_pos) {
  for (const auto& zone : m3.fields.current().zones)
    if (M3Match* match = TryMatchesInOneZone(m3, start_pos, zone->rect)) return match;
  return nullptr;
}

M3Match* M3Matcher::TryMatchesInOneZone(const M3Assets& m3, M3Pos start_pos, const M3Rect& zone) {
  const M3Grid<M3Cell>& cells = m3.fields.current().cells;
  FloodFill(cells, start_pos, zone);
  // A shape of fewer than three cells can be declared, but is not found in a region smaller than
  // three.
  return flood_fill.size() < 3 ? nullptr : TryMatches(cells, start_pos);
}

// The start cell itself is not tested for a lock: whoever searches from a locked cell has a reason.
void M3Matcher::FloodFill(const M3Grid<M3Cell>& cells, M3Pos start_pos, const M3Rect& zone) {
  flood_fill.clear();
  const M3Chip* start = M3Extensions::TryGetChip(cells, start_pos);
  std::uint32_t matched_type = 0;
  // Leaves the region empty, which the caller treats as no match. The marks are then out of date
  // and must not be read.
  if (!start || !zone.Contains(start_pos) || !GetMatchType(*start, matched_type, true, start_pos)) return;

  flood_marks.resize(std::max(flood_marks.size(), std::size_t(cells.Width * cells.Height)));
  // Raising the mark makes all older marks stale at once, so the grid need not be cleared for each
  // search. When the counter wraps to 0 it would equal untouched entries, so the marks are wiped
  // and counting restarts at 1.
  if (++flood_mark == 0) {
    std::fill(flood_marks.begin(), flood_marks.end(), 0);
    flood_mark = 1;
  }
  const auto add = [&](M3Pos pos) {
    flood_marks[std::size_t(pos.y * cells.Width + pos.x)] = flood_mark;
    flood_fill.push_back(pos);
  };
  add(start_pos);
  // The list is also the queue. Adding may move its storage, so the loop goes by index and copies
  // the position.
  for (std::size_t i = 0; i < flood_fill.size(); ++i) {
    const M3Pos pos = flood_fill[i];
    for (M3Pos next : {pos.to_left(), pos.to_right(), pos.to_above(), pos.to_below()}) {
      // Must come before the mark is read: a position left of column 0 would otherwise give the
      // index of a cell in the row above.
      if (!cells.IsValid(next)) continue;
      if (flood_marks[std::size_t(next.y * cells.Width + next.x)] == flood_mark) continue;
      // CanMatch goes first because it makes sure that there is a chip to ask. The start chip is
      // not asked whether it is taken.
      if (CanMatch(next, cells, zone, matched_type) && !(skips_taken && cells.At(next)->chip->is_taken())) add(next);
    }
  }
}

M3Match* M3Matcher::TryMatches(const M3Grid<M3Cell>& cells, M3Pos start_pos) {
  std::int32_t max_size_x = 0, max_size_y = 0;
  GetSize(flood_fill, max_size_x, max_size_y);
  for (auto decl = decls.rbegin(); decl != decls.rend(); ++decl)
    if (FitMatch(cells, *decl, start_pos, max_size_x, max_size_y)) return &*decl;
  return nullptr;
}

// No rotation is tried: every orientation that the rules want is a shape of its own.
bool M3Matcher::FitMatch(const M3Grid<M3Cell>& cells, M3Match& decl, M3Pos start_pos, std::int32_t max_size_x,
                         std::int32_t max_size_y) const {
  const std::size_t count = decl.cells.size();
  // A cheap way out: a region narrower, lower or smaller than the shape can't hold it.
  if (max_size_x < decl.size_x || max_size_y < decl.size_y || flood_fill.size() < count || count == 0) return false;
  const auto is_filled = [&](M3Pos pos) {
    return cells.IsValid(pos) && flood_marks[std::size_t(pos.y * cells.Width + pos.x)] == flood_mark;
  };
  for (std::size_t anchor = 0; anchor < count; ++anchor) {  // the start cell plays the role of this shape cell
    decl.matched_chips.clear();
    decl.matched_pos.clear();
    for (std::size_t j = 0; j < count; ++j) {
      // Begins with the anchor, so the first matched chip is the one in the start cell. For a line
      // of three with start (4, 2) and anchor 1, the cells tried are (4, 2), (5, 2) and (3, 2).
      const M3Pos pos = start_pos + decl.cells[(anchor + j) % count] - decl.cells[anchor];
      if (!is_filled(pos)) break;
      decl.matched_pos.push_back(pos);
      decl.matched_chips.push_back(cells.At(pos)->chip);
    }
    if (decl.matched_pos.size() == count) return true;
  }
  return false;
}

bool M3Matcher::CanMatch(M3Pos pos, const M3Grid<M3Cell>& cells, const M3Rect& zone, std::uint32_t matched_type) {
  const M3Cell* cell = cells.TryAt(pos);
  return cell && cell->chip && zone.Contains(pos) && Matches(*cell->chip, matched_type, true, pos) && !cell->IsLocked();
}

// A CHILD chip takes the type of the chip inside it, which must pass the same tests, at any depth.
// When the answer is false, type is 0.
bool M3Matcher::GetMatchType(const M3Chip& chip, std::uint32_t& type, bool check_pos, M3Pos cell_pos) {
  type = 0;
  if (M3Extensions::IsMultiCell(*chip.conf) || (check_pos && chip.IsLeavesPos(cell_pos))) return false;
  switch (chip.conf->match_mode) {
    case M3MatchMode::REGULAR: type = chip.match_type(); return true;
    case M3MatchMode::CHILD: return chip.child && GetMatchType(*chip.child, type, check_pos, cell_pos);
    default: return false;
  }
}

bool M3Matcher::Matches(const M3Chip& chip, std::uint32_t type, bool check_pos, M3Pos cell_pos) {
  std::uint32_t chip_type = 0;
  // The first test is needed because a chip that can't match leaves 0, which could equal the type
  // asked for.
  return GetMatchType(chip, chip_type, check_pos, cell_pos) && chip_type == type;
}

}  // namespace game
