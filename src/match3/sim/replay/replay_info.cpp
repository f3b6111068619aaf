/*
 * Converts a recorded game to and from its serializable form and writes that form as text. GetData
 * and FromData mirror each other field by field, so a new field has to go into both, or it is lost
 * on the way through a file.
 */
#include "match3/sim/replay/replay_info.h"

#include "engine/base/log.h"
#include "records/meta_data.h"

namespace game {

M3ReplayInfoData M3ReplayInfo::GetData() const {
  M3ReplayInfoData data;
  data.rand_seed = rand_seed;
  data.level_conf_strid = level_strid;
  data.max_tick_num = max_tick_num;
  for (const M3InputEvent& event : events) {
    M3InputEventData& written = data.events.emplace_back();
    written.type = event.type;
    written.pos = event.pos;
    written.pos2 = event.pos2;
    written.tick_num = event.tick_num;
    written.arg = event.arg;
    written.check_sum = event.check_sum;
    written.error = event.error;
  }
  data.level_crc = level_crc;
  data.start_boosters = start_boosters;
  data.level_number = level_number;
  data.bonuses = bonuses;
  data.attempt = attempt;
  data.factor_by_missed_days = factor_by_missed_days;
  return data;
}

M3ReplayInfo M3ReplayInfo::FromData(const M3ReplayInfoData& data) {
  M3ReplayInfo info;
  info.rand_seed = data.rand_seed;
  info.level_strid = data.level_conf_strid;
  info.max_tick_num = data.max_tick_num;
  // The braces fill M3InputEvent by position, so they follow its order of declaration, with arg
  // before tick_num. Reordering those members would put values into the wrong ones.
  for (const M3InputEventData& event : data.events)
    info.events.push_back({event.type, event.pos, event.pos2, event.arg, event.tick_num, event.check_sum, event.error});
  info.level_crc = data.level_crc;
  info.start_boosters = data.start_boosters;
  info.level_number = data.level_number;
  info.bonuses = data.bonuses;
  info.attempt = data.attempt;
  info.factor_by_missed_days = data.factor_by_missed_days;
  return info;
}

std::string M3ReplayInfo::SaveToString(bool show_err) const {
  std::string text;
  const MetaIoError err = MetaData::SaveText(GetData(), text);
  if (err == MetaIoError::NONE) return text;
  // SaveText answers with a code; the MetaException is built only for its message and isn't
  // thrown.
  if (show_err) Report(LogKind::Error, "Serialize error: " + std::string(MetaException(err).what()));
  return {};
}

}  // namespace game
