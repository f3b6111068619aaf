// ReminderGate lets a competition open a window that nobody asked for: if this one was not shown yet, no other has just
// been, and the player's attention allows it. The limits remember which windows have opened.
#pragma once

#include <functional>

#include "progression/inventory/limits.h"
#include "records/settings/attention_enums.h"

namespace game {

struct ReminderGate {
  struct Welcome {
    LimitId welcomed;              // to this competition
    LimitId welcomed_for_newbie;   // to one of its kind
    bool welcome_only_for_newbie;  // to one of its kind is enough, if that feature is on
    EnumUIAttentionGroup attention;
  };
  struct Reminder {
    LimitId reminded;  // of this competition
    EnumUIAttentionGroup attention;
    bool heeds_pause = true;
  };
  using Open = std::function<void()>;

  // The Try functions return whether the window was opened.
  static bool TryWelcome(const Welcome& welcome, const Open& open);
  static bool TryRemind(const Reminder& reminder, const Open& open);
  static bool TryAnnounce(LimitId announced, const Open& open);

  // All competitions share one pause, which follows each welcome and reminder.
  static bool IsRemindOnPause();
  static void MakeRemindPause();
};

}  // namespace game
