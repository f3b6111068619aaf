// DailyQuestMarkerGenerator lets a "+4" rise from the board where chips of the quest go: at once for a match, and
// summed up, after a quiet moment, for what bombs and boosters take. It only shows; DailyQuestSystem counts.
#pragma once

#include <cstdint>
#include <map>

#include "core/time/date_time.h"
#include "match3/sim/board/pos.h"

namespace game {

class M3Chip;
class M3ChipList;
class M3Sim;
struct ConfDailyQuestMarkerSettings;

class DailyQuestMarkerGenerator {
 public:
  DailyQuestMarkerGenerator(M3Sim& m3, std::uint32_t chips_type, const ConfDailyQuestMarkerSettings& settings);

  void Track(const M3Chip& chip, std::int32_t count);
  void SetMarker(const M3ChipList& chips, bool is_replace);
  void OnComboEnd();  // every frame

 private:
  void InitDelays(const ConfDailyQuestMarkerSettings& settings);
  bool IsAllowed(const M3Chip& chip) const;
  M3Chip* FindFirstChip() const;
  void ShowMarker(M3Chip& chip, std::int32_t count);

  M3Sim& m3;
  const std::uint32_t chips_type;
  const bool is_active;
  std::map<std::uint32_t, std::uint32_t> delays;  // milliseconds, for every kind that may carry a marker
  std::int32_t combo_chip_count = 0;              // destroyed and not shown yet
  M3Pos last_tracked_pos = M3Pos::None;
  DateTime last_tracked_timestamp = DateTime::UtcNow();
};

}  // namespace game
