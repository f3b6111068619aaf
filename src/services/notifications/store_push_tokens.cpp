#include "services/notifications/store_push_tokens.h"

#include "common/g.h"
#include "core/log.h"
#include "engine/scene/scene_object.h"
#include "services/notifications/notifications_utility.h"

namespace game {

ADMRegistrationResult ADMRegistrationResult::FromStatus(const std::string& status) {
  const std::size_t colon = status.find(':');
  if (colon == status.npos) return {.error = status};
  const std::string rest = status.substr(colon + 1), second = rest.substr(0, rest.find(':'));
  if (status.starts_with("OK:")) return {.reg_id = second};
  return {.error = second};
}

void ADMClient::Register() {
  StorePushTokens::amazon->Register(Owner().Name(), false);
}

void ADMClient::_ADMRegistrationCallback(const std::string& status) {
  if (OnRegistered) OnRegistered(ADMRegistrationResult::FromStatus(status));
}

void ADMClient::SaveAmazonPushNotificationSettings() {
  try {
    StorePushTokens::amazon->InitSettings(
        {"icon_notification", "icon_notification_large", "push_notification", {false, true, true}, "255|255|255|255"});
  } catch (const std::exception& error) {
    Log::Error("Failed to apply Amazon push settings: " + std::string(error.what()));
  }
}

void StorePushTokens::AmazonInitPushNotifications() {
  if (!amazon) return;
  auto& client = G::self->Owner().GetOrAdd<ADMClient>();
  client.OnRegistered = OnAmazonPushIdLoaded;
  client.Register();
}

void StorePushTokens::OnAmazonPushIdLoaded(const ADMRegistrationResult& result) {
  if (!result.success()) return;
  G::self->Owner().GetOrAdd<ADMClient>().SaveAmazonPushNotificationSettings();
  NotificationsUtility::RegisterDevicePushTokenWhenPossible(*result.reg_id);
}

void StorePushTokens::HuaweiInitPushNotifications() {
  if (!huawei) return;
  if (const std::string token = huawei->getToken(); !token.empty()) {
    Log::Info("Huawei push token received");
    return NotificationsUtility::RegisterDevicePushTokenWhenPossible(token);
  }
  huawei->registerPushTokenCallback([](const std::string& token) {
    Log::Info("HMSPushTokenCallback onNewToken");
    NotificationsUtility::RegisterDevicePushTokenWhenPossible(token);
  });
}

}  // namespace game
