/*
 * Decides whether a window may open unasked, and records it when it does. Each Try function checks
 * its limits first and the attention budget last, then marks the limits, opens the window and
 * reports the payment, though TryRemind pays before it opens. Welcomes and reminders also start
 * the shared pause; announcements neither heed nor start it.
 */
#include "competitions/shared/reminder_gate.h"

#include "common/feature_list.h"
#include "common/g.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"

namespace game {
namespace {

void Mark(LimitId limit) {
  G::self->limits->Inc(limit, G::time_stamp());
}

}  // namespace

// The budget is asked last: who is refused there reserves it.
bool ReminderGate::TryWelcome(const Welcome& welcome, const Open& open) {
  const Limits& limits = *G::self->limits;
  // Both the caller's flag and the feature must be on for the limit of the whole kind to count.
  const bool only_once =
      welcome.welcome_only_for_newbie && G::self->feature_list->IsEnable(EnumFeature::TMNT_WELCOME_ONLY_FOR_NEWBIE);
  if (only_once && limits.IsMax(welcome.welcomed_for_newbie)) return false;
  if (limits.IsMax(welcome.welcomed) || IsRemindOnPause()) return false;
  if (!G::self->ui_attention->Allow(welcome.attention)) return false;
  Mark(welcome.welcomed);
  // Counted even when only_once is false, so the record is there if the feature is turned on
  // later.
  Mark(welcome.welcomed_for_newbie);
  MakeRemindPause();
  UI::NeedSendStats();
  open();
  UI::NotNeedSendStats();
  G::self->ui_attention->Paid(welcome.attention);
  return true;
}

bool ReminderGate::TryRemind(const Reminder& reminder, const Open& open) {
  // A reminder that does not heed the pause still starts one below.
  if (reminder.heeds_pause && IsRemindOnPause()) return false;
  if (G::self->limits->IsMax(reminder.reminded)) return false;
  if (!G::self->ui_attention->Allow(reminder.attention)) return false;
  G::self->ui_attention->Paid(reminder.attention);
  Mark(reminder.reminded);
  MakeRemindPause();
  UI::NeedSendStats();
  open();
  return true;
}

bool ReminderGate::TryAnnounce(LimitId announced, const Open& open) {
  constexpr auto GROUP = EnumUIAttentionGroup::ANNOUNCEMENT;
  if (G::self->limits->IsMax(announced) || !G::self->ui_attention->Allow(GROUP)) return false;
  Mark(announced);
  UI::NeedSendStats();
  open();
  G::self->ui_attention->Paid(GROUP);
  return true;
}

bool ReminderGate::IsRemindOnPause() {
  // With this feature on the pause never holds and the attention budget decides, though
  // MakeRemindPause goes on counting.
  return !G::self->feature_list->IsEnable(EnumFeature::USE_ONLY_UI_ATTENTION) &&
         G::self->limits->IsMax(EnumLimit::tmnt_reminder_pause);
}

void ReminderGate::MakeRemindPause() {
  Mark(EnumLimit::tmnt_reminder_pause);
}

}  // namespace game
