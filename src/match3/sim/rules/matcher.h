// Finds, from one cell, a group of same-coloured chips that fills a declared shape.
#pragma once

#include <cstdint>
#include <vector>

#include "match3/sim/board/cell.h"
#include "match3/sim/board/grid.h"

namespace game {

class M3Assets;
class M3Field;

// A shape, and the chips and positions of its last fit: copy them before anything else searches.
struct M3Match {
  std::uint32_t type = 0;  // the chip that the shape creates, 0 for none
  M3PosList cells;
  std::int32_t size_x = 0, size_y = 0;
  M3ChipList matched_chips;
  M3PosList matched_pos;
};

class M3IMatcher {
 public:
  virtual ~M3IMatcher() = default;
  // Match returns null when there is no match. It searches every zone of the field unless check_zone is set.
  virtual M3Match* Match(const M3Assets& m3, M3Pos start_pos, bool check_zone) = 0;

  bool skips_taken = false;  // leaves those out that are taken already: M3Chip::is_taken
};

class M3Matcher : public M3IMatcher {
 public:
  explicit M3Matcher(bool decl_defaults = false);

  void DeclareDefaults();  // lines of three
  void DeclareMatch(std::uint32_t type, const M3PosList& cells);
  bool IsDeclared(const M3Match& m) const;
  M3Match* Match(const M3Assets& m3, M3Pos start_pos, bool check_zone) override;

  static M3Rect GetActiveZone(const M3Field& field);
  static void GetSize(const M3PosList& ps, std::int32_t& max_size_x, std::int32_t& max_size_y,
                      M3PosList* norm_ps = nullptr);
  static void GetMinMaxPos(const M3PosList& ps, M3Pos& min, M3Pos& max);
  // A chip that is leaving its cell matches nothing, nor does one of several cells.
  static bool GetMatchType(const M3Chip& chip, std::uint32_t& type, bool check_pos, M3Pos cell_pos);
  static bool Matches(const M3Chip& chip, std::uint32_t type, bool check_pos, M3Pos cell_pos);

 private:
  M3Match* TryMatchesInAllZones(const M3Assets& m3, M3Pos start_pos);
  M3Match* TryMatchesInOneZone(const M3Assets& m3, M3Pos start_pos, const M3Rect& zone);
  void FloodFill(const M3Grid<M3Cell>& cells, M3Pos start_pos, const M3Rect& zone);
  M3Match* TryMatches(const M3Grid<M3Cell>& cells, M3Pos start_pos);
  bool FitMatch(const M3Grid<M3Cell>& cells, M3Match& decl, M3Pos start_pos, std::int32_t max_size_x,
                std::int32_t max_size_y) const;
  static bool CanMatch(M3Pos pos, const M3Grid<M3Cell>& cells, const M3Rect& zone, std::uint32_t matched_type);

  std::vector<M3Match> decls;  // later ones win

  // The region of one colour around the start of the last search, as a list and as a mark per cell of the grid.
  M3PosList flood_fill;
  std::vector<std::uint32_t> flood_marks;
  std::uint32_t flood_mark = 0;
};

}  // namespace game
