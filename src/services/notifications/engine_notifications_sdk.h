// EngineNotificationsSDK hands notifications to a phone's system.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>

#include "services/notifications/notifications_sdk.h"

namespace game {

// IPlatformNotifications is the system's manager. It queues what is scheduled while the game runs, hands that over at a
// pause, and takes back what still waits at the return.
class IPlatformNotifications {
 public:
  struct Notification {
    std::string title, body;
    DateTime delivery_time;
    std::string small_icon, large_icon;
    std::string channel;       // on Android
    bool is_big_text = false;  // the same
  };

  virtual ~IPlatformNotifications() = default;
  virtual std::optional<std::int32_t> Schedule(const Notification& notification) = 0;  // its id, if it gets one
  virtual void OnPause(bool paused) = 0;
  virtual void DismissAllDelivered() = 0;
};

// INotifyingPhone is what a phone's build brings along.
class INotifyingPhone {
 public:
  virtual ~INotifyingPhone() = default;
  virtual std::int32_t AndroidApiLevel() const = 0;  // 0 on iOS
  virtual std::string IOSVersion() const = 0;        // empty on Android
  virtual std::unique_ptr<IPlatformNotifications> CreateManager() = 0;
  virtual void CreateNotificationsChannel(const std::string& id, const std::string& name,
                                          const std::string& description, const std::string& sound) = 0;
  virtual std::optional<std::int32_t> LastOpenedNotification() const = 0;  // on Android
};

class EngineNotificationsSDK final : public INotificationsSDK {
 public:
  explicit EngineNotificationsSDK(std::shared_ptr<INotifyingPhone> phone) : phone(std::move(phone)) {}

  void Init(const std::vector<ConfNotificationChannel>& channels) override;
  std::optional<std::string> ScheduleNotification(const std::string& channel, const std::string& title,
                                                  const std::string& text, DateTime when) override;
  bool HasBeenClicked(const std::string& id) const override;
  void Destroy() override;
  void Pause(bool paused) override;

 private:
  void CreateAndroidChannel(const ConfNotificationChannel& channel);
  bool IsAndroid() const { return phone->AndroidApiLevel() > 0; }
  bool OSIsSupported() const;

  const std::shared_ptr<INotifyingPhone> phone;
  std::unique_ptr<IPlatformNotifications> impl;  // from Init to Destroy
};

}  // namespace game
