/*
 * The enabled surveys are created once from the configs and then asked in turn whether one is due.
 * The first that is becomes the reminder, and its suggestion is reported to the analytics. `Load`
 * and `Save` carry each survey's status and remark between the saved state and the surveys, which
 * are matched by the id of their config.
 */
#include "services/surveys/feedback_survey_scheduler.h"

#include "analytics/game_analytics.h"
#include "core/text/text.h"
#include "progression/record_names.h"
#include "records/analytics/app_events.h"
#include "records/save/state.h"
#include "records/settings/surveys.h"
#include "save/configs.h"

namespace game {
namespace {

constexpr std::size_t LONGEST_REPORTED_NAME = 64;
constexpr std::size_t LONGEST_SAVED_REMARK = 128;

}  // namespace

FeedbackSurveyScheduler::FeedbackSurveyScheduler(Configs& configs, const SurveyContext& context) {
  configs.Foreach<ConfFeedbackSurvey>([&](const ConfFeedbackSurvey& conf) {
    if (!conf.enabled) return;
    // `Create` may return null, and such a survey is left out.
    if (auto survey = Survey::Create(conf, context)) surveys.push_back(std::move(survey));
  });
}

std::optional<FeedbackSurveyScheduler::Reminder> FeedbackSurveyScheduler::CheckSchedule() {
  for (const auto& survey : surveys) {
    // Surveys behind the first due one are not checked in this call, so the order of the configs
    // decides between two that are due.
    std::optional<Reminder> reminder = survey->Check();
    if (!reminder) continue;
    ReportInteraction(survey->conf.id, EnumFeedbackSurveyInteraction::Suggestion);
    return reminder;
  }
  return std::nullopt;
}

void FeedbackSurveyScheduler::MarkComplete(const ConfFeedbackSurvey& conf) {
  // An id without a survey here, such as that of a disabled one, is ignored.
  if (Survey* survey = Find(conf.id)) survey->MarkComplete();
}

void FeedbackSurveyScheduler::UpdateRemark(std::uint32_t conf_id, const std::string& remark) {
  if (Survey* survey = Find(conf_id)) survey->UpdateRemark(remark);
}

void FeedbackSurveyScheduler::ReportInteraction(std::uint32_t conf_id, EnumFeedbackSurveyInteraction interaction) {
  auto event = GameAnalytics::MakeEvent<EventFeedbackSurveyInteraction>();
  event.survey_name = Truncate(ShortAlias(conf_id), LONGEST_REPORTED_NAME);
  event.interaction = interaction;
  GameAnalytics::Event(event);
}

void FeedbackSurveyScheduler::Load(DataGame& state) {
  // Without this, rows from an earlier load would be saved into the new state.
  others.clear();
  for (const DataFeedbackSurveyStatus& row : state.feedback_survey_status) {
    Survey* const survey = Find(row.proto_id);
    if (!survey) {
      // Rows of surveys that are not held now, for instance disabled ones, are kept as they are
      // for `Save`, so their progress is there if they return.
      others.push_back(row);
      continue;
    }
    survey->last_known_remark = row.last_known_remark;
    survey->last_known_status = row.last_known_status;
  }
}

void FeedbackSurveyScheduler::Save(DataGame& state) {
  // This replaces the whole list. `others` holds no row of a survey known here, so none of them
  // gets a second one below.
  state.feedback_survey_status = others;
  for (const auto& survey : surveys) {
    DataFeedbackSurveyStatus& row = state.feedback_survey_status.emplace_back();
    row.proto_id = survey->conf.id;
    row.last_known_status = survey->last_known_status;
    // Only the saved copy is cut; the remark in memory stays whole until the next load.
    row.last_known_remark = Truncate(survey->last_known_remark, LONGEST_SAVED_REMARK);
  }
}

Survey* FeedbackSurveyScheduler::Find(std::uint32_t conf_id) const {
  for (const auto& survey : surveys)
    if (survey->conf.id == conf_id) return survey.get();
  return nullptr;
}

}  // namespace game
