// Other features open these windows of announcements, surveys and updates.
#pragma once

#include <cstdint>
#include <string>

#include "core/pref.h"
#include "services/announcements/announcement.h"
#include "services/surveys/survey.h"

namespace game {

// ShowStoryLock tells what the story still holds back. With `check_ui_attention` it waits for a quiet moment that it
// can pay for.
void ShowStoryLock(Announcement announcement, std::uint32_t timer_end_stamp, bool check_ui_attention);

void InviteToSurvey(const SurveyReminder& reminder);

void ShowAppUpdate();  // unless it is there
void VisitStore();
std::string BuildStoreURL(PrefInt& attempts, std::int64_t time);  // empty without a store

}  // namespace game
