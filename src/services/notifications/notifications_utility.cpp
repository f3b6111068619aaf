/*
 * Builds the manager with the device service at hand and its production schedulers, then starts
 * the stores' push setup. A push token goes to tech support and, once the save has an account, to
 * the push gateway. All of it reaches the game through G::self, which must be set first.
 */
#include "services/notifications/notifications_utility.h"

#include "common/g.h"
#include "common/l.h"
#include "common/platform.h"
#include "net/feature_gateways.h"
#include "records/net/account_calls.h"
#include "records/settings/notifications.h"
#include "save/configs.h"
#include "save/game_data.h"
#include "save/settings_of.h"
#include "services/notifications/engine_notifications_sdk.h"
#include "services/notifications/notifications_manager.h"
#include "services/notifications/store_push_tokens.h"
#include "services/tech_support.h"

namespace game {
namespace {

std::unique_ptr<INotificationsSDK> MakeNotificationsSDK() {
  // The phone has to be set before ConfigureNotifications, since the choice is made once.
  if (NotificationsUtility::phone) return std::make_unique<EngineNotificationsSDK>(NotificationsUtility::phone);
  return std::make_unique<MockNotificationsSDK>();
}

// Takes the token by value, because the routine may outlive the caller's string.
Task<void> RegisterDevicePushToken(std::string token) {
  G::self->tech_support->RegisterForPushNotifications(token);
  while (!G::self->game_data->IsAttachedToServer()) co_await NextFrame{};

  // Filled in only after the wait, so the language is the one in use when the call is sent.
  RPC_REGISTER_PUSH_TOKEN call;
  call.req.device_token = std::move(token);
  call.req.platform = Platform::Get();
  call.req.utc_delta = Platform::GetUTCDelta();
  call.req.language = L::language();
  call.req.version = G::self->game_data->CLIENT_VERSION();
  co_await G::self->push_api->Call(call);
}

}  // namespace

std::unique_ptr<NotificationsManager> NotificationsUtility::ConfigureNotifications() {
  const ConfNotifications& conf = GetDefaultConfig();
  auto manager = std::make_unique<NotificationsManager>(conf, MakeNotificationsSDK());
  RegisterProductionSchedulers(conf, *manager);
  StorePushTokens::AmazonInitPushNotifications();
  StorePushTokens::HuaweiInitPushNotifications();
  return manager;
}

const ConfNotifications& NotificationsUtility::GetDefaultConfig() {
  return SettingsOf<ConfNotifications>(*G::self->conf, "@notifications");
}

void NotificationsUtility::RegisterDevicePushTokenWhenPossible(const std::string& token) {
  G::self->StartRoutine(RegisterDevicePushToken(token));
}

Task<void> NotificationsUtility::RequestIOSNotificationsConsent() {
  // This wait makes the function a coroutine, which its Task result needs.
  co_await NextFrame{};
}

}  // namespace game
