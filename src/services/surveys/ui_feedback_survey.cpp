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
  const auto init = [&conf, args = std::move(args), prompt = std::move(explicit_prompt)](UIFeedbackSurvey& window) {
    window.conf = &conf;
    window.args = args;
    window.explicit_prompt = prompt;
  };
  UI::OpenAsync<UIFeedbackSurvey>(init, nullptr, std::move(ui_prefab)).Forget();
}

void UIFeedbackSurvey::Start() {
  const std::string panel = "interview_pivot/interview_anim/", plate = panel + "top_message_container/plate/";
  ChildText(panel + "title/text", L::T("Опрос"));
  MakeButton(panel + "close_btn", [this] { CloseSelf(); });
  ChildText(plate + "text_01", explicit_prompt.value_or(conf->prompt()));
  ChildText(plate + "text_02", L::T("За участие ты получишь награду в игре в течение недели."));
  ChildText(panel + "message_text", L::T("Опрос займет не более 3 минут и откроется в браузере."));
  ChildText(panel + "green_btn/image/text", L::T("Участвовать"));
  MakeButton(panel + "green_btn", [this] { StartSurvey(); });
  FeedbackSurveyScheduler::ReportInteraction(conf->id, EnumFeedbackSurveyInteraction::Impression);
}

void UIFeedbackSurvey::StartSurvey() {
  G::self->survey_schedule->MarkComplete(*conf);
  G::self->survey->StartSurvey(conf->survey_id, args);
  CloseSelf();
  FeedbackSurveyScheduler::ReportInteraction(conf->id, EnumFeedbackSurveyInteraction::StartClick);
}

}  // namespace game
