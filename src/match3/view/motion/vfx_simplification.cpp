/*
 * Looks an effect's path up among the rules and returns the lighter one when the blackboard counts
 * enough animated boosters, either of the rule's own kind or in total. Without a blackboard or a
 * rule the path comes back unchanged.
 */
#include "match3/view/motion/vfx_simplification.h"

#include <algorithm>

#include "match3/sim/board/blackboard.h"
#include "match3/sim/sim.h"
#include "records/match3/rules.h"

namespace game {

void M3VFXSimplification::AddRules(const std::vector<M3ConfVFXSimplificationRule>& added) {
  for (const M3ConfVFXSimplificationRule& rule : added) AddRule(rule);
}

void M3VFXSimplification::AddRule(const M3ConfVFXSimplificationRule& rule) {
  // The two lists are paired by index; what the longer one has beyond the shorter is left out.
  for (std::size_t i = 0; i < std::min(rule.vfx_prefabs.size(), rule.replace_with.size()); ++i)
    AddRule(rule.vfx_prefabs[i],
            {rule.replace_with[i], rule.of_booster, rule.when_active_at_least, rule.or_active_boosters_total_at_least});
}

void M3VFXSimplification::SetM3(M3Sim* m3) {
  blackboard = m3 ? dynamic_cast<const M3Blackboard*>(m3->blackboard.get()) : nullptr;
}

// The result refers to path itself or to a stored rule, so it must not be kept longer than either.
const std::string& M3VFXSimplification::TryReplaceVFX(const std::string& path) const {
  const auto found = rules.find(path);
  if (!blackboard || found == rules.end()) return path;
  const Rule& rule = found->second;
  const bool many_of_one =
      blackboard->ConcurrentlyAnimatedBoostersGetCount(rule.required_chip_id) >= rule.required_chip_amount;
  // With 3 of one or 5 in total required, two of that booster among five animated ones are enough.
  const bool many_of_all = rule.required_total_amount >= 1 &&
                           blackboard->ConcurrentlyAnimatedBoostersGetTotalCount() >= rule.required_total_amount;
  return many_of_one || many_of_all ? rule.simplified : path;
}

}  // namespace game
