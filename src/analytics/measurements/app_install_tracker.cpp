#include "analytics/measurements/app_install_tracker.h"

#include "analytics/game_analytics.h"
#include "engine/device/preferences.h"

namespace game {

engine::Task<void> AppInstallTracker::TrackIfNecessary() {
  constexpr const char* FLAG = "ANALYTICS_EVENT_APP_INSTALL_FLAG";
  if (engine::Preferences::Get().Has(FLAG)) co_return;
  while (!GameAnalytics::IsInitialized()) co_await engine::NextFrame{};
  GameAnalytics::AppInstall();
  engine::Preferences::Get().SetInt(FLAG, 1);
  engine::Preferences::Get().Flush();
}

}  // namespace game
