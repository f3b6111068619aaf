// A survey is a form on the web. The game opens it in the browser, with some of its answers filled in.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>
#include <vector>

#include "records/progression/rewards_enums.h"
#include "records/settings/surveys_enums.h"

namespace game {

class Configs;
struct ConfGoogleFormsSurvey;
struct ConfGoogleFormsSurveyArg;

// FeedbackSurveyArgs is what the form is told of the player, in the order in which it came.
using FeedbackSurveyArgs = std::vector<std::pair<EnumFeedbackSurveyArg, std::int64_t>>;

class IFeedbackSurvey {
 public:
  virtual ~IFeedbackSurvey() = default;
  virtual void StartSurvey(const std::string& survey_id, const FeedbackSurveyArgs& args) = 0;
};

class FeedbackSurveyGoogleForms final : public IFeedbackSurvey {
 public:
  FeedbackSurveyGoogleForms(Configs& configs, std::function<EnumLanguage()> get_language)
      : configs(configs), get_language(std::move(get_language)) {}

  void StartSurvey(const std::string& survey_id, const FeedbackSurveyArgs& args) override;
  // BuildSurveyURL gives an empty text for a form that is not there, or whose address is none of the web.
  std::string BuildSurveyURL(const std::string& survey_id, const FeedbackSurveyArgs& args) const;

 private:
  const ConfGoogleFormsSurvey* FindForm(const std::string& survey_id) const;
  static std::string ResolveValue(const ConfGoogleFormsSurveyArg& arg, std::int64_t value);

  Configs& configs;
  const std::function<EnumLanguage()> get_language;
};

}  // namespace game
