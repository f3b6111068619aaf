/*
 * Keeps a sorted list of stretches that do not overlap, and answers one that would with a later
 * start to try.
 */
#include "services/notifications/notifications_timeline.h"

#include <algorithm>

namespace game {

NotificationsTimeline::Fit NotificationsTimeline::TryFit(const NotificationTimeFrame& frame) {
  const Fit fit = CheckFit(frame);
  if (fit.fits) schedule.insert(std::ranges::upper_bound(schedule, frame, EarliestFirst), frame);
  return fit;
}

NotificationsTimeline::Fit NotificationsTimeline::CheckFit(NotificationTimeFrame frame) const {
  bool fits = true;
  for (const NotificationTimeFrame& taken : schedule) {
    if (!frame.Overlaps(taken)) continue;
    // Only the start moves: 11:30-12:30 against 11-12 and 12-13 goes to 12:00, then 13:00.
    frame.at = Max(frame.at, taken.until);
    fits = false;
  }
  return {fits, frame.at};
}

}  // namespace game
