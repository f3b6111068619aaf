/*
 * Collects events up to a limit. The expedited flag stays raised until Clear, even if the event
 * that raised it was pushed out.
 */
#include "analytics/in_house/event_queue.h"

#include "analytics/analytics_extensions.h"

namespace game {

void SimpleEventQueue::AddEvent(const AnalyticsEvent& event) {
  if (IsFull()) current_batch.erase(current_batch.begin());
  current_batch.push_back(AnalyticsExtensions::Copy(event));
  has_expedited_events |= AnalyticsExtensions::IsExpedited(event);
}

void SimpleEventQueue::Clear() {
  current_batch.clear();
  has_expedited_events = false;
}

}  // namespace game
