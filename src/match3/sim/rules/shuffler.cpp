/*
 * Gives a board without moves a new arrangement, and decides when to look for one. TickShuffle
 * waits for an idle board and calls CheckShuffle, which asks NeedShuffle and then TryShuffle.
 * TryShuffle collects the movable chips of the active zone; each attempt then picks chips for one
 * move, places them by a mask, scatters the rest and tests the result. The members hint,
 * match_candidates and cur_match_mask are scratch space for these calls, while the list that
 * TryShuffle fills goes back to CheckShuffle, which marks and reports its chips.
 */
#include "match3/sim/rules/shuffler.h"

#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"

namespace game {
namespace {

void SwapChips(M3Cell& a, M3Cell& b) {
  // Kept aside because the first SetChip replaces a.chip.
  M3Chip* chip = a.chip;
  a.SetChip(b.chip, true);
  b.SetChip(chip, true);
}

}  // namespace

bool M3Shuffler::CanBeHinted(M3Sim& m3) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (hinter.MatchHint(m3, it.item->pos, hint)) return true;
  return false;
}

bool M3Shuffler::CanBeShuffled(M3Sim& m3, const M3Chip* chip) {
  return chip && chip->is_idle() && chip->conf->can_be_shuffled &&
         !M3Extensions::IsLocked(m3.field->cells, chip->pos());
}

// False means either that a move already exists, with list left untouched, or that no arrangement
// with a move was reached. CheckShuffle asks NeedShuffle first, so it can take false as a loss.
bool M3Shuffler::TryShuffle(M3Sim& m3, M3ChipList& list) {
  if (CanBeHinted(m3)) return false;
  CollectItems(m3, list);
  return list.size() >= 2 && TryShuffleChips(m3, list);
}

void M3Shuffler::CollectItems(M3Sim& m3, M3ChipList& list) {
  list.clear();
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (CanBeShuffled(m3, it.item->chip)) list.push_back(it.item->chip);
}

bool M3Shuffler::TryShuffleChips(M3Sim& m3, M3ChipList& list) {
  // Swaps are not undone between attempts: each starts from the board the last one left, and a
  // failure leaves the chips scattered.
  for (std::int32_t attempt = 0; attempt < max_attempts; ++attempt) {
    ShuffleList(list);
    match_candidates.clear();
    // Where no move can be planted, chance may still bring one.
    if (!TryFindPotentialMatch(m3, list, match_candidates)) match_candidates.clear();
    ShuffleChips(m3, list, match_candidates);
    if (!HasMatch(m3) && CanBeHinted(m3)) return true;
  }
  // After the last attempt a board that also holds a ready match is accepted, as long as it has a
  // move.
  return CanBeHinted(m3);
}

template <class Item>
void M3Shuffler::ShuffleList(std::vector<Item>& list) {
  const auto count = std::int32_t(list.size());
  for (std::int32_t i = 0; i < count; ++i) {
    // Drawing from i upwards leaves the settled places alone. With 3 items, i = 1 may draw 1 or 2;
    // count itself must be excluded, as it is past the end.
    const std::int32_t j = rand.GetRandomRange(i, count);
    std::swap(list[std::size_t(i)], list[std::size_t(j)]);
  }
}

// Choosing the chips of the planted move.

bool M3Shuffler::TryFindPotentialMatch(M3Sim& m3, const M3ChipList& list, M3ChipList& match_candidates) {
  if (!TryFindCandidatesForMatchWithBomb(m3, list, match_candidates)) {
    match_candidates.clear();
    if (!TryFindCandidatesForSimpleMatch(list, match_candidates)) return false;
  }
  cur_match_mask.clear();
  M3Pos anchor;
  // The number of chips picked selects the masks: a bomb and its partner need a mask of two cells,
  // a simple match one of four. The mask is appended to cur_match_mask, hence the clearing before.
  if (!TryFindMaskMatch(m3, match_candidates.size(), cur_match_mask, anchor)) return false;
  ApplyMask(m3, cur_match_mask, anchor, match_candidates);
  return true;
}

bool M3Shuffler::TryFindCandidatesForMatchWithBomb(M3Sim& m3, const M3ChipList& list, M3ChipList& match_candidates) {
  M3Chip* bomb = FindBomb(m3, list);
  if (!bomb) return false;
  match_candidates.push_back(bomb);
  M3Chip* partner = FindAnyNotInTheList(list, match_candidates);
  if (partner) match_candidates.push_back(partner);
  return partner != nullptr;
}

bool M3Shuffler::TryFindCandidatesForSimpleMatch(const M3ChipList& list, M3ChipList& match_candidates) {
  if (!TryFindSameChipsByType(list, match_candidates, 3)) return false;
  // The partner goes last because ApplyMask pairs chips and cells by index. It must be of another
  // kind: with the mask {0,0}, {1,0}, {2,-1}, {2,0}, a fourth equal chip would complete the row at
  // once.
  M3Chip* partner = FindAnyNotInTheList(list, match_candidates.front()->type());
  if (partner) match_candidates.push_back(partner);
  return partner != nullptr;
}

// TryFindSameChipsByType goes by kind, not by colour.
bool M3Shuffler::TryFindSameChipsByType(const M3ChipList& list, M3ChipList& match_candidates, std::size_t count) {
  // Kinds met before start were already counted to the end of the list, so looking only from start
  // onwards misses nothing.
  for (std::size_t start = 0; start < list.size(); ++start) {
    match_candidates.clear();
    for (std::size_t i = start; i < list.size(); ++i) {
      if (list[i]->type() != list[start]->type()) continue;
      match_candidates.push_back(list[i]);
      if (match_candidates.size() == count) return true;
    }
  }
  return false;
}

