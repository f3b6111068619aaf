// Devices of the Amazon and Huawei stores get their push tokens from plug-ins of their own. A token is a secret: none
// is written to the log.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"

namespace game {

class ADMPlugin {
 public:
  struct Settings {
    std::string small_icon, large_icon, sound;
    bool flags[3];
    std::string color;
  };

  virtual ~ADMPlugin() = default;
  virtual void Register(const std::string& receiver_object, bool flag) = 0;  // answers to the object's ADMClient
  virtual void InitSettings(const Settings& settings) = 0;                   // may throw
};

class HMSPushService {
 public:
  virtual ~HMSPushService() = default;
  virtual std::string getToken() = 0;  // empty while there is none
  virtual void registerPushTokenCallback(std::function<void(const std::string& token)> onNewToken) = 0;
};

struct ADMRegistrationResult {
  static ADMRegistrationResult FromStatus(const std::string& status);  // "OK:id", or another word and the error
  bool success() const { return !error && reg_id; }

  std::optional<std::string> error, reg_id;
};

// ADMClient stands on the root's object.
class ADMClient final : public Component {
 public:
  void Register();
  void _ADMRegistrationCallback(const std::string& status);  // the plug-in calls it
  void SaveAmazonPushNotificationSettings();
  void ApplyNotificationSettings() { SaveAmazonPushNotificationSettings(); }

  std::function<void(const ADMRegistrationResult&)> OnRegistered;
};

struct StorePushTokens {
  static void AmazonInitPushNotifications();
  static void HuaweiInitPushNotifications();
  static void OnAmazonPushIdLoaded(const ADMRegistrationResult& result);

  // The build for each store puts its plug-in here.
  inline static std::shared_ptr<ADMPlugin> amazon;
  inline static std::shared_ptr<HMSPushService> huawei;
};

}  // namespace game
