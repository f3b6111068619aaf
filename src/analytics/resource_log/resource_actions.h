// The action under which the resource log files an event.
#pragma once

#include "records/save/tracking_enums.h"

namespace game {

struct AnalyticsEvent;

// MapToAction gives Unknown for events that are not logged. Lives that came back while the player was away count for
// the login.
EnumResourceGameAction MapToAction(const AnalyticsEvent& event, bool login_mode);

}  // namespace game
