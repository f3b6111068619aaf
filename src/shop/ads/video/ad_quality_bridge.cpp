/*
 * Hands the player's in-game id and the consent to the quality service and starts it.
 */
#include "shop/ads/video/ad_quality_bridge.h"

#include <string>

#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/log.h"
#include "shop/ads/ad_services.h"

namespace game {

void AdQualityBridge::Initialize() {
  if (!AdServices::device) return;
  IAdQuality& quality = AdServices::device->quality;
  const std::string player = std::to_string(StatsUtil::GetInGamePlayerId());
  // Consent is given as true without a question, so the caller must already have it.
  quality.SetUserConsent(true);
  quality.Initialize(
      Settings::AD_QUALITY_APP_KEY,
      {.user_id = player,
       .log_level = IAdQuality::LogLevel::INFO,
       .on_success = [] { Log::InfoSafe("AdQuality has started"); },
       .on_failure = [](const std::string& why) { Log::InfoSafe("AdQuality has not started: " + why); }});
  // This says only that the start was requested; the callbacks tell how it ended.
  Log::Info("AdQuality Initialized player id " + player);
}

}  // namespace game
