// SimpleEventQueue has the events that are not yet in a report.
#pragma once

#include <cstdint>
#include <vector>

#include "records/analytics/report.h"

namespace game {

using EventBatch = std::vector<Poly<AnalyticsEvent>>;

class SimpleEventQueue {
 public:
  SimpleEventQueue(std::int32_t max_events, bool allow_expedited_events)
      : max_events(std::size_t(max_events)), AllowExpeditedEvents(allow_expedited_events) {}

  void AddEvent(const AnalyticsEvent& event);  // a copy; when it is full, the oldest makes room
  void Clear();

  const EventBatch& GetAccumulatedEvents() const { return current_batch; }
  bool IsFull() const { return current_batch.size() >= max_events; }
  bool IsEmpty() const { return current_batch.empty(); }
  bool HasExpeditedEvents() const { return AllowExpeditedEvents && has_expedited_events; }

 private:
  const std::size_t max_events;
  const bool AllowExpeditedEvents;
  EventBatch current_batch;
  bool has_expedited_events = false;
};

}  // namespace game
