/*
 * Decides whether one configured survey may invite the player now. A check asks the limits first
 * and then the condition of the concrete survey; only when both agree does it count the invitation
 * and hand out a reminder, while a refusal leaves a status and a remark. The kinds made here ask
 * about an ended event or follow a script, and other features add theirs through the context.
 * Completion is kept as a limit too, so it outlasts the survey object.
 */
#include "services/surveys/survey.h"

#include <algorithm>

#include "analytics/stats_util.h"
#include "core/coding/crc32.h"
#include "events/gvnt_hub.h"
#include "records/settings/surveys.h"
#include "script/runtime/conditions.h"
#include "services/surveys/survey_limits.h"
#include "shop/offers.h"

namespace game {
namespace {

// SurveyGvnt asks about a live event that has ended.
class SurveyGvnt final : public Survey {
 public:
  SurveyGvnt(const ConfFeedbackSurveyGvnt& conf, const SurveyContext& context) : Survey(conf, context), own(conf) {}

 private:
  bool CheckCondition(FeedbackSurveyArgs& args) override {
    const GvntBase* const gvnt = context.gvnt_hub.FindAvailable(own.gvnt_type);
    if (!gvnt) return Refuse("GVNT not found");
    if (!GvntExtensions::IsFinished(*gvnt)) return Refuse("GVNT not yet finished");
    if (!CheckTimeSinceFinish(gvnt->info.frtime, own.min_time_after_finish, own.max_time_after_finish)) return false;

    // The event's end may have taken the currency that its progress counts.
    const std::int64_t count = std::max(gvnt->progress().GetCurrentProgress(), gvnt->progress().rewards_claimed);
    // Nobody can make progress in a finished event, so the survey is closed for good: from the
    // next check on, CheckLimits stops at `complete` and this condition isn't asked again.
    if (count < 1) {
      MarkComplete();
      return Refuse("GVNT progress too low");
    }
    // This refusal completes nothing, so the survey can still come up later within its time
    // window.
    if (MayBeProlonged(*gvnt)) return Refuse("Blocked by prolong offer");
    args = {{EnumFeedbackSurveyArg::GvntRewardsCollected, count}};
    return true;
  }

  static bool MayBeProlonged(const GvntBase& gvnt) {
    const auto* const with_offer = dynamic_cast<const IGvntWithSpecialOffer*>(&gvnt);
    // Events of a type without special offers fail the cast and count as not prolongable.
    const SpecialOffer* const offer = with_offer ? with_offer->GetProlongSpecialOffer() : nullptr;
    return offer && offer->CanBeStarted() && offer->state != EnumSpecialOfferState::FinishedPurchased &&
           offer->state != EnumSpecialOfferState::FinishedIgnored;
  }

  const ConfFeedbackSurveyGvnt& own;
};

// SurveyGeneralPurpose asks about whatever a script decides.
class SurveyGeneralPurpose final : public Survey {
 public:
  SurveyGeneralPurpose(const ConfFeedbackSurveyGeneralPurpose& conf, const SurveyContext& context)
      : Survey(conf, context), own(conf) {
    // The base has already made the usual capping. LimitRemote copies that entry's id, so
    // invitations are still counted in the same place, and the stricter of the two maximums
    // applies.
    if (!conf.remote_limit_var.empty())
      capping = std::make_unique<LimitRemote>(*MakeLimit(EnumLimit::feedback_survey_capping), context.GetRemoteSwitch,
                                              conf.remote_limit_var);
    pacing = std::make_unique<LimitOnceEachSession>();
  }

 private:
  bool CheckCondition(FeedbackSurveyArgs&) override { return CheckVEXACondition(own.condition); }

