// NotificationsUtility sets the notifications up, and tells the push gateway of every token that the device is given.
#pragma once

#include <memory>
#include <string>

#include "core/time/date_time.h"
#include "engine/base/engine_ns.h"
#include "engine/base/task.h"

namespace game {

class INotifyingPhone;
class NotificationsManager;
struct ConfNotifications;

struct NotificationsUtility {
  // ConfigureNotifications runs after the managers that reminders speak of are made. Its result must go before they do.
  static std::unique_ptr<NotificationsManager> ConfigureNotifications();
  static const ConfNotifications& GetDefaultConfig();
  static void RegisterProductionSchedulers(const ConfNotifications& conf, NotificationsManager& manager);
  static DateTime LocalTime() { return DateTime::Now(); }

  // RegisterDevicePushTokenWhenPossible waits until the save belongs to an account; a failure is not tried again.
  static void RegisterDevicePushTokenWhenPossible(const std::string& token);

  static bool IsIOSNotificationsConsentGranted() { return false; }
  static Task<void> RequestIOSNotificationsConsent();  // asks nothing

  inline static std::shared_ptr<INotifyingPhone> phone;  // a desktop has none
};

}  // namespace game
