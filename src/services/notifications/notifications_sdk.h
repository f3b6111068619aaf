// The device's service for notifications, as the planner needs it: it delivers them while the game is away, and drops
// those that still wait when the game comes back.
#pragma once

#include <optional>
#include <string>
#include <vector>

#include "core/time/date_time.h"

namespace game {

struct ConfNotificationChannel;

class INotificationsSDK {
 public:
  virtual ~INotificationsSDK() = default;
  virtual void Init(const std::vector<ConfNotificationChannel>& channels) = 0;
  // ScheduleNotification gives the device's id of the notification; none when nothing was scheduled. The time is local.
  virtual std::optional<std::string> ScheduleNotification(const std::string& channel, const std::string& title,
                                                          const std::string& text, DateTime when) = 0;
  virtual bool HasBeenClicked(const std::string& id) const = 0;  // the game was opened from it
  virtual void Destroy() = 0;
  virtual void Pause(bool paused) = 0;
};

// MockNotificationsSDK is a desktop's: it keeps notifications in memory.
class MockNotificationsSDK final : public INotificationsSDK {
 public:
  struct MockNotification {
    std::string ToString() const;

    std::string title, text;
    DateTime when;
  };

  void Init(const std::vector<ConfNotificationChannel>&) override {}
  std::optional<std::string> ScheduleNotification(const std::string& channel, const std::string& title,
                                                  const std::string& text, DateTime when) override;
  bool HasBeenClicked(const std::string& id) const override { return id == clicked_notification_id; }
  void Destroy() override {}
  void Pause(bool paused) override;

  std::string clicked_notification_id;
  std::vector<MockNotification> scheduled;
};

}  // namespace game
