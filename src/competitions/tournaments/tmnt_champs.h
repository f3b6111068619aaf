// The champions play levels of their own, in an order that is the same for all of a tournament.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "competitions/tournaments/tmnt.h"
#include "match3/flow/levels_iterator.h"
#include "match3/sim/spawning/random.h"
#include "net/content/dlc_resolvers.h"
#include "records/competitions/tournaments.h"
#include "records/match3/sequences.h"

namespace game {

class LevelSequence;
class LevelSequenceManager;

class TmntChamps : public TmntBase, public ITmntForLevelSequence, public IDLCDependent {
 public:
  TmntChamps(TmntHub& its_hub, TmntInfo its_info, LevelSequenceManager& levels)
      : TmntBase(its_hub, its_info), m3_levels(levels) {}

  bool IsAllowed() const override;
  bool RewardIsAllowed(const TmntPlace&) const override { return true; }
  std::uint32_t ClaimPendingDisplayedScore() override;
  std::uint32_t GetLevelSequenceId() const override;
  BundleNames GetDLCDeps() const override { return {"characters_dedudov"}; }

  LevelSequence& GetLevelSequence() const;  // begins anew with each tournament, and after its last level
  std::unique_ptr<ILevelsIterator> CreateLevelIterator() const;

  // Another contest that is played on these levels may order them anew. It registers here, and gives none while it
  // doesn't run.
  inline static std::function<std::unique_ptr<ILevelsIterator>(const TmntChamps&)> levels_of_contest;

 private:
  void OnRemoteSync(const TmntInfo& new_info) override;
  void OnLevelFinished(std::uint32_t attempts) override;

  LevelSequenceManager& m3_levels;
  std::uint32_t pending_cup_diff = 0;
};

// Normal levels in a random order, with hard and very hard ones strewn in. It depends on the seed alone.
class TmntChampsLevelsIterator final : public ILevelsIterator {
 public:
  TmntChampsLevelsIterator(std::int32_t seed, const ConfTmntChamps& conf) : champs_conf(conf), rand(seed) {}

  void Init(const ProtoLevelSequence& conf) override;
  std::int32_t GetCount() override { return std::int32_t(sequence.size()); }
  const ConfM3LevelSequenceEntry& GetAt(std::int32_t index) override { return *sequence.at(std::size_t(index)); }
  std::int32_t GetSeed() const { return rand.GetRandomSeed(); }

 private:
  using Levels = std::vector<ConfM3LevelSequenceEntry>;

  void MakeSequence(const ProtoLevelSequenceChamps& conf);
  void MixIn(const Levels& levels, std::int32_t amount, std::uint32_t first);
  static std::int32_t Share(float ratio, std::int32_t of, std::size_t available);

  const ConfTmntChamps& champs_conf;
  M3FixedRandom rand;
  std::vector<const ConfM3LevelSequenceEntry*> sequence;
};

}  // namespace game
