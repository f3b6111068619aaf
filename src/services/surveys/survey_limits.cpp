/*
 * Reads the switch afresh at each call, so a changed value counts at once.
 */
#include "services/surveys/survey_limits.h"

#include "analytics/remote_switch.h"

namespace game {

std::int64_t LimitRemote::GetMaxValue() const {
  const IRemoteSwitch* const remote = GetRemoteSwitch();
  return remote->IsSet(remote_switch_key) ? remote->GetInt(remote_switch_key) : 0;
}

}  // namespace game
