// NotificationsManager plans the reminders that the device shows while the game is away. It works only when the game
// pauses, and when it comes back: then it reports those that were delivered and forgets the others. Times are local.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "core/time/date_time.h"
#include "records/settings/notifications_enums.h"
#include "save/persistent.h"

namespace game {

class INotificationsSDK;
class NotificationScheduler;
class NotificationsTimeline;
struct ConfLocalNotification;
struct ConfNotifications;

class NotificationsManager final : public IPersistent {
 public:
  NotificationsManager(const ConfNotifications& conf, std::unique_ptr<INotificationsSDK> sdk);
  ~NotificationsManager() override;

  void SetGlobalCooldown(std::uint32_t seconds) { global_cooldown = seconds; }
  // RegisterScheduler ignores reasons that the configuration lacks. A reason without a scheduler is never planned.
  void RegisterScheduler(EnumLocalNotification id, std::unique_ptr<NotificationScheduler> scheduler);

  void Initialize();
  void Pause(bool paused);  // nothing before Initialize
  void Destroy();

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

  const std::unique_ptr<INotificationsSDK> sdk;

 private:
  struct PlannedNotification {
    const ConfLocalNotification* conf;
    DateTime scheduled_time;  // of the coming delivery, or else of the last one; empty: neither
    std::unique_ptr<NotificationScheduler> scheduler;
    std::optional<std::string> sdk_id;  // while the device has it and it has not been reported
  };

  static constexpr int TRIES_TO_FIT = 3;

  static bool ComparePriority(const PlannedNotification& a, const PlannedNotification& b);
  PlannedNotification* Find(EnumLocalNotification id) const;

  void SchedulePlannedNotifications();
  DateTime GetLastFiredTime() const;
  static DateTime LastDeliveryOf(const PlannedNotification& planned);  // empty: none is known of
  DateTime FitToTimeline(NotificationsTimeline& timeline, const PlannedNotification& planned) const;  // empty: no place
  DateTime SuggestWithinAllowedHours(const NotificationScheduler& scheduler, DateTime earliest) const;
  DateTime RestrictWithinAllowedHours(DateTime time) const;
  std::optional<std::string> ScheduleLocal(EnumLocalNotification id, DateTime when);

  void TunePlanOnReturnFromBackground();
  void ConsiderNotificationSent(const PlannedNotification& planned, DateTime now) const;

  const ConfNotifications& conf;
  std::map<EnumNotificationChannel, std::string> sdk_channels;
  std::vector<PlannedNotification> notifications;  // in the order in which they are given a place
  std::map<EnumLocalNotification, PlannedNotification*> notifications_by_id;
  std::uint32_t global_cooldown;  // seconds between any two
  bool initialized = false;
  bool is_paused = false;
};

}  // namespace game
