/*
 * Fills a spawner's lookup tables so that each entry owns a share of the slots in proportion to
 * its weight; a uniform draw of a slot is then a weighted draw of a chip. The base class does the
 * filling, and the derived classes supply the factor that raises the likeliest entry. The table
 * for the starting board is built first, with factor 1, and also serves the running board unless
 * the factor there differs. SaveParams puts the values behind the factor on the blackboard.
 */
#include "match3/sim/spawning/spawn_assistant.h"

#include <algorithm>
#include <utility>

#include "engine/base/numbers.h"
#include "match3/sim/board/blackboard.h"

namespace game {

void M3BaseSpawnAssistant::UpdateRandTables(std::span<M3SpawnSpec> initial_rand_table,
                                            std::span<M3SpawnSpec> rand_table, std::int32_t count, M3IRandom& rand,
                                            const std::vector<M3SpawnerEntry>& entries) {
  if (entries.empty()) return;
  UpdateRandTable(initial_rand_table, count, rand, entries, true);
  if (GetSimplificationFactor(false) != 1) {
    // The index must be chosen before the second table is built, because CalcChance applies the
    // factor to that entry.
    SetEntryWithMaxChance(rand, entries);
    UpdateRandTable(rand_table, count, rand, entries, false);
  } else {
    std::copy_n(initial_rand_table.begin(), count, rand_table.begin());
  }
}

void M3BaseSpawnAssistant::UpdateRandTable(std::span<M3SpawnSpec> table, std::int32_t count, M3IRandom& rand,
                                           const std::vector<M3SpawnerEntry>& entries, bool for_initial) const {
  const FInt sum(GetChancesSumm(entries, for_initial));
  std::int32_t idx = 0;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    // With chances 10 and 10, factor 3 and a count of 100, the weights are 3000 and 1000, so the
    // shares are 75 and 25.
    const std::int32_t share = (CalcChance(entries, i, for_initial) / sum * count).IntValue();
    const std::int32_t rest = count - idx;
    // Shares are cut to whole slots, so the last entry takes what remains and no slot is left
    // over.
    const std::int32_t slots = i + 1 == entries.size() ? rest : std::clamp(share, 0, rest);
    std::fill_n(table.begin() + idx, slots, entries[i].obj);
    idx += slots;
  }
  // The running board's own table stays in blocks, which does not matter to a reader that picks
  // slots at random. Shuffling it too would use up numbers and shift all later draws.
  if (!for_initial) return;
  const auto length = std::int32_t(table.size());
  for (std::int32_t i = 0; i < length; ++i)
    std::swap(table[std::size_t(i)], table[std::size_t(rand.GetRandomRange(i, length))]);
}

std::int32_t M3BaseSpawnAssistant::GetChancesSumm(const std::vector<M3SpawnerEntry>& entries, bool for_initial) const {
  FInt sum;
  for (std::size_t i = 0; i < entries.size(); ++i) sum = sum + CalcChance(entries, i, for_initial);
  return sum.IntValue();
}

FInt M3BaseSpawnAssistant::CalcChance(const std::vector<M3SpawnerEntry>& entries, std::size_t i,
                                      bool for_initial) const {
  // The hundredfold keeps two decimals of the factor: chance 3 and factor 1.25 give 375.
  const std::int32_t chance = entries[i].chance * 100;
  if (i != ind_entry_with_max_chance) return FInt(chance);
  return FInt(ToInt(GetSimplificationFactor(for_initial) * float(chance)));
}

// Between equals the later one wins every other time. The first entry draws a number as well.
void M3BaseSpawnAssistant::SetEntryWithMaxChance(M3IRandom& rand, const std::vector<M3SpawnerEntry>& entries) {
  ind_entry_with_max_chance = 0;
  std::int32_t best = entries[0].chance;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    const std::int32_t chance = entries[i].chance;
    // With three equal chances the last is chosen half of the time and the others a quarter each.
    // The number of draws depends on the entries, so reordering the conditions would change later
    // results.
    if (chance > best || (chance == best && rand.GetRandomRange(0, 100) < 50)) {
      ind_entry_with_max_chance = i;
      best = chance;
    }
  }
}

void M3BaseSpawnAssistant::SaveParams(M3IBlackboard* blackboard, std::uint32_t attempt,
                                      float factor_by_missed_days) const {
  // A blackboard of another class, or null, is passed over.
  if (auto* board = dynamic_cast<M3Blackboard*>(blackboard)) {
    board->attempt = attempt;
    board->factor_by_missed_days = factor_by_missed_days;
  }
}

void M3SpawnAssistantByMissedDays::SaveParams(M3IBlackboard* blackboard) {
  M3BaseSpawnAssistant::SaveParams(blackboard, 0, factor_by_missed_days);
}

float M3SpawnAssistantByMissedDays::GetSimplificationFactor(bool for_initial) const {
  return for_initial ? 1 : factor_by_missed_days;
}

M3SpawnAssistantByLosses::M3SpawnAssistantByLosses(const std::vector<M3SimplificationByLosses>& rules,
                                                   std::uint32_t lvl, M3LevelOfDifficulty difficulty,
                                                   std::uint32_t attempt)
    : attempt(attempt), rules(FindRules(rules, lvl, difficulty)) {}

std::vector<M3SimplificationByLossesRule> M3SpawnAssistantByLosses::FindRules(
    const std::vector<M3SimplificationByLosses>& rules, std::uint32_t lvl, M3LevelOfDifficulty difficulty) {
  for (const M3SimplificationByLosses& by_difficulty : rules) {
    if (by_difficulty.difficulty != difficulty) continue;
    // A difficulty may be listed more than once: if this record lacks the level, the search goes
    // on with the next. No match at all leaves no rules, and the factor stays 1.
    for (const M3SimplificationByLossesLevel& level : by_difficulty.levels)
      if (level.lvl == lvl) return level.rules;
  }
  return {};
}

void M3SpawnAssistantByLosses::SaveParams(M3IBlackboard* blackboard) {
  M3BaseSpawnAssistant::SaveParams(blackboard, attempt, 1);
}

float M3SpawnAssistantByLosses::GetSimplificationFactor(bool for_initial) const {
  if (!for_initial)
    for (auto rule = rules.rbegin(); rule != rules.rend(); ++rule)
      if (rule->attempt <= attempt) return rule->factor;
  return 1;
}

void M3SpawnAssistantCombo::SaveParams(M3IBlackboard* blackboard) {
  M3BaseSpawnAssistant::SaveParams(blackboard, a_by_losses.attempt, a_by_missed_days.factor_by_missed_days);
}

float M3SpawnAssistantCombo::GetSimplificationFactor(bool for_initial) const {
  // The larger factor wins; they are not multiplied. With 1.5 and 2 the result is 2.
  return std::max(a_by_missed_days.GetSimplificationFactor(for_initial),
                  a_by_losses.GetSimplificationFactor(for_initial));
}

}  // namespace game
