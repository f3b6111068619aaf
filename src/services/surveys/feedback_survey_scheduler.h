// FeedbackSurveyScheduler tells the idle mode whether the player should be invited to a survey now, and keeps in the
// save what became of each.
#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "records/analytics/event_bases_enums.h"
#include "records/save/services.h"
#include "save/persistent.h"
#include "services/surveys/survey.h"

namespace game {

class FeedbackSurveyScheduler final : public IPersistent {
 public:
  using Reminder = SurveyReminder;

  FeedbackSurveyScheduler(Configs& configs, const SurveyContext& context);

  std::optional<Reminder> CheckSchedule();  // of the first survey that is due
  void MarkComplete(const ConfFeedbackSurvey& conf);
  void UpdateRemark(std::uint32_t conf_id, const std::string& remark);
  static void ReportInteraction(std::uint32_t conf_id, EnumFeedbackSurveyInteraction interaction);

  void Load(DataGame& state) override;
  void Save(DataGame& state) override;

 private:
  Survey* Find(std::uint32_t conf_id) const;

  std::vector<std::unique_ptr<Survey>> surveys;  // in the order of the configuration
  std::vector<DataFeedbackSurveyStatus> others;  // rows of surveys that are disabled or gone, kept as they were
};

}  // namespace game
