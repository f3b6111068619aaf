/*
 * Walks the reward tree depth first and collects items into result: the node's own, then its all
 * children, then one of its one_of children. The order of draws follows that walk, so the same
 * seed, tree and conditions give the same content, which the mystery boxes rely on.
 */
#include "progression/rewards/random_reward_generator.h"

#include "engine/base/random.h"
#include "records/shared/rewards.h"
#include "script/runtime/conditions.h"

namespace game {

SettledItems RandomRewardGenerator::Generate(const ConfReward& spec, Predicate should_block) {
  RandomRewardGenerator generator(std::move(should_block), nullptr);
  generator.doGenerate(spec, true);
  return std::move(generator.result);
}

SettledItems RandomRewardGenerator::Generate(const ConfReward& spec, IRandom& random, Predicate should_block) {
  RandomRewardGenerator generator(std::move(should_block), &random);
  generator.doGenerate(spec, true);
  return std::move(generator.result);
}

void RandomRewardGenerator::doGenerate(const ConfReward& node, bool by_chance) {
  for (std::uint32_t i = 0; i < node.times; ++i) doRollReward(node, by_chance);
}

void RandomRewardGenerator::doRollReward(const ConfReward& node, bool by_chance) {
  // A p of 100 passes without a draw and so leaves a seeded sequence where it is. With p at 30 the
  // number 30 still passes and 31 does not.
  if (by_chance && node.p != 100 && std::uint32_t(RandomRange(0, 100)) > node.p) return;
  doGenerateMainReward(node);
}

// The node's condition decides on its own item alone.
void RandomRewardGenerator::doGenerateMainReward(const ConfReward& node) {
  addToResult(node);
  doGenerateEachReward(node);
  doGenerateOneOfReward(node);
}

void RandomRewardGenerator::addToResult(const ConfReward& node) {
  if (node.proto_id == 0 || node.amount <= 0 || !CheckVEXACondition(node.condition)) return;
  result.emplace_back(node.proto_id, node.amount);
}

void RandomRewardGenerator::doGenerateEachReward(const ConfReward& node) {
  for (const ConfReward& child : node.all)
    if (!IsBlocked(child)) doGenerate(child, true);
}

void RandomRewardGenerator::doGenerateOneOfReward(const ConfReward& node) {
  std::vector<const ConfReward*> options;
  for (const ConfReward& child : node.one_of)
    if (CheckVEXACondition(child.condition) && !IsBlocked(child)) options.push_back(&child);
  // Here p has already served as the weight, so it is not rolled again as a chance; times still
  // counts. A failed condition drops an option with everything below it, unlike in all.
  if (const ConfReward* chosen = chooseOneOfOptions(options)) doGenerate(*chosen, false);
}

// The first option wins on one number more than its weight, the last on one less.
const ConfReward* RandomRewardGenerator::chooseOneOfOptions(const std::vector<const ConfReward*>& options) {
  std::int32_t sum = 0;
  for (const ConfReward* option : options) sum += std::int32_t(option->p);
  // Leaves before drawing when no option is left or all weigh 0.
  if (sum == 0) return nullptr;
  // With weights 50 and 50, a draw of 50 falls to 0 at the first option; 51 leaves 1, which the
  // second takes to -49.
  std::int32_t left = RandomRange(0, sum);
  for (const ConfReward* option : options)
    if ((left -= std::int32_t(option->p)) <= 0) return option;
  return nullptr;
}

std::int32_t RandomRewardGenerator::RandomRange(std::int32_t min, std::int32_t max) {
  return random ? random->GetRandomRange(min, max) : Random::Shared().Range(min, max);
}

}  // namespace game
