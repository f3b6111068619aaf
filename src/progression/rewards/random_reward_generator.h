// Rolls a reward tree: what the player really gets out of it.
#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "common/settled_items.h"
#include "core/random_sources.h"

namespace game {

struct ConfReward;

class RandomRewardGenerator {
 public:
  using Predicate = std::function<bool(const ConfReward&)>;

  // Blocked nodes count as absent. The numbers come from the given source, else from the engine's generator.
  static SettledItems Generate(const ConfReward& spec, Predicate should_block = nullptr);
  static SettledItems Generate(const ConfReward& spec, IRandom& random, Predicate should_block = nullptr);

 private:
  RandomRewardGenerator(Predicate should_block, IRandom* random)
      : should_block(std::move(should_block)), random(random) {}

  void doGenerate(const ConfReward& node, bool by_chance);  // as often as the node says
  void doRollReward(const ConfReward& node, bool by_chance);
  void doGenerateMainReward(const ConfReward& node);
  void addToResult(const ConfReward& node);
  void doGenerateEachReward(const ConfReward& node);
  void doGenerateOneOfReward(const ConfReward& node);
  const ConfReward* chooseOneOfOptions(const std::vector<const ConfReward*>& options);  // by weight
  bool IsBlocked(const ConfReward& node) const { return should_block && should_block(node); }
  std::int32_t RandomRange(std::int32_t min, std::int32_t max);

  SettledItems result;
  Predicate should_block;
  IRandom* random;  // may be absent
};

}  // namespace game
