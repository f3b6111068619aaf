/*
 * Opens the invitation window and acts on its buttons. Show hands the survey to a window that is
 * created later, Start fills in the texts and reports that the window was seen, and the green
 * button completes the survey and opens its form.
 */
#include "services/surveys/ui_feedback_survey.h"

#include "common/g.h"
#include "common/l.h"
#include "records/settings/surveys.h"
#include "services/surveys/feedback_survey_scheduler.h"
#include "ui/ui.h"

namespace game {

void UIFeedbackSurvey::Show(const SurveyReminder& reminder) {
  Show(*reminder.conf, reminder.args, reminder.prompt, reminder.ui_prefab);
}

void UIFeedbackSurvey::Show(const ConfFeedbackSurvey& conf, FeedbackSurveyArgs args,
                            std::optional<std::string> explicit_prompt, std::string ui_prefab) {
  // The window opens after Show has returned, so the arguments and the prompt are kept by value.
  // The record is only referred to and must outlive the window.
  const auto init = [&conf, args = std::move(args), prompt = std::move(explicit_prompt)](UIFeedbackSurvey& window) {
    window.conf = &conf;
    window.args = args;
    window.explicit_prompt = prompt;
  };
  UI::OpenAsync<UIFeedbackSurvey>({.init = init, .prefab = std::move(ui_prefab)}).Forget();
}

void UIFeedbackSurvey::Start() {
  const std::string panel = "interview_pivot/interview_anim/", plate = panel + "top_message_container/plate/";
  Part(panel + "title/text").Write(L::T("Опрос"));
  Part(panel + "close_btn").OnPress([this] { CloseSelf(); });
  // Only a missing prompt falls back to the record's; an empty one is shown as it is.
  Part(plate + "text_01").Write(explicit_prompt.value_or(conf->prompt()));
  Part(plate + "text_02").Write(L::T("За участие ты получишь награду в игре в течение недели."));
  Part(panel + "message_text").Write(L::T("Опрос займет не более 3 минут и откроется в браузере."));
  Part(panel + "green_btn/image/text").Write(L::T("Участвовать"));
  Part(panel + "green_btn").OnPress([this] { StartSurvey(); });
  FeedbackSurveyScheduler::ReportInteraction(conf->id, EnumFeedbackSurveyInteraction::Impression);
}

void UIFeedbackSurvey::StartSurvey() {
  // Pressing the button is what completes the survey; closing the window leaves it open for
  // another invitation.
  G::self->survey_schedule->MarkComplete(*conf);
  G::self->survey->StartSurvey(conf->survey_id, args);
  CloseSelf();
  FeedbackSurveyScheduler::ReportInteraction(conf->id, EnumFeedbackSurveyInteraction::StartClick);
}

}  // namespace game
