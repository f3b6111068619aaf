/*
 * Adds visits to what the game's services show: announcements, an update, a survey, support and
 * the problem report. Each lead brings the player home, sets one service off and ends by awaiting
 * its window. What has to differ before the game starts, such as the date or the survey's switch,
 * is set on the entry that the add helper returns.
 */
#include "match3/flow/level_sequence_manager.h"
#include "records/events/base.h"
#include "records/settings/surveys.h"
#include "save/configs.h"
#include "services/announcements/ui_announcements.h"
#include "services/engine_user_reporting.h"
#include "services/surveys/ui_feedback_survey.h"
#include "services/tech_support.h"
#include "services/ui_app_update.h"
#include "testing/game/played_game.h"
#include "testing/game/test_links.h"
#include "testing/visits/visits.h"
#include "ui/dialogs/ui_message.h"
#include "world/quests/story_lock.h"

namespace game {
namespace {

// Both visits follow the same link and differ in the window they expect. The date set for the
// first one decides that the event already runs.
template <class Window>
void HearOfTheFair(PlayedGame& game) {
  game.ComeHome();
  FollowLink(LinkToAnnouncement("@announcements/summer_fair"));
  game.Await<Window>();
}

void MeetTheStoryLock(PlayedGame& game) {
  game.ComeHome();
  StoryLock<ConfGvntBase>(game.root().conf.Get(), &game.inventory()).TryShowStoryLockAnnouncement(0, game.DAY, false);
  game.Await<UIAnnouncementAboutStoryLock>();
}

void EnableTheSurvey(PlayedGame& game) {
  // Only leaves a function behind, which switches the survey on once it is handed the configs. A
  // missing survey is passed over.
  game.update = [](Configs& configs) {
    if (auto* const survey = configs.Find<ConfFeedbackSurveyGeneralPurpose>("@surveys/story")) survey->enabled = true;
  };
}

void BecomeDueForTheSurvey(PlayedGame& game) {
  game.ComeHome();
  game.root().m3_levels->GetMainSequence()->SetCurrentLevelIndex(43);
  game.Await<UIFeedbackSurvey>();
}

void AskForSupport(PlayedGame& game) {
  game.ComeHome();
  // The error has to be expected before the call that raises it.
  game.ExpectError("[TECH_SUPPORT_UPDATE]");
  game.root().tech_support->ShowHelpCenter(EnumTechSupportPlacement::Generic);
  game.Await<UIMessage>();
}

void ReportAProblem(PlayedGame& game) {
  game.ComeHome();
  game.ExpectError("Failed to fill M3 replay in user report");
  EngineUserReportingWrapper::ShowReportForm();
  game.Await<EngineUserReportingWrapper>();
}

}  // namespace

void AddServiceVisits(Visits& visits) {
  // The reference returned is good only until the next visit is added, as the list may move its
  // entries; use it within the same statement.
  const auto add = [&](const char* name, const char* about, int level, void (*lead)(PlayedGame&)) -> GameState& {
    visits.push_back({.name = name, .about = about, .level = level, .knows_everything = true, .lead = lead});
    return visits.back();
  };
  add("announcement", "a link tells of an event that runs", 5, HearOfTheFair<UIAnnouncementWithTimer>).date =
      4 * RunningGame::DAY;
  add("coming_soon", "a link tells of an event that begins later", 5, HearOfTheFair<UIAnnouncementWithStartDate>);
  add("story_lock", "an event that the story still holds back", 3, MeetTheStoryLock);
  add("update", "a newer version of the game is out", 5, [](PlayedGame& game) {
    game.ComeHome();
    UIAppUpdate::SuggestUpdateSoft().Forget();
    game.Await<UIAppUpdate>();
  });
  add("survey", "the invitation to a survey", 5, BecomeDueForTheSurvey).before_start = EnableTheSurvey;
  add("no_support", "help is asked for where there is no support", 5, AskForSupport);
  add("problem_report", "the form for a problem report", 5, ReportAProblem);
}

}  // namespace game
