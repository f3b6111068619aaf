#include "records/analytics/settings.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <set>
#include <string>
#include <string_view>

#include "records/analytics/ab_tests.h"
#include "records/content/bundles.h"
#include "records/offers/base.h"
#include "records/progression/stories.h"
#include "records/settings/haptics.h"
#include "records/settings/local_time_range.h"
#include "records/settings/surveys.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// The groups of a test are letters, and the game counts them from A on.
void CheckTest(const ConfABTest& test, const Refuse& refuse) {
  std::string letters = test.grouping_pattern;
  std::ranges::sort(letters);
  letters.erase(std::ranges::unique(letters).begin(), letters.end());
  if (!std::string_view("ABCDEFGHIJKLMNOPQRSTUVWXYZ").starts_with(letters))
    refuse(test, "leaves out letters in grouping_pattern");
}

class BundleNames {
 public:
  BundleNames(Configs& content, const Refuse& refuse) : refuse_(refuse) {
    content.Foreach<ConfAssetBundles>([this](const ConfAssetBundles& record) {
      for (const ConfAssetBundleRule& rule : record.bundle_rules) known_.insert(rule.asset_bundle);
    });
  }

  void Check(const ConfBase& record, const std::vector<std::string>& names) const {
    for (const std::string& name : names)
      if (!known_.contains(name)) refuse_(record, "needs the bundle " + name + ", for which there is no rule");
  }

 private:
  const Refuse& refuse_;
  std::set<std::string> known_;
};

void CheckNotifications(const ConfNotifications& record, const Refuse& refuse) {
  if (Since(record.allowed_hours) >= Until(record.allowed_hours)) refuse(record, "needs allowed_hours");
}

void CheckCohorts(const ConfAnalyticsUserSegmentation& record, const Refuse& refuse) {
  const auto most = [](const ConfAnalyticsUserCohort& cohort) { return cohort.up_to < 0 ? HUGE_VAL : cohort.up_to; };
  for (const ConfAnalyticsUserSegment& segment : record.segments)
    if (std::ranges::adjacent_find(segment.cohorts, std::greater_equal(), most) != segment.cohorts.end())
      refuse(record, "has cohorts in disorder for " + ToKeyName(segment.criterion));
}

}  // namespace

void CheckSettings(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfLimits>(
      [&](const ConfLimits& record) { RequireAll(record, record.items, &ConfLimit::id, refuse); });
  content.Foreach<ConfQuestTaskActions>([&](const ConfQuestTaskActions& record) {
    RequireAll(record, record.actions, &ConfQuestTaskActionDecl::kind, refuse);
  });
  const BundleNames bundles(content, refuse);
  content.Foreach<ConfSpecialOffer>(
      [&](const ConfSpecialOffer& offer) { bundles.Check(offer, offer.require_bundles); });
  content.Foreach<ConfDLCHotfix>([&](const ConfDLCHotfix& record) {
    bundles.Check(record, record.require_for_everyone);
    bundles.Check(record, record.require_for_any_side_activity);
    for (const ConfDLCHotfixForEntity& more : record.require_for_particular_activity)
      bundles.Check(record, more.dlc_bundles);
  });
  content.Foreach<ConfABTest>([&](const ConfABTest& test) { CheckTest(test, refuse); });
  content.Foreach<ConfNotifications>([&](const ConfNotifications& record) { CheckNotifications(record, refuse); });
  content.Foreach<ConfAnalyticsUserSegmentation>(
      [&](const ConfAnalyticsUserSegmentation& record) { CheckCohorts(record, refuse); });
  content.Foreach<ConfHaptics>([&](const ConfHaptics& record) {
    if (!record.version.empty() && record.tutorial_stock == 0) refuse(record, "needs tutorial_stock");
  });
  content.Foreach<ConfFeedbackSurveyGvnt>([&](const ConfFeedbackSurveyGvnt& survey) {
    if (survey.min_time_after_finish > survey.max_time_after_finish)
      refuse(survey, "has min_time_after_finish above max_time_after_finish");
  });
}

}  // namespace game
