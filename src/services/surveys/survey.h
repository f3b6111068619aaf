// Survey is one configured survey: it knows whether the player should be invited to it now, and why not.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "records/save/services_enums.h"
#include "records/shared/limits_enums.h"
#include "services/surveys/feedback_survey.h"

namespace game {

class GvntHub;
class ILimit;
class IRemoteSwitch;
class LimitClassic;
class Limits;
class Survey;
struct ConfFeedbackSurvey;

// SurveyContext is what surveys look at.
struct SurveyContext {
  using Maker = std::function<std::unique_ptr<Survey>(const ConfFeedbackSurvey&, const SurveyContext&)>;

  Limits& limits;
  GvntHub& gvnt_hub;
  std::vector<Maker> of_features;                         // each makes those of its own records, and none of others
  std::function<const IRemoteSwitch*()> GetRemoteSwitch;  // the loading replaces it
  std::function<std::uint32_t()> GetTimeStamp;
};

struct SurveyReminder {
  const ConfFeedbackSurvey* conf = nullptr;
  FeedbackSurveyArgs args;
  std::string prompt;
  std::string ui_prefab;  // empty: the usual layout
};

class Survey {
 public:
  // Create gives none for a record of a class that this client doesn't know.
  static std::unique_ptr<Survey> Create(const ConfFeedbackSurvey& conf, const SurveyContext& context);
  virtual ~Survey();

  std::optional<SurveyReminder> Check();  // one that is returned counts as an invitation
  void MarkComplete();
  void UpdateRemark(const std::string& remark);  // an empty one changes nothing

  const ConfFeedbackSurvey& conf;
  // The last known status and remark are for the support; they decide nothing.
  EnumFeedbackSurveyStatus last_known_status = EnumFeedbackSurveyStatus::NeverChecked;
  std::string last_known_remark;

 protected:
  Survey(const ConfFeedbackSurvey& conf, const SurveyContext& context);

  virtual bool CheckCondition(FeedbackSurveyArgs& args) = 0;
  virtual std::string GetUIPrefab() const { return {}; }
  virtual std::string GetPromptText() const;

  bool Refuse(const std::string& remark);  // answers false
  bool CheckTimeSinceFinish(std::uint32_t finish_stamp, std::uint32_t min_time, std::uint32_t max_time);
  std::unique_ptr<LimitClassic> MakeLimit(EnumLimit kind) const;

  const SurveyContext context;
  const std::uint32_t limit_arg;
  std::unique_ptr<ILimit> capping, pacing, complete;

 private:
  bool CheckLimits();
};

}  // namespace game
