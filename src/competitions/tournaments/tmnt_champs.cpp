/*
 * Runs a tournament on a level sequence of its own, whose usual order is drawn from the seed in
 * info.arg1. GetLevelSequence puts a fresh iterator into the sequence; the iterator's Init
 * shuffles the normal levels and mixes hard and very hard ones in between. Each finished level
 * adds a metric and raises the pending score until ClaimPendingDisplayedScore takes it. The draws
 * of an iterator come from one generator, so changing their number or order changes the order of
 * the levels.
 */
#include "competitions/tournaments/tmnt_champs.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

#include "analytics/stats_util.h"
#include "common/g.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "engine/base/error.h"
#include "match3/flow/level_sequence.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/session/game_session.h"
#include "match3/sim/spawning/shuffle_bag.h"
#include "progression/inventory/limits.h"
#include "save/configs.h"

namespace game {

bool TmntChamps::IsAllowed() const {
  const auto* const levels = G::self->conf->Find<ProtoLevelSequenceChamps>(GetLevelSequenceId());
  if (!levels || levels->levels.empty()) return false;
  // A player who has metrics stays in even when the main sequence doesn't count as complete.
  return hub.HasMetrics(*this) || m3_levels.GetMainSequence()->IsComplete();
}

std::uint32_t TmntChamps::ClaimPendingDisplayedScore() {
  return std::exchange(pending_cup_diff, 0);
}

std::uint32_t TmntChamps::GetLevelSequenceId() const {
  return hub.config().champs.sequence;
}

// While a level is played it keeps its place, even if the next tournament is there already.
LevelSequence& TmntChamps::GetLevelSequence() const {
  LevelSequence& sequence = m3_levels.GetSequenceById(GetLevelSequenceId());
  const M3GameSession* const played = StatsUtil::GetActiveM3Session();
  if (played && played->level_sequence == &sequence && played->phase != M3GameSession::Phase::Finished) return sequence;
  const LimitId was_played{EnumLimit::tmnt_seq_first_time, info.id};
  // Asked before Inc changes the limit that it reads.
  const bool is_first = !hub.limits->IsMax(was_played);
  hub.limits->Inc(was_played, hub.GetTime());
  sequence.SetLevelsIterator(CreateLevelIterator());
  if (is_first || sequence.IsComplete()) sequence.SetLevel(0);
  return sequence;
}

std::unique_ptr<ILevelsIterator> TmntChamps::CreateLevelIterator() const {
  // An unset hook and a hook that returns null both lead to the usual iterator.
  if (auto levels = levels_of_contest ? levels_of_contest(*this) : nullptr) return levels;
  return std::make_unique<TmntChampsLevelsIterator>(std::int32_t(info.arg1), hub.config().champs);
}

void TmntChamps::OnRemoteSync(const TmntInfo&) {
  // This enters the player with a metric of level 0 before a level of the tournament is finished.
  if (!hub.HasMetrics(*this) && m3_levels.GetMainSequence()->IsComplete()) AddMetric(0, 0);
}

void TmntChamps::OnLevelFinished(std::uint32_t) {
  AddMetric(LevelId(), 1);
  ++pending_cup_diff;
}

void TmntChampsLevelsIterator::Init(const ProtoLevelSequence& conf) {
  const auto* const champs = dynamic_cast<const ProtoLevelSequenceChamps*>(&conf);
  if (!champs) throw Error("The champions' level sequence is not a ProtoLevelSequenceChamps");
  sequence.clear();
  MakeSequence(*champs);
}

void TmntChampsLevelsIterator::MakeSequence(const ProtoLevelSequenceChamps& conf) {
  if (conf.levels.empty()) return;
  M3RandShuffleBag<const ConfM3LevelSequenceEntry*> bag(rand);
  for (const auto& level : conf.levels) bag.Add(&level, 1);
  for (std::size_t i = 0; i < conf.levels.size(); ++i) sequence.push_back(bag.Next());

  const std::int32_t normal = std::int32_t(conf.levels.size());
  const std::int32_t hard = Share(champs_conf.hard_2_normal_ratio, normal, conf.levels_hard.size());
  // Very hard levels are a share of the hard ones after their cap. With 100 normal levels, ratios
  // of 0.25 and 0.5 and enough levels of both kinds, this gives 25 and 12, as fractions are cut
  // off.
  const std::int32_t very_hard = Share(champs_conf.very_hard_2_hard_ratio, hard, conf.levels_very_hard.size());
  MixIn(conf.levels_hard, hard, champs_conf.no_hard_levels_first_N);
  MixIn(conf.levels_very_hard, very_hard, champs_conf.no_very_hard_levels_first_N);
}

std::int32_t TmntChampsLevelsIterator::Share(float ratio, std::int32_t of, std::size_t available) {
  const float share = ratio * float(of);
  // With the lowest number MixIn's loop doesn't run even once, so no levels are mixed in.
  if (!std::isfinite(share)) return std::numeric_limits<std::int32_t>::min();
  return std::min(std::int32_t(share), std::int32_t(available));
}

// Every second place from the first on may take one. Places that stay empty are closed again.
void TmntChampsLevelsIterator::MixIn(const Levels& levels, std::int32_t amount, std::uint32_t first) {
  M3RandShuffleBag<const ConfM3LevelSequenceEntry*> bag(rand);
  for (const auto& level : levels) bag.Add(&level, 1);
  M3RandShuffleBag<std::size_t> slots(rand);
  // With 3 levels and first = 1, gaps open at 1, 3 and 5: A _ B _ C _. Each step adds one place
  // but moves i by two, so the loop ends. Going from front to back keeps the indices already in
  // slots true.
  for (std::size_t i = first; i <= sequence.size(); i += 2) {
    sequence.insert(sequence.begin() + std::ptrdiff_t(i), nullptr);
    slots.Add(i, 1);
  }
  // Share has capped the amount at the number of levels, so the bag isn't asked for more than it
  // was given. Too few slots end the loop early.
  for (std::int32_t i = 0; i < amount && slots.Count() > 0; ++i) {
    const std::size_t slot = slots.Next();
    sequence[slot] = bag.Next();
  }
  std::erase(sequence, nullptr);
}

}  // namespace game
