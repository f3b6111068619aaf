// The reminders that first choose what to remind of. Simpler ones are rows (hud_reminders.h).
#pragma once

#include <optional>
#include <vector>

#include "minievents/mesa_manager.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "world/idle/tasks/enter_idle_task.h"

namespace game {

class GvntBase;

// The first live event that the player has begun and not finished.
class RemindGvnt final : public EnterIdleTaskForOpenUI {
  bool IsDue() override;
  void Remind() override;
  static bool WantsReminder(GvntBase& event);

  GvntBase* gvnt_base = nullptr;
};

// Every mini-event that wants to be played, one after the other.
class RemindMesaPlay final : public EnterIdleTask {
 public:
  explicit RemindMesaPlay(MesaUIPlayReminderType reminder_type) : reminder_type(reminder_type) {}

 private:
  bool CanRun() override;
  void Run() override;
  MesaBase* Select() const;

  const MesaUIPlayReminderType reminder_type;
  std::vector<MesaBase*> reminded;  // also in vain: each has one try
};

class RemindFeedbackSurvey final : public EnterIdleTask {
  bool CanRun() override;
  void Run() override;

  std::optional<FeedbackSurveyScheduler::Reminder> reminder;
};

}  // namespace game
