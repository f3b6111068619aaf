// Positions, directions and rectangles of the board: x grows to the right, y downwards, row 0 is the top row.
#pragma once

#include <cstdint>
#include <limits>
#include <string>
#include <vector>

#include "match3/sim/board/fint.h"
#include "records/match3/board.h"
#include "records/match3/levels.h"

namespace game {

struct M3Pos {
  static const M3Pos Zero;
  static const M3Pos None;  // the marker for "no position"

  constexpr M3Pos() = default;
  constexpr M3Pos(std::int32_t x, std::int32_t y) : x(x), y(y) {}
  M3Pos(const M3ConfPos& conf) : x(conf.x), y(conf.y) {}
  operator M3ConfPos() const {
    M3ConfPos conf;
    conf.x = x;
    conf.y = y;
    return conf;
  }
  constexpr explicit operator FVec2() const { return {FInt(x), FInt(y)}; }

  constexpr bool is_none() const;
  constexpr M3Pos to_left() const { return {x - 1, y}; }
  constexpr M3Pos to_right() const { return {x + 1, y}; }
  constexpr M3Pos to_above() const { return {x, y - 1}; }
  constexpr M3Pos to_below() const { return {x, y + 1}; }

  constexpr M3Pos operator+(M3Pos other) const { return {x + other.x, y + other.y}; }
  constexpr M3Pos operator-(M3Pos other) const { return {x - other.x, y - other.y}; }
  friend constexpr bool operator==(M3Pos a, M3Pos b) { return a.x == b.x && a.y == b.y; }
  constexpr bool IsEqual(M3Pos other) const { return *this == other; }
  constexpr std::int32_t GetHashCode() const { return x ^ y; }
  // The position's term in every board checksum.
  constexpr std::uint32_t ToUInt32() const { return (std::uint32_t(x) & 0xAA) + (std::uint32_t(y) & 0xBB); }
  std::string ToString() const;

  std::int32_t x = 0, y = 0;
};

inline constexpr M3Pos M3Pos::Zero = {0, 0};
inline constexpr M3Pos M3Pos::None = {std::numeric_limits<std::int32_t>::min(),
                                      std::numeric_limits<std::int32_t>::min()};
constexpr bool M3Pos::is_none() const {
  return *this == None;
}

struct M3Rect {
  constexpr M3Rect() = default;
  constexpr M3Rect(M3Pos top_left, std::int32_t width, std::int32_t height)
      : top_left(top_left), btm_right(top_left.x + width - 1, top_left.y + height - 1), width(width), height(height) {}

  constexpr bool Contains(M3Pos pos) const {
    return top_left.x <= pos.x && pos.x <= btm_right.x && top_left.y <= pos.y && pos.y <= btm_right.y;
  }
  constexpr bool Contains(const M3Rect& other) const { return Contains(other.top_left) && Contains(other.btm_right); }
  std::string ToString() const;

  M3Pos top_left;
  M3Pos btm_right;  // inclusive
  std::int32_t width = 0, height = 0;
};

class M3PosList : public std::vector<M3Pos> {
 public:
  using std::vector<M3Pos>::vector;
  explicit M3PosList(const std::vector<M3ConfPos>& conf) { AddRange(conf); }

  void AddRange(const std::vector<M3ConfPos>& conf) { insert(end(), conf.begin(), conf.end()); }
  bool Has(M3Pos o) const;
  void Remove(M3Pos o);  // every entry equal to o
  bool Contains(const M3PosList& ps) const;
  std::string ToString() const;
};

// A position waiting for a match check, with the board tick at which it was queued.
struct M3PosCandidate {
  friend constexpr bool operator==(const M3PosCandidate& a, const M3PosCandidate& b) {
    return a.tick == b.tick && a.pos == b.pos;
  }

  std::uint64_t tick = 0;
  M3Pos pos;
};

class M3PosCandidateList : public std::vector<M3PosCandidate> {
 public:
  void Add(std::uint64_t tick, M3Pos p) { push_back({tick, p}); }
  void AddUniqueToEnd(std::uint64_t tick, M3Pos p);
  bool Find(M3Pos pos, M3PosCandidate& cand) const;
  void Remove(M3Pos o);  // every entry at o

  // The entry may have moved forward meanwhile.
  void RemoveAt(std::size_t index, const M3PosCandidate& entry);
  void ResetTicks();
  std::string ToString() const;
};

}  // namespace game
