/*
 * Plain functions pass each call on to the window class behind it, so that callers need not
 * include the headers of the windows.
 */
#include "services/service_windows.h"

#include <utility>

#include "services/announcements/ui_announcements.h"
#include "services/surveys/ui_feedback_survey.h"
#include "services/ui_app_update.h"

namespace game {

void ShowStoryLock(Announcement announcement, std::uint32_t timer_end_stamp, bool check_ui_attention) {
  UIAnnouncementAboutStoryLock::Show(std::move(announcement), timer_end_stamp, check_ui_attention);
}

void InviteToSurvey(const SurveyReminder& reminder) {
  // `reminder.conf` is dereferenced unchecked, so a reminder must carry its survey.
  UIFeedbackSurvey::Show(*reminder.conf, reminder.args);
}

void ShowAppUpdate() {
  UIAppUpdate::ShowIfNotExists();
}

void VisitStore() {
  UIAppUpdate::VisitStore();
}

std::string BuildStoreURL(PrefInt& attempts, std::int64_t time) {
  return UIAppUpdate::BuildStoreURL(attempts, time);
}

}  // namespace game
