/*
 * Keeps a desktop's notifications in a list, which the return from a pause empties.
 */
#include "services/notifications/notifications_sdk.h"

#include "core/text/format.h"

namespace game {

std::string MockNotificationsSDK::MockNotification::ToString() const {
  const std::string time = Format("{0}-{1:00}-{2:00} {3:00}:{4:00}:{5:00}",
                                  {when.Year(), when.Month(), when.Day(), when.Hour(), when.Minute(), when.Second()});
  return Format("'{0}' - '{1}' at {2}", {title, text, time});
}

std::optional<std::string> MockNotificationsSDK::ScheduleNotification(const std::string&, const std::string& title,
                                                                      const std::string& text, DateTime when) {
  scheduled.push_back({title, text, when});
  // The id is the time alone, so a test can work it out, and two notifications are told apart only
  // if their times differ.
  return std::to_string(when.Ticks());
}

void MockNotificationsSDK::Pause(bool paused) {
  if (!paused) scheduled.clear();
}

}  // namespace game
