// BonusLevels offers a level of its own sequence after certain main levels, and again until it is won.
//
// The levels come in rounds, each at most once in a round: the first round begins in a set order, all else is drawn.
#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/event.h"
#include "match3/sim/board/attachment.h"
#include "records/save/levels.h"

namespace game {

class ABTesting;
class Configs;
class LevelSequence;
class M3IRandom;
struct ConfM3BonusLevel;
struct ConfM3BonusLevels;
struct DataGame;

class BonusLevels : public IM3MetaAttachment {
 public:
  BonusLevels(Configs& configs, std::unique_ptr<M3IRandom> random, const ABTesting* ab_testing);
  ~BonusLevels() override;

  // `main_level` is the number of the main level at which the player stands.
  bool HasBonusOnLevel(std::uint32_t main_level) const;  // never where there is no level to offer
  std::uint32_t GetBonusOnLevel(std::uint32_t main_level);
  void ActivateBonusLevel(std::uint32_t level_id, std::uint32_t main_level);
  void CompleteBonusLevel();
  bool IsLocked() const;

  void AttachToM3Meta(GameModeM3& m3_meta) override;
  void DetachFromM3Meta(GameModeM3&) override { level_results = {}; }

  void Load(const DataGame& state);
  void Save(DataGame& state) const;

  Configs& configs;
  const ConfM3BonusLevels& conf;
  const std::unique_ptr<LevelSequence> sequence;

 private:
  std::uint32_t GetLastRound() const;
  bool HasActiveBonusLevel() const { return GetActiveBonusLevel() != 0; }
  std::uint32_t GetActiveBonusLevel() const;
  std::int32_t IndexOf(std::uint32_t level_id) const;  // -1 when it is none of them
  bool HasLevelToOffer(std::uint32_t main_level) const;

  // 0: none is left.
  std::uint32_t GetAvailableLevelForFirstRound(std::uint32_t main_level);
  std::uint32_t GetNextInInitialOrder() const;
  std::uint32_t GetRandomBonusLevel(std::uint32_t round, std::uint32_t main_level);

  std::vector<std::uint32_t> GetAvailableLevels(std::uint32_t round, std::uint32_t main_level) const;
  const ConfM3BonusLevel* FindBonusLevelByInitialOrder(std::uint32_t order) const;
  bool PlayedLevelOnRound(std::uint32_t level_id, std::uint32_t round) const;
  void UpdateDate(DataBonusLevel& row, std::uint32_t level_id, std::uint32_t main_level) const;

  std::vector<DataBonusLevel> datas;  // one for each level that was ever offered
  const std::unique_ptr<M3IRandom> rand;
  std::uint32_t last_round = 0;
  Subscription level_results;
};

}  // namespace game
