// Rearranges a board without a move: plants one with a mask of the rules, then scatters the other chips.
#pragma once

#include <vector>

#include "match3/sim/rules/match_hinter.h"
#include "match3/sim/sim.h"

namespace game {

class M3Shuffler : public M3IShuffler {
 public:
  // The matcher and the random numbers are the board's own and outlive the shuffler.
  M3Shuffler(M3IMatcher& matcher, M3IRandom& rand, std::int32_t max_attempts)
      : matcher(matcher), rand(rand), max_attempts(max_attempts) {}

  // The last position is the partner cell of the planted move and may be empty.
  void DeclareMatchMask(M3PosList list) { match_masks.push_back(std::move(list)); }
  bool NeedShuffle(M3Sim& m3) override { return !CanBeHinted(m3); }
  bool TryShuffle(M3Sim& m3, M3ChipList& list) override;

 private:
  bool CanBeHinted(M3Sim& m3);
  static void CollectItems(M3Sim& m3, M3ChipList& list);
  bool TryShuffleChips(M3Sim& m3, M3ChipList& list);
  template <class Item>
  void ShuffleList(std::vector<Item>& list);

  bool TryFindPotentialMatch(M3Sim& m3, const M3ChipList& list, M3ChipList& match_candidates);
  static bool TryFindCandidatesForMatchWithBomb(M3Sim& m3, const M3ChipList& list, M3ChipList& match_candidates);
  static bool TryFindCandidatesForSimpleMatch(const M3ChipList& list, M3ChipList& match_candidates);
  static bool TryFindSameChipsByType(const M3ChipList& list, M3ChipList& match_candidates, std::size_t count);
  static M3Chip* FindBomb(M3Sim& m3, const M3ChipList& list);
  static M3Chip* FindAnyNotInTheList(const M3ChipList& list, const M3ChipList& exceptions);
  static M3Chip* FindAnyNotInTheList(const M3ChipList& list, std::uint32_t except_type);

  bool TryFindMaskMatch(M3Sim& m3, std::size_t count, M3PosList& match_mask, M3Pos& mask_pos);
  void ShuffleMatchMasks() { ShuffleList(match_masks); }
  static bool CheckMaskMatch(M3Sim& m3, const M3PosList& mask, M3Pos mask_pos);
  static void ApplyMask(M3Sim& m3, const M3PosList& match_mask, M3Pos mask_pos, const M3ChipList& match_candidates);
  static void ShuffleChips(M3Sim& m3, const M3ChipList& list, const M3ChipList& match_candidates);
  bool HasMatch(M3Sim& m3);
  static bool CanBeShuffled(M3Sim& m3, const M3Chip* chip);

  M3IMatcher& matcher;
  M3IRandom& rand;
  M3MatchHinter hinter;
  M3Hint hint;
  M3ChipList match_candidates;  // the chips that form the planted move
  M3PosList cur_match_mask;
  std::vector<M3PosList> match_masks;  // every use leaves them in another order
  std::int32_t max_attempts;
};

}  // namespace game
