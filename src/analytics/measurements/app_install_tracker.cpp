#include "analytics/measurements/app_install_tracker.h"

#include "analytics/game_analytics.h"
#include "engine/device/preferences.h"

namespace game {

Task<void> AppInstallTracker::TrackIfNecessary() {
  if (Preferences::Get().Has(FLAG)) co_return;
  while (!GameAnalytics::IsInitialized()) co_await NextFrame{};
  GameAnalytics::AppInstall();
  Preferences::Get().SetInt(FLAG, 1);
  Preferences::Get().Flush();
}

}  // namespace game
