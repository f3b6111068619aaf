/*
 * Reads each value at the moment it is asked for, from the running game, the statistics, the
 * preferences or the disk, and keeps nothing itself. The name and the level fall back to an empty
 * string and 0 while G::self or its part is missing.
 */
#include "app/failures/tech_support_metadata.h"

#include "account/profile/player_profile.h"
#include "analytics/stats_util.h"
#include "common/g.h"
#include "engine/device/files.h"
#include "engine/device/preferences.h"
#include "match3/flow/level_sequence_manager.h"
#include "match3/view/ui_m3.h"

namespace game {

std::string TechSupportMetadata::GetPlayerId() const {
  return std::to_string(StatsUtil::GetInGamePlayerId());
}

std::string TechSupportMetadata::GetPlayerName() const {
  return G::self && G::self->player_profile ? G::self->player_profile->name : std::string();
}

std::uint32_t TechSupportMetadata::GetLevel() const {
  return G::self && G::self->m3_levels ? G::self->m3_levels->GetCurrentLevelNumber() : 0;
}

std::uint32_t TechSupportMetadata::GetUSDPaid() const {
  return StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::LTV);
}

std::string TechSupportMetadata::GetCrashReport() const {
  return Preferences::Get().GetString(PREF_KEY_CRASH_REPORT);
}

std::string TechSupportMetadata::GetLastM3Replay() const {
  // The second argument is 16 * 1048576 = 16777216. If ReadFile yields no value, the replay is an
  // empty string.
  return ReadFile(UIM3::LAST_REPLAY_FILE(), std::size_t{16} << 20).value_or(std::string());
}

std::uint32_t TechSupportMetadata::GetLevelFailedAttempts() const {
  // The current attempt is not a failed one: 3 gives 2. Without the check, 0 would wrap to
  // 4294967295.
  const std::uint32_t attempt = StatsUtil::GetCurrentM3LevelInfo().attempt;
  return attempt > 0 ? attempt - 1 : 0;
}

std::string TechSupportMetadata::GetConfigBundleVersion() const {
  return StatsUtil::conf_bundle_version.Get();
}

// The report reaches the disk at once: the program may not last.
void TechSupportMetadata::SetCrashReport(const std::string& text) {
  Preferences::Get().SetString(PREF_KEY_CRASH_REPORT, text);
  Preferences::Get().Flush();
}

}  // namespace game
