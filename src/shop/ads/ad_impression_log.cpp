/*
 * Adds a row to the saved log for an advertisement's result, together with its placement's
 * progress at that moment, and moves the log to and from the save.
 */
#include "shop/ads/ad_impression_log.h"

#include <utility>

#include "core/text/text.h"
#include "records/save/state.h"

namespace game {

void AdImpressionLog::AddEntry(const AdShowResult& result) {
  const AdImpressionCombo::Progress combo = GetComboProgress(result);
  DataAdsLogItem row;
  row.placement = result.placement;
  row.status = result.status;
  // Keeps a long SDK message from swelling the save.
  row.error_msg = Truncate(result.sdk_error, MAX_ERROR_LENGTH);
  row.combo_current = combo.current;
  row.combo_max = combo.max;
  log.Add(std::move(row));
}

const AdImpressionCombo& AdImpressionLog::GetComboInfo(EnumAdPlacement placement) const {
  for (const auto& combo : combos)
    if (combo->placement == placement) return *combo;
  // An unregistered placement gets this neutral entry with a progress of 0 of 0, so callers need
  // no check. If a placement is registered twice, the first one counts.
  return None;
}

AdImpressionCombo::Progress AdImpressionLog::GetComboProgress(const AdShowResult& result) const {
  return GetComboInfo(result.placement).GetProgress(result);
}

void AdImpressionLog::Load(DataGame& state) {
  log.Load(state.ads_impression_log);
}

void AdImpressionLog::Save(DataGame& state) {
  state.ads_impression_log = log.Save();
}

}  // namespace game
