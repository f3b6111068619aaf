/*
 * Checks the settings that belong to no single feature, such as limits, tests, legal texts, asset
 * bundles, clubs and surveys. CheckSettings goes through the records by kind, and hands the longer
 * rules to functions of their own while it keeps the short ones in place. Most rules need just the
 * one record, but CheckBundles has to read all rules for bundles before it can judge who asks for
 * them.
 */
#include "records/clubs/settings.h"

#include <algorithm>
#include <set>
#include <string>
#include <string_view>

#include "records/analytics/ab_tests.h"
#include "records/content/bundles.h"
#include "records/offers/base.h"
#include "records/progression/stock_enums.h"
#include "records/progression/stories.h"
#include "records/settings/haptics.h"
#include "records/settings/local_time_range.h"
#include "records/settings/services.h"
#include "records/settings/surveys.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

// The groups of a test are letters, and the game counts them from A on.
void CheckTest(const ConfABTest& test, const Refuse& refuse) {
  std::string letters = test.grouping_pattern;
  // Sorting comes first because unique drops only repeats that stand side by side. "BABA" becomes
  // "AABB" and then "AB".
  std::ranges::sort(letters);
  letters.erase(std::ranges::unique(letters).begin(), letters.end());
  // Without gaps the letters are the beginning of the alphabet: "ABC" passes, while "AC" is
  // refused for lack of B. An empty pattern passes, and any character other than a capital letter
  // is refused.
  if (!std::string_view("ABCDEFGHIJKLMNOPQRSTUVWXYZ").starts_with(letters))
    refuse(test, "has a grouping_pattern that leaves out letters");
}

// The player would read "{0}" in place of a link.
void CheckTerms(const ConfGDPRSettings& record, const Refuse& refuse) {
  const auto check = [&](const std::string& text, const std::vector<std::string>& links, const std::string& list) {
    // Placeholders count from 0, so the number of links is also the first number that has none.
    // With two links, "{0}" and "{1}" are filled, and a "{2}" in the text is refused.
    if (text.find("{" + std::to_string(links.size()) + "}") != text.npos) refuse(record, "needs more " + list);
  };
  check(record._newbies_text, record.newbies_links, "newbies_links");
  check(record._oldies_text, record.oldies_links, "oldies_links");
}

// The windows of the clubs show all of these with a coin.
void CheckClubs(const ConfClubs& clubs, Configs& content, const Refuse& refuse) {
  const auto check = [&](const std::string& name, const ItemAmount& item) {
    // An id of 0 means that nothing is set, and passes.
    if (item.proto_id != 0 && item.proto_id != std::uint32_t(EnumStock::MONEY))
      refuse(clubs, "has a " + name + " of " + content.StrID(item.proto_id) + ", and it can only be coins");
  };
  check("creation_price", clubs.creation_price);
  check("first_time_join_reward", clubs.first_time_join_reward);
  check("help_reward", clubs.help_reward);
}

void CheckBundles(Configs& content, const Refuse& refuse) {
  // The names have to be complete before the first check, or a bundle whose rule comes later would
  // be refused.
  std::set<std::string> known;
  content.Foreach<ConfAssetBundles>([&known](const ConfAssetBundles& record) {
    for (const ConfAssetBundleRule& rule : record.bundle_rules) known.insert(rule.asset_bundle);
  });
  const auto check = [&](const ConfBase& record, const std::vector<std::string>& names) {
    for (const std::string& name : names)
      if (!known.contains(name)) refuse(record, "needs the bundle " + name + ", for which there is no rule");
  };
  // Offers can name bundles as well as the hotfix record can, so both are held against the same
  // set.
  content.Foreach<ConfSpecialOffer>([&](const ConfSpecialOffer& offer) { check(offer, offer.require_bundles); });
  content.Foreach<ConfDLCHotfix>([&](const ConfDLCHotfix& record) {
    check(record, record.require_for_everyone);
    check(record, record.require_for_any_side_activity);
    for (const ConfDLCHotfixForEntity& more : record.require_for_particular_activity) check(record, more.dlc_bundles);
  });
}

}  // namespace

void CheckSettings(Configs& content, const Refuse& refuse) {
  content.Foreach<ConfLimits>(
      [&](const ConfLimits& record) { RequireAll(record, record.items, &ConfLimit::id, refuse); });
  content.Foreach<ConfQuestTaskActions>([&](const ConfQuestTaskActions& record) {
    RequireAll(record, record.actions, &ConfQuestTaskActionDecl::kind, refuse);
  });
  CheckBundles(content, refuse);
  content.Foreach<ConfABTest>([&](const ConfABTest& test) { CheckTest(test, refuse); });
  content.Foreach<ConfGDPRSettings>([&](const ConfGDPRSettings& record) { CheckTerms(record, refuse); });
  content.Foreach<ConfNotifications>([&](const ConfNotifications& record) {
    // The range must begin before it ends. One with equal ends has no hour in it and is refused.
    if (Since(record.allowed_hours) >= Until(record.allowed_hours)) refuse(record, "needs allowed_hours");
  });
  content.Foreach<ConfClubs>([&](const ConfClubs& clubs) { CheckClubs(clubs, content, refuse); });
  content.Foreach<ConfHaptics>([&](const ConfHaptics& record) {
    // The stock is needed only once a version is set, so an empty record passes.
    if (!record.version.empty() && record.tutorial_stock == 0) refuse(record, "needs tutorial_stock");
  });
  content.Foreach<ConfFeedbackSurveyGvnt>([&](const ConfFeedbackSurveyGvnt& survey) {
    // Equal times pass.
    if (survey.min_time_after_finish > survey.max_time_after_finish)
      refuse(survey, "has min_time_after_finish above max_time_after_finish");
  });
}

}  // namespace game
