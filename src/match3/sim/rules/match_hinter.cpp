/*
 * Scores the moves open to one cell and keeps the heaviest. MatchHint tries a swap in four
 * directions and then a bomb set off in place; each swap goes through CanSwap, whose result is
 * weighed by size, by the special chip it makes and by the open goals it serves. A weight of 0
 * means no hint. The tries share temp_hint and swap_result, which each new try overwrites, so the
 * best move so far is copied into the caller's hint.
 */
#include "match3/sim/rules/match_hinter.h"

#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/sim.h"

namespace game {

M3Pos M3Hint::dest_pos() const {
  const M3Pos step = M3Extensions::ToM3Pos(direction);
  return step.is_none() ? M3Pos::None : start_pos + step;
}

// The direction is left as it was. It means nothing while chips is empty, which is what IsValid
// goes by.
void M3Hint::Clear() {
  start_pos = M3Pos::None;
  chips.clear();
  booster = 0;
  weight = 0;
}

void M3Hint::CopyTo(M3Hint& h) const {
  h.start_pos = start_pos;
  h.direction = direction;
  h.weight = weight;
  h.chips.assign(chips.begin(), chips.end());
  h.booster = booster;
}

// The comparison is strict, so on equal weights the direction tried first stays, and a swap of
// weight 100 beats the bomb in place.
bool M3MatchHinter::MatchHint(M3Sim& m3, M3Pos check_pos, M3Hint& hint) {
  hint.Clear();
  temp_hint.Clear();
  temp_hint.start_pos = check_pos;
  for (M3HintDirection dir :
       {M3HintDirection::LEFT, M3HintDirection::RIGHT, M3HintDirection::BOTTOM, M3HintDirection::TOP})
    if (TryDirection(m3, temp_hint, dir) && hint.weight < temp_hint.weight) temp_hint.CopyTo(hint);

  const M3Cell* cell = m3.field->cells.TryAt(check_pos);
  if (cell && !cell->IsLocked() && !cell->cover && m3.IsActivatableBomb(cell->chip)) {
    temp_hint.chips.assign(1, cell->chip);
    temp_hint.direction = M3HintDirection::SELF;
    temp_hint.weight = BOMB_WEIGHT;
  }
  // Without a bomb, temp_hint still holds the last direction, either emptied by its failure or
  // compared already, so this changes nothing.
  if (hint.weight < temp_hint.weight) temp_hint.CopyTo(hint);
  return hint.weight > 0;
}

bool M3MatchHinter::TryDirection(M3Sim& m3, M3Hint& hint, M3HintDirection dir) {
  if (!TryPos(m3, hint.start_pos, hint.start_pos + M3Extensions::ToM3Pos(dir))) {
    // A failed try must not leave the previous direction's weight behind, or MatchHint's last
    // comparison could take it for a move.
    hint.chips.clear();
    hint.weight = 0;
    return false;
  }
  hint.chips.assign(swap_result.chips.begin(), swap_result.chips.end());
  hint.weight = CalculateMatchWeight(m3, swap_result);
  hint.direction = dir;
  return true;
}

bool M3MatchHinter::TryPos(M3Sim& m3, M3Pos check_pos, M3Pos next_pos) {
  swap_result.Clear();
  // A swap can be allowed and still match nothing; that is no hint. The check for chips also lets
  // the weighing use first_chip without a null test.
  return m3.CanSwap(check_pos, next_pos, {.result = &swap_result, .check_block_input = false}) &&
         !swap_result.chips.empty() && !HasHideHintChips(m3, swap_result.chips);
}

bool M3MatchHinter::HasHideHintChips(const M3Sim& m3, const M3ChipList& list) {
  // One such chip is enough to drop the whole move. A threshold of 0 turns the rule off; with a
  // cover of life 1, a threshold of 1 hides the move and 2 does not.
  return std::any_of(list.begin(), list.end(), [&](const M3Chip* chip) {
    const M3Cover* cover = M3Extensions::TryGetCover(m3.field->cells, chip->pos());
    return cover && cover->conf->hide_hint_at_life != 0 && cover->life >= cover->conf->hide_hint_at_life;
  });
}

std::int32_t M3MatchHinter::CalculateMatchWeight(const M3Sim& m3, const M3SwapResult& swap_result) {
  const auto n = std::int32_t(swap_result.chips.size());
  const M3Chip& first = *swap_result.first_chip();
  const bool is_bomb = m3.IsBomb(first.type());
  if (n <= 2 && !is_bomb) return 0;

  std::int32_t weight = 0;
  // A special chip pays a hundredfold, so a hint weight of 2 gives 200. With a turn limit and
  // fewer than 4 turns left it pays nothing.
  if (swap_result.HasReplacement() && (!m3.use_turns_limit || m3.turns_left() >= 4))
    weight = m3.assets->GetConfChip(swap_result.replacement_type).match_hint_weight * 100;
  weight += CalculateGoalsWeight(m3, swap_result);
  if (is_bomb && (first.conf->can_be_activated || n > 1)) weight += first.conf->match_hint_weight + n;
  // The number of chips counts only when nothing else does: a plain match of four weighs 4, but
  // one that makes a special chip worth 200 weighs 200, not 204.
  return weight > 0 ? weight : n;
}

std::int32_t M3MatchHinter::CalculateGoalsWeight(const M3Sim& m3, const M3SwapResult& swap_result) {
  const M3ChipList& chips = swap_result.chips;
  const M3Field& field = *m3.field;
  std::int32_t weight = 0;
  // Looks at the first chip and those nested in it, not at the rest of the match. Four red chips
  // under an open red goal bring 4 * 10 = 40.
  for (const M3Chip* chip = swap_result.first_chip(); chip; chip = chip->child)
    if (field.HasIncompleteGoals(chip->type())) weight += std::int32_t(chips.size()) * TARGET_CHIP_WEIGHT;

  if (field.HasIncompleteGoals(KindOf(M3Mats::carpet))) {
    std::int32_t bare = 0, covered = 0;
    for (const M3Chip* chip : chips) {
      if (m3.IsEmptyMat(chip->pos()))
        ++bare;
      else if (field.cells.TryAt(chip->pos()))
        ++covered;
    }
    // Bare cells pay only if the match also touches a cell that is not bare. Two bare cells and
    // one with carpet give 2 * 25 = 50; three bare ones give nothing.
    if (bare > 0 && covered > 0) weight += bare * MAT_CHIP_WEIGHT;
  }
  if (field.HasIncompleteGoals(KindOf(M3GoalTags::letter))) {
    for (const M3Chip* chip : chips) {
      const M3Cell* cell = m3.FindHostCell(chip);
      if (cell && cell->blocked && cell->blocked->goal_tag() == M3GoalTags::letter) weight += LETTER_CELL_WEIGHT;
    }
  }
  if (field.HasIncompleteGoals(KindOf(M3Chips::key))) weight += CalculateKeysWeight(m3, swap_result);
  for (const auto& [type, chip_weight] : {std::pair{M3Chips::box, BOX_CHIP_WEIGHT},
                                          {M3Chips::plate, PLATE_CHIP_WEIGHT},
                                          {M3Chips::flower, FLOWER_CHIP_WEIGHT}})
    if (field.HasIncompleteGoals(KindOf(type)))
      weight += CalculateCollectChipWeight(m3, swap_result, KindOf(type), chip_weight);
  return weight;
}

// Keys fall when something below them goes. The lower a key has come, the more it weighs.
std::int32_t M3MatchHinter::CalculateKeysWeight(const M3Sim& m3, const M3SwapResult& swap_result) {
  std::int32_t weight = 0;
  for (auto it = m3.field->cells.GetIterator(); it.Next();) {
    const M3Cell& cell = *it.item;
    if (!cell.chip || cell.chip->type() != KindOf(M3Chips::key)) continue;
    // Rows are numbered downwards, so a larger y lies below the key. A key counts once, however
    // many matched chips are under it: in row 2 it brings 180, in row 0 nothing.
    const bool above_some = std::any_of(swap_result.chips.begin(), swap_result.chips.end(), [&](const M3Chip* chip) {
      return chip->pos().x == cell.pos.x && chip->pos().y > cell.pos.y;
    });
    if (above_some) weight += cell.pos.y * KEY_CHIP_WEIGHT;
  }
  return weight;
}

std::int32_t M3MatchHinter::CalculateCollectChipWeight(const M3Sim& m3, const M3SwapResult& swap_result,
                                                       std::uint32_t type, std::int32_t chip_weight) {
  // Neighbours are counted per matched chip, so a box that touches two of them counts twice, 2 *
  // 50 = 100. Bombs have their own neighbour lookup.
  std::int32_t weight = 0;
  for (const M3Chip* chip : swap_result.chips) {
    const M3ChipList neighbours = m3.IsBomb(chip->type()) ? M3Extensions::GetBombNeighbours(*chip, m3.field->cells)
                                                          : M3Extensions::GetNeighbours(*chip, m3.field->cells);
    weight += chip_weight * std::int32_t(std::count_if(neighbours.begin(), neighbours.end(),
                                                       [&](const M3Chip* other) { return other->type() == type; }));
  }
  return weight;
}

}  // namespace game
