// Replaces heavy effects of the board by lighter ones while many boosters are at work.
#pragma once

#include <cstdint>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/base/engine_ns.h"

namespace game {

class M3Blackboard;
class M3Sim;
struct M3ConfVFXSimplificationRule;

class M3VFXSimplification {
 public:
  struct Rule {
    std::string simplified;
    std::uint32_t required_chip_id;      // the booster that is counted
    std::int32_t required_chip_amount;   // from so many animations of it
    std::int32_t required_total_amount;  // or of all boosters; below 1 these don't count
  };

  void AddRules(const std::vector<M3ConfVFXSimplificationRule>& rules);
  void AddRule(const M3ConfVFXSimplificationRule& rule);
  void AddRule(const std::string& full, Rule rule) { rules[full] = std::move(rule); }
  void SetM3(M3Sim* m3);  // the board whose animations count; none while no level is shown
  const std::string& TryReplaceVFX(const std::string& path) const;

 private:
  std::unordered_map<std::string, Rule> rules;  // by the effect that is replaced
  const M3Blackboard* blackboard = nullptr;
};

}  // namespace game
