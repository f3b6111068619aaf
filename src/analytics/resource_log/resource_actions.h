// The action under which the resource log files an event.
#pragma once

#include "analytics/event_table.h"
#include "records/save/tracking_enums.h"

namespace game {

struct AnalyticsEvent;

// MapToAction gives Unknown for events that are not logged. Lives that came back while the player was away count for
// the login.
EnumResourceGameAction MapToAction(const AnalyticsEvent& event, bool login_mode);
void AddResourceActions(
    std::initializer_list<EventTable<EnumResourceGameAction>::Row> rows);  // of a feature's own events

}  // namespace game
