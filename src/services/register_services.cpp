/*
 * Each window class is tied here to its prefab and its options, which has to happen before a
 * window of that class can be looked up or opened.
 */
#include "services/register_services.h"

#include "engine/scene/component_class.h"
#include "services/announcements/ui_announcements.h"
#include "services/engine_user_reporting.h"
#include "services/surveys/ui_feedback_survey.h"
#include "services/ui_app_update.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterServices() {
  ComponentClass::Register<UserReportingScript>();
  // Only this window turns the tint off; the others leave it at its default.
  WindowClass::Register<EngineUserReportingWrapper>({.prefab = "ui/misc/UserReportingPrefab", .has_tint = false});
  // The three announcements share one prefab, so a change to it shows in all of them.
  WindowClass::Register<UIAnnouncementAboutStoryLock>({.prefab = "ui/generic_announcement"});
  WindowClass::Register<UIAnnouncementWithStartDate>({.prefab = "ui/generic_announcement"});
  WindowClass::Register<UIAnnouncementWithTimer>({.prefab = "ui/generic_announcement"});
  WindowClass::Register<UIAppUpdate>({.prefab = "ui/update_screen", .sorting_layer = "System"});
  WindowClass::Register<UIFeedbackSurvey>({.prefab = "ui/interview"});
  NeedsOpener::Add<UIAnnouncementWithTimer, UIFeedbackSurvey>();
}

}  // namespace game
