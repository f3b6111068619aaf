/*
 * Searches, edits and prints rectangles and lists of positions; candidates are positions with a
 * tick.
 */
#include "match3/sim/board/pos.h"

#include <algorithm>

namespace game {

std::string M3Pos::ToString() const {
  return "x:" + std::to_string(x) + ",y:" + std::to_string(y);
}

std::string M3Rect::ToString() const {
  return "tl:" + top_left.ToString() + ", br:" + btm_right.ToString();
}

bool M3PosList::Has(M3Pos o) const {
  return std::find(begin(), end(), o) != end();
}

void M3PosList::Remove(M3Pos o) {
  // Removes each copy of the position, not just the first.
  std::erase(*this, o);
}

// Order and number of copies do not matter, and an empty ps is always contained.
bool M3PosList::Contains(const M3PosList& ps) const {
  return std::all_of(ps.begin(), ps.end(), [this](M3Pos pos) { return Has(pos); });
}

std::string M3PosList::ToString() const {
  std::string text;
  for (M3Pos pos : *this) text += "(" + pos.ToString() + ")";
  return text;
}

void M3PosCandidateList::AddUniqueToEnd(std::uint64_t tick, M3Pos p) {
  // Removing first keeps the position unique and moves it to the end, even if it was already
  // listed.
  Remove(p);
  Add(tick, p);
}

bool M3PosCandidateList::Find(M3Pos pos, M3PosCandidate& cand) const {
  for (const M3PosCandidate& entry : *this) {
    if (entry.pos != pos) continue;
    cand = entry;
    return true;
  }
  cand = {};
  return false;
}

void M3PosCandidateList::Remove(M3Pos o) {
  std::erase_if(*this, [o](const M3PosCandidate& entry) { return entry.pos == o; });
}

void M3PosCandidateList::RemoveAt(std::size_t index, const M3PosCandidate& entry) {
  // Searches from index back to the front, since earlier removals can only have moved the entry
  // forward. With index 5 and three entries left it tries 2, 1 and 0. Position and tick must both
  // match, and at most one entry goes.
  for (std::size_t i = std::min(index + 1, size()); i-- > 0;) {
    if (!((*this)[i] == entry)) continue;
    erase(begin() + static_cast<std::ptrdiff_t>(i));
    return;
  }
}

void M3PosCandidateList::ResetTicks() {
  for (M3PosCandidate& entry : *this) entry.tick = 0;
}

std::string M3PosCandidateList::ToString() const {
  std::string text;
  for (const M3PosCandidate& entry : *this) text += "(" + entry.pos.ToString() + "@" + std::to_string(entry.tick) + ")";
  return text;
}

}  // namespace game
