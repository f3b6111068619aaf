// UIFeedbackSurvey invites the player to a survey.
#pragma once

#include <optional>
#include <string>

#include "services/surveys/survey.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class UIFeedbackSurvey final : public UIWindowBase {
 public:
  static constexpr const char* NAME = "UIFeedbackSurvey";

  static void Show(const SurveyReminder& reminder);
  // `Show` takes the record's prompt if none is given, and the usual layout without a `ui_prefab`.
  static void Show(const ConfFeedbackSurvey& conf, FeedbackSurveyArgs args,
                   std::optional<std::string> explicit_prompt = {}, std::string ui_prefab = {});

  void Start() override;

 private:
  void StartSurvey();

  const ConfFeedbackSurvey* conf = nullptr;
  FeedbackSurveyArgs args;
  std::optional<std::string> explicit_prompt;
};

}  // namespace game
