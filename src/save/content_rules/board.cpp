#include <set>
#include <utility>

#include "core/text/format.h"
#include "records/match3/boosters.h"
#include "records/match3/rules.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

void CheckCombos(const M3ConfRules& rules, const Refuse& refuse) {
  std::set<std::pair<std::uint32_t, std::uint32_t>> met;
  for (const M3ConfCombo& combo : rules.combos)
    if (!met.insert(std::minmax(combo.chip1, combo.chip2)).second)  // in either order
      refuse(rules, Format("combos has {0} with {1} twice", {combo.chip1, combo.chip2}));
}

void CheckRules(Configs& content, const M3ConfRules& rules, const Refuse& refuse) {
  CheckCombos(rules, refuse);
  RequireRising(rules, "combo_final_accords", rules.combo_final_accords, &M3ConfComboFinalAccord::required_combo_value,
                refuse);
  for (const auto* const list : {&rules.start_boosters, &rules.instant_boosters, &rules.extra_moves}) {
    for (const std::uint32_t booster : *list) RequireClass<M3ConfBooster>(content, rules, "boosters", booster, refuse);
    RefuseTwice(rules, "boosters", *list, NameIn(content), refuse);
  }
  for (const M3SimplificationByMissedDays& bracket : rules.simplification_by_missed_days) {
    if (bracket.d2 != 0 && bracket.d2 <= bracket.d1)
      refuse(rules, "simplification_by_missed_days has a bracket that ends before it begins");
    if (std::ranges::any_of(bracket.factors, [](float factor) { return factor <= 0; }))
      refuse(rules, "simplification_by_missed_days takes the likeliest chip away");
  }
  for (const M3ConfVFXSimplificationRule& rule : rules.vfx_replacements)
    if (rule.vfx_prefabs.size() != rule.replace_with.size())
      refuse(rules, "vfx_replacements has effects without a replacement");
}

}  // namespace

void CheckBoard(Configs& content, const Refuse& refuse) {
  content.Foreach<M3ConfRules>([&](const M3ConfRules& rules) { CheckRules(content, rules, refuse); });
  content.Foreach<M3ConfAccumulativeBooster>([&](const M3ConfAccumulativeBooster& booster) {
    if (std::ranges::count(booster.max_energy, 0u) != 0) refuse(booster, "max_energy has a use that needs no charge");
    RequireClass<M3ConfAccumulativeBooster>(content, booster, "sampler", booster.sampler, refuse);
  });
}

}  // namespace game
