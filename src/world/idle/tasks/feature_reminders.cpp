/*
 * Picks the event, mini-event or survey to remind of, and then opens its window. The choice is
 * made in IsDue or CanRun, and Run or Remind relies on it, as both happen within one init. Opening
 * is bracketed by NeedSendStats and NotNeedSendStats.
 */
#include "world/idle/tasks/feature_reminders.h"

#include <algorithm>
#include <utility>

#include "common/g.h"
#include "events/gvnt_hub.h"
#include "progression/inventory/limits.h"
#include "services/service_windows.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"

namespace game {

// An event that has no window for it would take the turn of all other reminders, each time.
bool RemindGvnt::WantsReminder(GvntBase& event) {
  const G& g = *G::self;
  if (!event.ui_actions.Has(event.ui_actions_conf.remind) || dynamic_cast<IGvntWithLocation*>(&event)) return false;
  if (!GvntExtensions::IsActive(event)) return false;
  if (g.limits->IsMax({EnumLimit::reminder_session, GvntExtensions::GetId(event)})) return false;
  const GvntProgress& progress = g.gvnt_progress->GetProgress(event);
  return progress.HasSeenIntro() && GvntExtensions::IsTutorialComplete(event) && !progress.IsProgressCompleted() &&
         event.ShouldRemind();
}

bool RemindGvnt::IsDue() {
  if (G::self->limits->IsMax(EnumLimit::gvnt_shop_reminder_pause)) return false;
  const auto& events = G::self->gvnt_hub->available;
  const auto due = std::ranges::find_if(events, [](GvntBase* event) { return WantsReminder(*event); });
  gvnt_base = due == events.end() ? nullptr : *due;
  // The attention budget is asked last, once there is an event to show.
  return gvnt_base && G::self->ui_attention->Allow(EnumUIAttentionGroup::GVNT_MAIN);
}

void RemindGvnt::Remind() {
  // Taking the pointer out of the member leaves none behind that could outlast its event.
  GvntBase* const event = std::exchange(gvnt_base, nullptr);
  G::self->ui_attention->Paid(EnumUIAttentionGroup::GVNT_MAIN);
  UI::NeedSendStats();
  event->ui_actions.Remind();
  UI::NotNeedSendStats();
}

MesaBase* RemindMesaPlay::Select() const {
  const MesaManager& manager = *G::self->mesa_manager;
  for (int i = 0; i < manager.Count(); ++i) {
    MesaBase* const mesa = manager.GetAt(i);
    // Passing over the mini-events already reminded is what brings the chain in Run to an end.
    if (!mesa->IsActive() || !mesa->ui || std::ranges::count(reminded, mesa) != 0) continue;
    if (mesa->ui->GetPlayReminderType() == reminder_type && mesa->ui->ShouldShowPlayReminder()) return mesa;
  }
  return nullptr;
}

bool RemindMesaPlay::CanRun() {
  reminded.clear();
  return Select() && G::self->ui_attention->Allow(EnumUIAttentionGroup::MESA_MAIN);
}

// The budget is asked for the first alone, and paid for each.
void RemindMesaPlay::Run() {
  // Each window's callback comes back here. With two mini-events, the first call shows one, the
  // second shows the other, and the third finds none and proceeds.
  MesaBase* const mesa = Select();
  if (!mesa) return Proceed();
  // Noted before the window opens, since a callback that comes at once would otherwise select the
  // same one again.
  reminded.push_back(mesa);
  G::self->ui_attention->Paid(EnumUIAttentionGroup::MESA_MAIN);
  UI::NeedSendStats();
  mesa->ui->ShowPlayReminder(Later([this] { Run(); }));
  UI::NotNeedSendStats();
}

bool RemindFeedbackSurvey::CanRun() {
  reminder = G::self->survey_schedule->CheckSchedule();
  return reminder.has_value();
}

void RemindFeedbackSurvey::Run() {
  UI::NeedSendStats();
  // The value is present, because init calls Run only after CanRun has returned true.
  InviteToSurvey(*reminder);
  UI::NotNeedSendStats();
  reminder.reset();
  Proceed();
}

}  // namespace game
