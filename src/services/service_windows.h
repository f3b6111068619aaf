// The windows of announcements, surveys and updates that other features open.
#pragma once

#include <cstdint>
#include <string>

#include "core/pref.h"
#include "services/announcements/announcement.h"
#include "services/surveys/survey.h"

namespace game {

// What the story still holds back. With the check it waits for a quiet moment that it can pay for.
void ShowStoryLock(Announcement announcement, std::uint32_t timer_end_stamp, bool check_ui_attention);

void InviteToSurvey(const SurveyReminder& reminder);

void ShowAppUpdate();  // unless it is there
void VisitStore();
std::string BuildStoreURL(PrefInt& attempts, std::int64_t time);  // empty without a store

}  // namespace game
