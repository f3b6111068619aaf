/*
 * Passes reminders to the phone's system through a manager that exists from Init to Destroy.
 * Scheduling yields an id as text, which HasBeenClicked later compares with the notification that
 * opened the game. Pausing is forwarded to the manager, and each return also clears what has been
 * delivered.
 */
#include "services/notifications/engine_notifications_sdk.h"

#include "core/text/version_utils.h"
#include "records/settings/notifications.h"

namespace game {
namespace {

constexpr std::int32_t FIRST_API_LEVEL_WITH_NOTIFICATIONS = 19;
constexpr std::int32_t FIRST_API_LEVEL_WITH_CHANNELS = 26;
constexpr const char* FIRST_IOS_WITH_NOTIFICATIONS = "10.0";

}  // namespace

void EngineNotificationsSDK::Init(const std::vector<ConfNotificationChannel>& channels) {
  for (const ConfNotificationChannel& channel : channels) CreateAndroidChannel(channel);
  impl = phone->CreateManager();
  impl->DismissAllDelivered();
}

void EngineNotificationsSDK::CreateAndroidChannel(const ConfNotificationChannel& channel) {
  // The level is 0 on iOS, so this skips iOS as well as older Android systems.
  if (phone->AndroidApiLevel() >= FIRST_API_LEVEL_WITH_CHANNELS)
    phone->CreateNotificationsChannel(channel.os_id, channel.name(), channel.description(), channel.sound);
}

bool EngineNotificationsSDK::OSIsSupported() const {
  if (IsAndroid()) return phone->AndroidApiLevel() >= FIRST_API_LEVEL_WITH_NOTIFICATIONS;
  // Versions are compared as codes, because as text "9.3" would come after "10.0".
  return VersionUtils::GetCode(phone->IOSVersion()) >= VersionUtils::GetCode(FIRST_IOS_WITH_NOTIFICATIONS);
}

std::optional<std::string> EngineNotificationsSDK::ScheduleNotification(const std::string& channel,
                                                                        const std::string& title,
                                                                        const std::string& text, DateTime when) {
  if (!impl || !OSIsSupported()) return std::nullopt;
  const std::optional<std::int32_t> id = impl->Schedule({.title = title,
                                                         .body = text,
                                                         .delivery_time = when,
                                                         .small_icon = "icon_notification",
                                                         .large_icon = "icon_notification_large",
                                                         .channel = IsAndroid() ? channel : "",
                                                         .is_big_text = IsAndroid()});
  // An empty string means that the system took the request but gave no id, while nullopt means
  // that it was never asked. The empty one can't match in HasBeenClicked.
  return id ? std::to_string(*id) : "";
}

bool EngineNotificationsSDK::HasBeenClicked(const std::string& id) const {
  if (!IsAndroid()) return false;
  const std::optional<std::int32_t> opened = phone->LastOpenedNotification();
  return opened && std::to_string(*opened) == id;
}

void EngineNotificationsSDK::Pause(bool paused) {
  // There is no manager before Init or after Destroy, so a repeated Destroy does nothing.
  if (!impl) return;
  impl->OnPause(paused);
  if (!paused) impl->DismissAllDelivered();
}

void EngineNotificationsSDK::Destroy() {
  // The manager hands its queue to the system at a pause, so this has to come before the reset or
  // the queue would be lost.
  Pause(true);
  impl.reset();
}

}  // namespace game
