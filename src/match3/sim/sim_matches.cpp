// Matches: chips of one colour that fill a shape are damaged in a short wave, or turn into the piece the shape makes.
#include <algorithm>

#include "match3/sim/board/kinds.h"
#include "match3/sim/extensions.h"
#include "match3/sim/rules/durations.h"
#include "match3/sim/sim.h"

namespace game {
namespace {

constexpr std::uint64_t MATCH_TICK_COOLDOWN = 0;

}  // namespace

void M3Sim::DeclareAboveMatchHandler(std::uint32_t type, AboveMatchCb cb) {
  if (!above_match_decls.emplace(type, std::move(cb)).second)
    throw Error("the mat " + KindName(type) + " has a match handler already");
}

bool M3Sim::IsSimpleMatchable(const M3Chip* chip) const {
  return chip && !IsBlock(chip) && !IsBomb(chip->type()) && HasAny(chip->handled_damage(), M3DamageType::MATCH);
}

void M3Sim::TickMatches() {
  TryMatchCandidates(immediate_match_candidates, true);
  TryMatchCandidates(delayed_match_candidates, false);
}

// TryMatchCandidates goes from the last queued to the first. A match starts the walk again, since it takes candidates
// with it.
void M3Sim::TryMatchCandidates(M3PosCandidateList& pos_candidates, bool initiated_by_player) {
  M3PosList matched = std::move(spare_positions);
  for (std::size_t i = pos_candidates.size(); i > 0;) {
    i = std::min(i, pos_candidates.size()) - 1;
    const M3PosCandidate candidate = pos_candidates[i];
    const M3Cell* cell = field->cells.TryAt(candidate.pos);
    int result = 0;
    if (cell && cell->chip && !cell->IsLocked()) {
      if (!initiated_by_player && tick_num_ - candidate.tick < MATCH_TICK_COOLDOWN) continue;
      if (!cell->chip->is_idle()) continue;
      result = TryMatchAt(candidate.pos, initiated_by_player, pos_candidates, matched);
      if (result == 1) continue;
    }
    pos_candidates.RemoveAt(i, candidate);
    if (result != 3) continue;
    if (!is_win) ++combo_counter_;
    for (M3Pos pos : matched) pos_candidates.Remove(pos);
    i = pos_candidates.size();
  }
  spare_positions = std::move(matched);
}

// 0: nothing matches here. 1: a chip of the match is busy, try again later. 3: matched, res holds the positions.
int M3Sim::TryMatchAt(M3Pos pos, bool initiated_by_player, M3PosCandidateList& pos_candidates, M3PosList& res) {
  res.clear();
  const M3Match* match = matcher ? matcher->Match(*assets, pos, true) : nullptr;
  if (!match) return 0;
  if (!std::ranges::all_of(match->matched_chips, &M3Chip::is_idle)) {
    if (initiated_by_player) {
      // The player has paid for the match: its chips stay until the last one is ready, even over empty cells. So do
      // those that will match without the ones that are taken.
      const auto hold = [this](const M3Match& waiting) {
        for (M3Pos held : waiting.matched_pos) field->cells.At(held)->SetBlockForFall(1);
      };
      hold(*match);
      if (const M3Match* rest = MatchWithoutTaken(pos)) hold(*rest);
    }
    return 1;
  }
  for (M3Chip* chip : match->matched_chips) chip->match_tick = tick_num_;

  // The next search, by whoever a handler asks, overwrites the matcher's lists.
  const std::uint32_t created_type = match->type;
  res.assign(match->matched_pos.begin(), match->matched_pos.end());
  M3ChipList chips = TakeSpareList();
  chips.assign(match->matched_chips.begin(), match->matched_chips.end());
  if (created_type != 0) ReplaceMatched(created_type, pos, initiated_by_player, pos_candidates, chips);
  if (!chips.empty()) {
    OnMatch(chips, initiated_by_player, combo_counter_);
    StartMatchWave(chips);
  }
  KeepSpareList(std::move(chips));
  ApplyMatchHandlers(res);
  return 3;
}

const M3Match* M3Sim::MatchWithoutTaken(M3Pos pos) const {
  matcher->skips_taken = true;
  const M3Match* match = matcher->Match(*assets, pos, true);
  matcher->skips_taken = false;
  return match;
}

// Takes the plain chips out of the match and lets the new piece grow from them.
void M3Sim::ReplaceMatched(std::uint32_t type, M3Pos pos, bool initiated_by_player,
                           const M3PosCandidateList& pos_candidates, M3ChipList& chips) {
  Replacement repl{type, pos, TakeSpareList()};
  for (M3Chip* chip : chips)
    if (IsSimpleMatchable(chip)) repl.chips.push_back(chip);
  if (repl.chips.empty()) return KeepSpareList(std::move(repl.chips));

  std::erase_if(chips, [&repl](const M3Chip* chip) { return repl.chips.Contains(chip); });
  const M3Chip* touched = M3Extensions::TryGetChip(field->cells, pos);
  const bool lands_where_touched = initiated_by_player && (!touched || IsSimpleMatchable(touched));
  if (!lands_where_touched && !FindNiceReplacementPos(repl.chips, pos_candidates, repl.pos))
    repl.pos = repl.chips.front()->pos();
  Replace(std::move(repl), initiated_by_player);
}

// The damage spreads from the top left chip along the diagonals, a tick apart.
void M3Sim::StartMatchWave(const M3ChipList& chips) {
  const M3Pos first = FindFirstLeftPos(chips);
  for (M3Chip* chip : chips) {
    const M3Pos pos = chip->pos();
    const std::int32_t distance = std::max(pos.x + pos.y - first.x - first.y + 1, 1);
    chip->match_sequence_ticks = Ticks(MATCH_TIME * distance);
    M3Cell* cell = field->cells.TryAt(pos);
    if (!cell) continue;
    if (!cell->chip || !cell->chip->child)
      DamageBlocker(cell->blocker, M3DamageType::MATCH, chip->match_sequence_ticks);
    cell->SetBlockForFall(chip->match_sequence_ticks + Ticks(LOCK_AFTER_MATCH_TIME));
  }
}

M3Pos M3Sim::FindFirstLeftPos(const M3ChipList& list) {
  M3Pos first = M3Pos::None;
  for (const M3Chip* chip : list) {
    const M3Pos pos = chip->pos();
    if (first.is_none() || pos.y < first.y || (pos.y == first.y && pos.x < first.x)) first = pos;
  }
  return first;
}

void M3Sim::ApplyMatchHandlers(const M3PosList& ps) {
  for (M3Pos pos : ps) {
    const M3Mat* mat = M3Extensions::TryGetMat(field->cells, pos);
    if (!mat) continue;
    const auto handler = above_match_decls.find(mat->type());
    if (handler != above_match_decls.end()) handler->second(ps);
  }
}

M3ChipList M3Sim::TakeSpareList() {
  if (spare_lists.empty()) return {};
  M3ChipList list = std::move(spare_lists.back());
  spare_lists.pop_back();
  list.clear();
  return list;
}

void M3Sim::KeepSpareList(M3ChipList list) {
  spare_lists.push_back(std::move(list));
}

}  // namespace game
