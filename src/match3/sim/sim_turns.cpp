// The player's moves, the counting of turns, and how a level ends.
#include <algorithm>

#include "match3/sim/extensions.h"
#include "match3/sim/rules/boosters.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

constexpr std::int32_t MAX_TICKS_BEFORE_LOSS = 5;

}  // namespace

bool M3Sim::CanSwapNoMatch(M3Pos pos1, M3Pos pos2, bool check_block_input) const {
  if (check_block_input && block_input > 0) return false;
  if (!M3Extensions::IsAdjacent(pos1, pos2)) return false;
  if (!IsInActiveZone(pos1) || !IsInActiveZone(pos2)) return false;
  const M3Cell* cell1 = field->cells.TryAt(pos1);
  const M3Cell* cell2 = field->cells.TryAt(pos2);
  if (!cell1 || !cell2 || field->IsLockedWayForMovementOfChips(pos1, pos2)) return false;
  if (cell1->cover || !cell1->chip || !IsChipReadyForSwap(*cell1->chip)) return false;
  return !cell2->cover && (!cell2->chip || IsChipReadyForSwap(*cell2->chip));
}

bool M3Sim::CanSwap(M3Pos pos1, M3Pos pos2, M3SwapOptions options) {
  if (is_loss || !CanSwapNoMatch(pos1, pos2, options.check_block_input)) return false;
  M3SwapResult* const swap_result = options.result;
  M3Chip* c1 = field->cells.At(pos1)->chip;
  M3Chip* c2 = field->cells.At(pos2)->chip;
  if (!c2) return IsValidSwappingWithEmptyCell(c1, pos2, swap_result);

  const auto answer_both = [&] {
    if (swap_result) swap_result->chips.insert(swap_result->chips.end(), {c1, c2});
    return true;
  };
  if (TryMatchCombo(c1->type(), c2->type())) {
    if (swap_result) swap_result->replacement_type = c1->type();
    return answer_both();
  }
  if (c1->type() == universal_matchable_type && c2->conf->match_mode == M3MatchMode::NONE) return false;
  if (c2->type() == universal_matchable_type && c1->conf->match_mode == M3MatchMode::NONE) return false;
  if (IsBomb(c1->type()) || IsBomb(c2->type())) return answer_both();
  // On a moving board two chips of one colour may be part of a match to come. It needs no swap.
  std::uint32_t colour = 0;
  const bool are_alike =
      M3Matcher::GetMatchType(*c1, colour, false, pos1) && M3Matcher::Matches(*c2, colour, false, pos2);
  return !are_alike && IsPotentialMatch(c1, c2, pos1, pos2, swap_result);
}

bool M3Sim::IsValidSwappingWithEmptyCell(M3Chip* c, M3Pos empty_cell_pos, M3SwapResult* swap_result) {
  if (!IsActivatableBomb(c)) return IsPotentialMatch(c, nullptr, c->pos(), empty_cell_pos, swap_result);
  if (swap_result) {
    swap_result->Clear();
    swap_result->chips.push_back(c);
  }
  return true;
}

// Tries the swap out on the board itself and takes it back. No chip that is about to go may be part of the match: a
// hasty player would pay a turn for nothing.
bool M3Sim::IsPotentialMatch(M3Chip* c1, M3Chip* c2, M3Pos pos1, M3Pos pos2, M3SwapResult* swap_result) {
  if (!matcher) return false;
  M3Cell* cell1 = field->cells.At(pos1);
  M3Cell* cell2 = field->cells.At(pos2);
  cell1->SetChip(c2, true);
  cell2->SetChip(c1, true);
  const auto matches_with = [&](const M3Chip* chip, M3Pos pos) {
    const M3Match* match = chip ? MatchWithoutTaken(pos) : nullptr;
    if (!match || !match->matched_chips.Contains(chip)) return false;
    for (const M3Chip* matched : match->matched_chips)
      if (M3Extensions::IsLocked(field->cells, matched->pos())) return false;
    if (swap_result) {
      swap_result->replacement_type = match->type;
      swap_result->chips.insert(swap_result->chips.end(), match->matched_chips.begin(), match->matched_chips.end());
    }
    return true;
  };
  const bool is_match = matches_with(c1, pos2) || matches_with(c2, pos1);
  cell1->SetChip(c1, true);
  cell2->SetChip(c2, true);
  return is_match;
}

bool M3Sim::IsInPotentialMatch(const M3Chip* c) const {
  if (!matcher) return false;
  for (const M3PosCandidate& candidate : immediate_match_candidates) {
    const M3Match* match = matcher->Match(*assets, candidate.pos, true);
    if (match && match->matched_chips.Contains(c)) return true;
  }
  return false;
}

