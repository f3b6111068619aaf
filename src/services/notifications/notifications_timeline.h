// NotificationsTimeline keeps planned notifications apart: each takes a stretch of time that no other may touch.
#pragma once

#include <cstddef>
#include <vector>

#include "core/time/date_time.h"
#include "records/settings/notifications_enums.h"

namespace game {

struct NotificationTimeFrame {
  bool Overlaps(const NotificationTimeFrame& other) const { return until > other.at && at < other.until; }

  EnumLocalNotification notification = EnumLocalNotification::None;
  DateTime at, until;
};

class NotificationsTimeline {
 public:
  struct Fit {
    bool fits;
    DateTime next;  // the start of the gap after what it ran into
  };

  // All time before the start is taken.
  explicit NotificationsTimeline(DateTime start) : schedule{{EnumLocalNotification::None, DateTime(), start}} {}

  Fit TryFit(const NotificationTimeFrame& frame);  // and takes it if it fits
  std::size_t Count() const { return schedule.size() - 1; }
  const NotificationTimeFrame& Get(std::size_t i) const { return schedule.at(i + 1); }  // the earliest first

 private:
  Fit CheckFit(NotificationTimeFrame frame) const;
  static bool EarliestFirst(const NotificationTimeFrame& a, const NotificationTimeFrame& b) { return a.at < b.at; }

  std::vector<NotificationTimeFrame> schedule;
};

}  // namespace game
