// DeeplinkRetriever collects the links that open or install the game, and runs each as it comes: from the system, from
// the attribution service and from the social network.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/scene/component.h"

namespace game {

class AppsFlyerBridge;

// DeeplinkSources are those that a desktop lacks; a build that has one puts it here. They call on the main thread.
struct DeeplinkSources {
  using AppLinkCallback = std::function<void(const std::string& raw_result, const std::string& target_url)>;

  inline static std::function<std::optional<std::string>()> getDeeplink;  // with which Android has launched the game
  inline static std::function<void(AppLinkCallback)> fetch_deferred_app_link;
};

// EngineDeeplinks stands on the root's object, where Android delivers links while the game runs.
class EngineDeeplinks final : public Component {
 public:
  using Handler = std::function<void(const std::string& link)>;

  void Init(Handler handler) { deeplink_handler = std::move(handler); }
  void OnDeeplink(const std::string& link);

 private:
  Handler deeplink_handler;
};

class DeeplinkRetriever {
 public:
  explicit DeeplinkRetriever(AppsFlyerBridge& af);  // the managers that links lead to are there already

  void FetchFacebookDeeplink();

 private:
  void InitAndroid();
  static void OnAndroidDeeplink(const std::string& link);
  static void OnConversionData(const std::string& data);
  static void RunRegular(const std::string& link);

  const Subscription on_conversion_data;
  const std::shared_ptr<void> alive_ = std::make_shared<char>();  // answers may come after a restart
};

}  // namespace game
