// The reminders that the player gets once the HUD stands. Three things keep them from piling up: most share a single
// showing between two levels, each asks the attention budget, and some have a pause of their own among the limits.
#pragma once

#include <functional>
#include <optional>

#include "records/settings/attention_enums.h"
#include "world/idle/tasks/enter_idle_task.h"

namespace game {

// A reminder that opens one window, as a row.
struct HudReminder {
  std::function<bool()> is_due;
  std::function<void(const EnterIdleTask::Action& proceed)> show;
  std::optional<EnumUIAttentionGroup> attention = {};  // asked last, and paid when it shows
  std::function<bool()> is_running = {};               // for one that doesn't proceed by itself
  bool is_earned = false;                              // it shows even after another reminder has
};

NodePtr MakeReminder(HudReminder row);

// HUDRemindersSequence runs all reminders in their order, while competitions and offers hold their own windows back. It
// can be run again and again.
NodePtr HUDRemindersSequence();

}  // namespace game