  const ConfFeedbackSurveyGeneralPurpose& own;
};

}  // namespace

std::unique_ptr<Survey> Survey::Create(const ConfFeedbackSurvey& conf, const SurveyContext& context) {
  if (const auto* gvnt = dynamic_cast<const ConfFeedbackSurveyGvnt*>(&conf))
    return std::make_unique<SurveyGvnt>(*gvnt, context);
  if (const auto* general = dynamic_cast<const ConfFeedbackSurveyGeneralPurpose*>(&conf))
    return std::make_unique<SurveyGeneralPurpose>(*general, context);
  for (const SurveyContext::Maker& make : context.of_features)
    if (auto survey = make(conf, context)) return survey;
  return nullptr;
}

// `limit_arg` is declared before the limits, so it is ready when MakeLimit reads it. Records with
// the same `survey_id` share their counts.
Survey::Survey(const ConfFeedbackSurvey& conf, const SurveyContext& context)
    : conf(conf),
      context(context),
      limit_arg(Crc32::Compute(conf.survey_id)),
      capping(MakeLimit(EnumLimit::feedback_survey_capping)),
      pacing(MakeLimit(EnumLimit::feedback_survey_pacing)),
      complete(MakeLimit(EnumLimit::feedback_survey_complete)) {}

// The header only declares ILimit, and deleting the limits needs the full type.
Survey::~Survey() = default;

std::unique_ptr<LimitClassic> Survey::MakeLimit(EnumLimit kind) const {
  return std::make_unique<LimitClassic>(context.limits, LimitId(kind, limit_arg), context.GetTimeStamp);
}

std::optional<SurveyReminder> Survey::Check() {
  if (!CheckLimits()) return std::nullopt;
  FeedbackSurveyArgs args;
  if (!CheckCondition(args)) {
    last_known_status = EnumFeedbackSurveyStatus::ConditionNotMet;
    return std::nullopt;
  }
  // The invitation is counted when it is handed out, whether or not a window is then shown.
  capping->Inc();
  pacing->Inc();
  last_known_status = EnumFeedbackSurveyStatus::InProgress;
  // The player's id goes last, so an argument that the condition gave stays in front.
  args.emplace_back(EnumFeedbackSurveyArg::PlayerID, StatsUtil::GetInGamePlayerId());
  return SurveyReminder{&conf, std::move(args), GetPromptText(), GetUIPrefab()};
}

bool Survey::CheckLimits() {
  using enum EnumFeedbackSurveyStatus;
  const auto stop = [this](EnumFeedbackSurveyStatus status, const char* remark) {
    last_known_status = status;
    return Refuse(remark);
  };
  if (complete->IsReached()) return stop(Complete, "Survey btn clicked");
  // This must come before the next test: a maximum of 0 also counts as reached, and would be
  // reported as used-up attempts.
  if (capping->GetMaxValue() < 1) return stop(Disabled, "Survey disabled (attempts limit <= 0)");
  if (capping->IsReached()) return stop(LimitReachedCapping, "Attempts limit reached");
  if (pacing->IsReached()) return stop(LimitReachedPacing, "Reminder on cooldown");
  return true;
}

bool Survey::CheckTimeSinceFinish(std::uint32_t finish_stamp, std::uint32_t min_time, std::uint32_t max_time) {
  // Both bounds are inclusive: with a finish at 1000, a minimum of 100 and a maximum of 200, the
  // stamps 1100 to 1200 pass. A finish in the future wraps to a huge number.
  const std::uint32_t elapsed = context.GetTimeStamp() - finish_stamp;
  if (elapsed < min_time) return Refuse("Too little time since finish");
  if (elapsed > max_time) return Refuse("Too much time since finish");
  return true;
}

void Survey::MarkComplete() {
  if (!complete->IsReached()) complete->Inc();
}

void Survey::UpdateRemark(const std::string& remark) {
  if (!remark.empty()) last_known_remark = remark;
}

bool Survey::Refuse(const std::string& remark) {
  UpdateRemark(remark);
  return false;
}

std::string Survey::GetPromptText() const {
  return conf.prompt();
}

}  // namespace game
