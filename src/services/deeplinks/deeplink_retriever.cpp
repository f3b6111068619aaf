/*
 * Brings links from the system, the attribution service and the social network to one place, where
 * each is parsed, built into an action and run at once. An empty parse result builds an action
 * that does nothing, so Run needs no check before it. Callbacks that may outlive the retriever
 * hold a weak pointer to alive_ and run nothing once it has expired.
 */
#include "services/deeplinks/deeplink_retriever.h"

#include "analytics/channels/appsflyer_bridge.h"
#include "common/g.h"
#include "core/log.h"
#include "engine/scene/scene_object.h"
#include "services/deeplinks/deeplink_actions.h"
#include "services/deeplinks/deeplink_parser.h"

namespace game {

void EngineDeeplinks::OnDeeplink(const std::string& link) {
  Log::Info("Received deeplink " + link);
  if (deeplink_handler) deeplink_handler(link);
}

DeeplinkRetriever::DeeplinkRetriever(AppsFlyerBridge& af)
    : on_conversion_data(af.OnConversionData.Subscribe(OnConversionData)) {
  // By now all members exist, alive_ among them, which InitAndroid needs for its weak pointer.
  if (DeeplinkSources::getDeeplink) InitAndroid();
}

void DeeplinkRetriever::InitAndroid() {
  G::self->Owner().GetOrAdd<EngineDeeplinks>().Init([alive = std::weak_ptr(alive_)](const std::string& link) {
    if (!alive.expired()) OnAndroidDeeplink(link);
  });
  // The handler above serves links that arrive later; the one that launched the game has to be
  // asked for.
  if (const std::optional<std::string> link = DeeplinkSources::getDeeplink()) OnAndroidDeeplink(*link);
}

void DeeplinkRetriever::FetchFacebookDeeplink() {
  if (!DeeplinkSources::fetch_deferred_app_link) return;
  DeeplinkSources::fetch_deferred_app_link(
      [alive = std::weak_ptr(alive_)](const std::string& raw_result, const std::string& target_url) {
        Log::Info("FB Conversion data: " + raw_result);
        // The retriever may have been destroyed while the request was under way.
        if (!alive.expired()) RunRegular(target_url);
      });
}

void DeeplinkRetriever::OnAndroidDeeplink(const std::string& link) {
  Log::Info("Android deeplink handler attribution data: " + link);
  RunRegular(link);
}

void DeeplinkRetriever::OnConversionData(const std::string& data) {
  Log::Info("AF Conversion data: " + data);
  DeeplinkActionBuilder::Build(DeeplinkParserAppsflyer().Parse(data))->Run();
}

void DeeplinkRetriever::RunRegular(const std::string& link) {
  DeeplinkActionBuilder::Build(DeeplinkParserRegular().Parse(link))->Run();
}

}  // namespace game
