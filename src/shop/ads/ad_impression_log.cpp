#include "shop/ads/ad_impression_log.h"

#include <algorithm>

#include "core/text/text.h"
#include "records/save/state.h"

namespace game {

void AdImpressionLog::AddEntry(const AdShowResult& result) {
  const AdImpressionCombo::Progress combo = GetComboProgress(result);
  DataAdsLogItem& row = log.emplace_back();
  row.id = ids.NextId();
  row.ctime = GetTimeStamp();
  row.placement = result.placement;
  row.status = result.status;
  row.error_msg = Truncate(result.sdk_error, MAX_ERROR_LENGTH);
  row.combo_current = combo.current;
  row.combo_max = combo.max;
  Trim(log);
}

const AdImpressionCombo& AdImpressionLog::GetComboInfo(EnumAdPlacement placement) const {
  for (const auto& combo : combos)
    if (combo->placement == placement) return *combo;
  return None;
}

AdImpressionCombo::Progress AdImpressionLog::GetComboProgress(const AdShowResult& result) const {
  return GetComboInfo(result.placement).GetProgress(result);
}

void AdImpressionLog::Trim(std::vector<DataAdsLogItem>& rows) const {
  if (rows.empty()) return;
  const std::int64_t earliest = std::int64_t{GetTimeStamp()} - ttl;
  const auto is_recent = [earliest](const DataAdsLogItem& row) { return row.ctime >= earliest; };
  rows.erase(rows.begin(), std::find_if(rows.begin(), rows.end() - 1, is_recent));
}

void AdImpressionLog::Load(DataGame& state) {
  Trim(state.ads_impression_log);
  log = state.ads_impression_log;
  ids.Reset();
  for (const DataAdsLogItem& row : log) ids.Recognize(row.id);
}

void AdImpressionLog::Save(DataGame& state) {
  Trim(log);
  state.ads_impression_log = log;
}

}  // namespace game