M3Chip* M3Shuffler::FindBomb(M3Sim& m3, const M3ChipList& list) {
  for (M3Chip* chip : list)
    if (m3.IsBomb(chip->type())) return chip;
  return nullptr;
}

M3Chip* M3Shuffler::FindAnyNotInTheList(const M3ChipList& list, const M3ChipList& exceptions) {
  for (M3Chip* chip : list)
    if (!exceptions.Contains(chip)) return chip;
  return nullptr;
}

M3Chip* M3Shuffler::FindAnyNotInTheList(const M3ChipList& list, std::uint32_t except_type) {
  for (M3Chip* chip : list)
    if (chip->type() != except_type) return chip;
  return nullptr;
}

// Choosing the place of the planted move.

bool M3Shuffler::TryFindMaskMatch(M3Sim& m3, std::size_t count, M3PosList& match_mask, M3Pos& mask_pos) {
  mask_pos = M3Pos::Zero;
  ShuffleMatchMasks();
  for (const M3PosList& mask : match_masks) {
    if (mask.size() != count) continue;
    M3GridRandAllIterator<M3Cell> it(m3.field->cells, rand, m3.GetActiveZoneRect());
    while (it.Next()) {
      if (!CheckMaskMatch(m3, mask, it.item->pos)) continue;
      mask_pos = it.item->pos;
      match_mask.insert(match_mask.end(), mask.begin(), mask.end());
      return true;
    }
  }
  return false;
}

bool M3Shuffler::CheckMaskMatch(M3Sim& m3, const M3PosList& mask, M3Pos mask_pos) {
  for (std::size_t k = 0; k < mask.size(); ++k) {
    const M3Pos pos = mask_pos + mask[k];
    const M3Cell* cell = m3.field->cells.TryAt(pos);
    if (!cell || !m3.IsInActiveZone(pos) || cell->IsLocked()) return false;
    // Only the last cell, k = 3 in a mask of four, may be empty; a chip standing there must still
    // be free to move.
    const bool may_be_empty = k + 1 == mask.size();
    if (cell->chip ? !CanBeShuffled(m3, cell->chip) : !may_be_empty) return false;
  }
  return !mask.empty();
}

void M3Shuffler::ApplyMask(M3Sim& m3, const M3PosList& match_mask, M3Pos mask_pos, const M3ChipList& match_candidates) {
  for (std::size_t k = 0; k < match_mask.size(); ++k) {
    M3Cell& target = *m3.field->cells.At(match_mask[k] + mask_pos);
    if (k + 1 == match_mask.size() && !target.chip) continue;
    // The candidate's position is read anew for each swap, since an earlier swap may have moved
    // it: a candidate 1 that stood on the first target is now where candidate 0 was.
    SwapChips(*m3.field->cells.At(match_candidates[k]->pos()), target);
  }
}

void M3Shuffler::ShuffleChips(M3Sim& m3, const M3ChipList& list, const M3ChipList& match_candidates) {
  const auto is_free = [&](const M3Chip* chip) { return !match_candidates.Contains(chip) && CanBeShuffled(m3, chip); };
  std::size_t index = 0;
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next() && index < list.size();) {
    M3Cell& cell = *it.item;
    if (!is_free(cell.chip)) continue;
    const M3Chip* other = list[index++];
    if (other == cell.chip || !is_free(other)) continue;
    // A chip neither further right nor further down is passed over: cell (2,1) swaps with (0,3),
    // as 1 < 3, but not with (1,0). The list entry is used up either way.
    if (cell.pos.x < other->pos().x || cell.pos.y < other->pos().y) SwapChips(cell, *m3.field->cells.At(other->pos()));
  }
}

bool M3Shuffler::HasMatch(M3Sim& m3) {
  for (auto it = m3.GetActiveZoneCellsIterator(); it.Next();)
    if (matcher.Match(*m3.assets, it.item->pos, true)) return true;
  return false;
}

// The board's side.

// A zone that is done needs no moves any more, and must not lose the level for want of them.
void M3Sim::TickShuffle() {
  if (!shuffler || is_loss || is_win || wait_field_switch || shuffle_blockers >= 1) return;
  if (!IsIdle({.check_marks = true})) {
    // A busy board forgets the turn, so the next idle tick looks again even if the turn number has
    // not changed. An idle board is searched once per turn, not on each tick.
    last_shuffle_check_turn = -1;
  } else if (last_shuffle_check_turn != turns_num_) {
    last_shuffle_check_turn = turns_num_;
    CheckShuffle(false);
  }
}

void M3Sim::CheckShuffle(bool is_quiet) {
  if (!shuffler || !shuffler->NeedShuffle(*this)) return;
  if (!shuffler->TryShuffle(*this, tmp_shuffle_chips)) {
    if (!is_quiet) OnEvent(M3Event::LoseByShuffle);
    return;
  }
  for (M3Chip* chip : tmp_shuffle_chips) {
    chip->shuffle_sequence_ticks = Ticks(SHUFFLE_TIME);
    // Read after the shuffle, so the new places are queued. The list holds all collected chips,
    // including those that stayed where they were.
    delayed_match_candidates.Add(tick_num_, chip->pos());
  }
  if (!is_quiet) OnShuffle(tmp_shuffle_chips);
}

}  // namespace game