// The turn counts whatever the swap then does. Two swaps shown at once reach the board one after the other: the last
// turn serves only the first.
bool M3Sim::TrySwap(M3Pos pos1, M3Pos pos2) {
  if (no_turns_left() || !CanSwap(pos1, pos2)) return false;
  // A hasty player may not have waited for the end of the last turn, which changes the board.
  CheckPendingAfterTurnHook(false);
  if (!CanSwap(pos1, pos2)) return false;
  CheckUserTurn();
  M3Cell* cell1 = field->cells.At(pos1);
  M3Cell* cell2 = field->cells.At(pos2);
  M3Chip* a = cell1->chip;
  M3Chip* b = cell2->chip;
  cell2->SetChip(a, true);
  cell1->SetChip(b, true);

  const auto queue = [this](M3Pos pos) { immediate_match_candidates.AddUniqueToEnd(tick_num_, pos); };
  const bool is_bomb = IsBomb(a->type());
  if (!b) {
    queue(pos1);
    queue(pos2);
    if (is_bomb) DamageWithAction(a, M3Action::NewActivate(a, pos2, pos1), M3DamageType::MATCH);
    return true;
  }
  if (const BombCombo* combo = TryMatchCombo(a->type(), b->type())) {
    ExplodeCombo(a, b, *combo);
    return true;
  }
  const bool is_bomb_below = IsBomb(b->type());
  if (!is_bomb && !is_bomb_below) {
    queue(pos1);
    queue(pos2);
  } else if (!is_bomb_below) {
    queue(pos1);
    DamageWithAction(a, M3Action::NewSwapBomb2Reg(a, b, pos2, pos1), M3DamageType::MATCH);
  } else if (!is_bomb) {
    queue(pos2);
    DamageWithAction(b, M3Action::NewSwapReg2Bomb(b, a, pos2, pos1), M3DamageType::MATCH);
  }
  return true;
}

// The glove was used before its chips came to rest: a window that has opened since then doesn't take the swap back.
bool M3Sim::TrySwapNoMatch(M3Pos pos1, M3Pos pos2) {
  if (!CanSwapNoMatch(pos1, pos2, false)) return false;
  SwapNoMatch(pos1, pos2);
  return true;
}

// The swap may take the last move, and the board need not stir after it.
void M3Sim::SwapNoMatch(M3Pos pos1, M3Pos pos2) {
  last_shuffle_check_turn = -1;
  M3Cell* cell1 = field->cells.At(pos1);
  M3Cell* cell2 = field->cells.At(pos2);
  M3Chip* chip = cell1->chip;
  cell1->SetChip(cell2->chip, true);
  cell2->SetChip(chip, true);
  immediate_match_candidates.AddUniqueToEnd(tick_num_, pos2);
  immediate_match_candidates.AddUniqueToEnd(tick_num_, pos1);
}

bool M3Sim::TryApplyBooster(std::uint32_t id, M3Pos pos1, M3Pos pos2) {
  if (!boosters->TryApply(id, pos1, pos2, conf_level.id)) return false;
  OnEvent(M3Event::ApplyBooster);
  return true;
}

void M3Sim::CheckUserTurn() {
  CheckPendingAfterTurnHook(false);
  pending_after_turn_hook_num = turns_num_;
  ++turns_num_;
  --turns_left_;
  ComboEnd();
  OnEvent(M3Event::NewTurn);
}

// A script may take more turns than there are. Below 0 the level would never end.
void M3Sim::AddTurns(std::int32_t amount) {
  turns_left_ = std::max(turns_left_ + amount, 0);
  is_loss = false;
  ticks_before_loss = 0;
}

// Complete goals stay complete, whatever appears while the board comes to rest. So they are asked in every tick.
void M3Sim::TickGoals() {
  goals.Update();
  if (is_win || !goals.IsComplete(turns_left_) || !IsIdle({.check_marks = true})) return;
  is_win = true;
  boosters->SaveVictoriousBoosters();
  OnEvent(M3Event::Win);
}

void M3Sim::TickTurnsLeft() {
  if (!IsIdle({.check_marks = true}) || goals.IsComplete(turns_left_)) return;
  if (prev_turns_left != turns_left_) {
    OnEvent(M3Event::BeforeNewTurn);
    ticks_before_loss = 0;
    prev_turns_left = turns_left_;
    return;
  }
  if (!no_turns_left() || is_loss || ++ticks_before_loss < MAX_TICKS_BEFORE_LOSS) return;
  is_loss = true;
  OnEvent(M3Event::NoMoreTurns);
}

}  // namespace game
