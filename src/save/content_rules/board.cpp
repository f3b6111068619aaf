#include <set>
#include <utility>

#include "core/text/format.h"
#include "records/match3/boosters.h"
#include "records/match3/elements.h"
#include "records/match3/rules.h"
#include "records/match3/sequences.h"
#include "records/progression/stock_enums.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// A board doesn't open with two combos of the same pieces, whatever their order.
void CheckCombos(Configs& content, const M3ConfRules& rules, const Refuse& refuse) {
  const auto name = NameIn(content);
  std::set<std::pair<std::uint32_t, std::uint32_t>> met;
  for (const M3ConfCombo& combo : rules.combos)
    if (!met.insert(std::minmax(combo.chip1, combo.chip2)).second)
      refuse(rules, "combos has " + name(combo.chip1) + " with " + name(combo.chip2) + " twice");
}

// Praise is looked for from the last step on, and an effect without a lighter one is never replaced.
void CheckLooks(const M3ConfRules& rules, const Refuse& refuse) {
  if (!std::ranges::is_sorted(rules.combo_final_accords, {}, &M3ConfComboFinalAccord::required_combo_value))
    refuse(rules, "needs combo_final_accords in the order of their required_combo_value");
  for (const M3ConfVFXSimplificationRule& rule : rules.vfx_replacements)
    if (rule.vfx_prefabs.size() != rule.replace_with.size())
      refuse(rules, "needs as many replace_with as vfx_prefabs in vfx_replacements");
}

// The likeliest chip would never come.
void CheckFactors(const M3ConfRules& rules, const Refuse& refuse) {
  for (const M3SimplificationByMissedDays& bracket : rules.simplification_by_missed_days)
    if (std::ranges::any_of(bracket.factors, [](float factor) { return factor <= 0; }))
      refuse(rules, "needs factors above 0 in simplification_by_missed_days");
}

void CheckLeftBehind(Configs& content, const M3ConfChip& chip, const Refuse& refuse) {
  for (const M3ChipSpawnSpec& left : chip.spawn_chip_specs)
    if (IsDead<M3ConfChip>(content, std::uint32_t(left.type), left.health) ||
        IsDead<M3ConfChip>(content, std::uint32_t(left.block), left.block_health))
      refuse(chip, "has a piece without a life in spawn_chip_specs, which can't be removed");
}

void CheckSequence(Configs& content, const ProtoLevelSequence& sequence, const Refuse& refuse) {
  const bool has_others = dynamic_cast<const ConfM3BonusLevels*>(&sequence);
  if (sequence.levels.empty() && !has_others) refuse(sequence, "needs levels");
  const auto* const rules = content.Find<M3ConfRules>("@m3/rules");
  if (!rules || sequence.lives_currency != EnumStock::M3_LIFE) return;
  WalkValues(sequence, [&](const Field& field, const void* value) {
    if (field.name == "lives_cost" && *static_cast<const std::int32_t*>(value) > std::int64_t{rules->lives_max})
      refuse(sequence, "has a lives_cost above the lives_max of " + rules->strid);
  });
}

}  // namespace

void CheckBoard(Configs& content, const Refuse& refuse) {
  content.Foreach<M3ConfRules>([&](const M3ConfRules& rules) {
    CheckCombos(content, rules, refuse);
    CheckFactors(rules, refuse);
    CheckLooks(rules, refuse);
  });
  content.Foreach<M3ConfChip>([&](const M3ConfChip& chip) { CheckLeftBehind(content, chip, refuse); });
  content.Foreach<M3ConfAccumulativeBooster>([&](const M3ConfAccumulativeBooster& booster) {
    if (std::ranges::count(booster.max_energy, 0u) != 0)
      refuse(booster, "has 0 in max_energy, and needs a charge for each use");
  });
  content.Foreach<ProtoLevelSequence>(
      [&](const ProtoLevelSequence& sequence) { CheckSequence(content, sequence, refuse); });
}

}  // namespace game
