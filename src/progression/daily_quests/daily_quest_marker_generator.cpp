#include "progression/daily_quests/daily_quest_marker_generator.h"

#include <algorithm>

#include "core/text/format.h"
#include "match3/sim/sim.h"
#include "match3/sim/specifics/specific_states.h"
#include "match3/sim/specifics/specifics.h"
#include "records/progression/daily_quests.h"

namespace game {

DailyQuestMarkerGenerator::DailyQuestMarkerGenerator(M3Sim& m3, std::uint32_t chips_type,
                                                     const ConfDailyQuestMarkerSettings& settings)
    : m3(m3), chips_type(chips_type), is_active(settings.is_active) {
  InitDelays(settings);
}

void DailyQuestMarkerGenerator::InitDelays(const ConfDailyQuestMarkerSettings& settings) {
  for (const M3Chips kind : settings.allowed_chips) delays[std::uint32_t(kind)] = settings.default_delay;
  for (const DailyQuestChipMarkerDelay& own : settings.markers_delay)
    if (const auto allowed = delays.find(std::uint32_t(own.type)); allowed != delays.end()) allowed->second = own.delay;
}

bool DailyQuestMarkerGenerator::IsAllowed(const M3Chip& chip) const {
  return is_active && chip.type() == chips_type && delays.contains(chips_type);
}

void DailyQuestMarkerGenerator::Track(const M3Chip& chip, std::int32_t count) {
  if (!IsAllowed(chip)) return;
  combo_chip_count += count;
  last_tracked_pos = chip.pos();
  last_tracked_timestamp = DateTime::UtcNow();
}

// A match may hold others than the quest's chips: a cat of their colour counts for nothing.
void DailyQuestMarkerGenerator::SetMarker(const M3ChipList& chips, bool is_replace) {
  const auto is_own = [this](const M3Chip* chip) { return IsAllowed(*chip); };
  const auto first = std::ranges::find_if(chips, is_own);
  if (first == chips.end()) return;
  const auto count = std::int32_t(std::ranges::count_if(chips, is_own));
  if (!is_replace) combo_chip_count -= count;  // their damage adds them again
  ShowMarker(**first, count);
}

void DailyQuestMarkerGenerator::OnComboEnd() {
  if (combo_chip_count <= 0) return;
  const double quiet_ms = DateTime::UtcNow().SecondsSince(last_tracked_timestamp) * 1000;
  if (quiet_ms < delays.at(chips_type)) return;
  M3Chip* const chip = FindFirstChip();
  if (!chip) return;
  ShowMarker(*chip, combo_chip_count);
  combo_chip_count = 0;
}

// The first that may carry a marker, from the place of the last destroyed chip on. The player sees only the current
// zone.
M3Chip* DailyQuestMarkerGenerator::FindFirstChip() const {
  bool has_met_place = false;
  for (auto cell = m3.field->cells.GetIterator(m3.field->zone->rect); cell.Next();) {
    M3Chip* const chip = cell.item->chip;
    if (!chip) continue;
    has_met_place = has_met_place || chip->pos() == last_tracked_pos;
    if (has_met_place && delays.contains(chip->type())) return chip;
  }
  return nullptr;
}

// The board's window lets a marker rise as it is removed.
void DailyQuestMarkerGenerator::ShowMarker(M3Chip& chip, std::int32_t count) {
  m3.AddMarkerToChip(chip, M3MarkerType::DailyQuest, M3Chips(chips_type), false);
  if (M3Specifics::marker.CellMarkerExists(&chip, M3MarkerType::DailyQuest))
    m3.RemoveMarkerFromChip(chip, M3MarkerType::DailyQuest, Format("+{0}", {count}));
}

}  // namespace game
