/*
 * The address of a survey is put together from its configured form and what is known of the
 * player. The form is picked by id and language, each argument is translated into the field and
 * value that the form expects, and the result goes to the browser.
 */
#include "services/surveys/feedback_survey.h"

#include <algorithm>

#include "core/text/url.h"
#include "records/settings/surveys.h"
#include "save/configs.h"
#include "services/browser.h"

namespace game {

void FeedbackSurveyGoogleForms::StartSurvey(const std::string& survey_id, const FeedbackSurveyArgs& args) {
  Browser::Open(BuildSurveyURL(survey_id, args));
}

std::string FeedbackSurveyGoogleForms::BuildSurveyURL(const std::string& survey_id,
                                                      const FeedbackSurveyArgs& args) const {
  const ConfGoogleFormsSurvey* const form = FindForm(survey_id);
  if (!form || !Browser::IsWebAddress(form->base_url)) return {};

  QueryPairs answers;
  for (const auto& [kind, value] : args) {
    const auto arg = std::ranges::find(form->args, kind, &ConfGoogleFormsSurveyArg::arg);
    // An argument that the form does not list is left out.
    if (arg == form->args.end()) continue;
    // Several arguments may fill the same field. The last one wins, but the field keeps its first
    // place.
    auto answer = std::ranges::find(answers, arg->gf_id, &QueryPairs::value_type::first);
    if (answer == answers.end()) answer = answers.emplace(answer, arg->gf_id, "");
    answer->second = ResolveValue(*arg, value);
  }
  QueryPairs query = ParseQueryString(form->base_url);
  query.insert(query.end(), answers.begin(), answers.end());
  return ReplaceURIQueryString(form->base_url, query);
}

const ConfGoogleFormsSurvey* FeedbackSurveyGoogleForms::FindForm(const std::string& survey_id) const {
  const auto* const spec = configs.FindByStrID<ConfGoogleFormsSurveySpec>(survey_id);
  if (!spec) return nullptr;
  // A form for the current language replaces the default one as a whole, arguments included.
  const auto own = std::ranges::find(spec->lang_overrides, get_language(), &ConfGoogleFormsSurveyForLang::lang);
  return own == spec->lang_overrides.end() ? &spec->default_survey : &own->survey;
}

std::string FeedbackSurveyGoogleForms::ResolveValue(const ConfGoogleFormsSurveyArg& arg, std::int64_t value) {
  // Both ends belong to a range, and the first match wins: with 1 to 5 before 5 to 9, the value 5
  // takes the first. A value in no range, such as 12, is sent as "12".
  for (const ConfGoogleFormsNamedRange& range : arg.values_mapping)
    if (range.min <= value && value <= range.max) return range.gf_val;
  return std::to_string(value);
}

}  // namespace game
