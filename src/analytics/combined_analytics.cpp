/*
 * Passes events and user properties on to a list of reporters, some owned and some borrowed. Each
 * event is preceded by a refresh of the acquisition, player and test properties, which reach the
 * same reporters through SetCustomUserProperty. Tests are told again only when they differ from
 * told_tests, the copy of what was last told; the other two groups are refreshed with every event.
 */
#include "analytics/combined_analytics.h"

#include <iterator>

#include "analytics/ab_testing.h"
#include "analytics/analytics_extensions.h"
#include "analytics/channels/user_acquisition.h"
#include "analytics/stats_util.h"
#include "assets/bundles/asset_bundle_atlas_compression.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/device/device_facts.h"
#include "core/log.h"
#include "core/text/text.h"

namespace game {
namespace {

std::string TestNameForProperties(std::string name) {
  // The parts must go before the slashes are replaced, or "ab_tests/" would no longer be found:
  // "@ab_tests/shop/price" becomes "shop_price".
  for (const char* part : {"@", "marketing/", "ab_tests/", "offer/switcher/"}) name = ReplaceAll(name, part, "");
  return ReplaceAll(name, "/", "_");
}

}  // namespace

void CombinedAnalytics::AddReporter(std::unique_ptr<AnalyticsReporter> owned) {
  // The list of reporters gets a bare pointer, which stays good when either vector grows, because
  // owned_reporters holds the object by pointer too.
  AddReporter(*owned_reporters.emplace_back(std::move(owned)));
}

void CombinedAnalytics::ReportEvent(AnalyticsEvent& event) {
  if (Settings::ENABLE_STATS_LOGS) Log::InfoSafe("AEvt " + std::to_string(event.CLASS_ID()));
  // Properties go first, so that a channel has the current values when the event arrives.
  RefreshAcquisitionProperties();
  RefreshUserProperties(event);
  RefreshABTestProperties();
  for (AnalyticsReporter* reporter : reporters) reporter->ReportEvent(event);
}

void CombinedAnalytics::SetCustomUserProperty(std::string_view key, const PropertyValue& value) {
  for (AnalyticsReporter* reporter : reporters) reporter->SetCustomUserProperty(key, value);
}

void CombinedAnalytics::RefreshAcquisitionProperties() {
  if (const auto cohort = StatsUtil::GetUserAcquisitionCohort(); !UserAcquisitionUtils::IsUnknown(cohort))
    SetCustomUserProperty(PROP_KEY_UA_COHORT, StatsName(cohort));
  if (const auto kind = StatsUtil::GetUserAcquisitionKind(); kind != EnumUserAcquisitionKind::Unknown)
    SetCustomUserProperty(PROP_KEY_UA_KIND, StatsName(kind));
  if (const std::string campaign = StatsUtil::GetUserAcquisitionCampaign(); !campaign.empty())
    SetCustomUserProperty(PROP_KEY_UA_CAMPAIGN, campaign);
}

void CombinedAnalytics::RefreshUserProperties(const AnalyticsEvent& event) {
  // An empty country is not sent, so it cannot replace one told before.
  if (const std::string country = StatsUtil::GetCountryCode(); !country.empty())
    SetCustomUserProperty("Country", country);
  SetCustomUserProperty("QA_Role", StatsName(StatsUtil::GetQARole()));
  // The cast drops the fraction: 4.99 is told as 4.
  SetCustomUserProperty("LTV", std::int32_t(event.ltv_usd));
  SetCustomUserProperty("DaySincePayment", event.day_since_payment);
  SetCustomUserProperty("M3LevelsComplete", event.m3_levels_complete);
  SetCustomUserProperty("DLC_Compress", AssetBundleAtlasCompression::GetCompressionForDevice());
  SetCustomUserProperty("DLC_CompressIsFallback", AssetBundleAtlasCompression::IsUsingFallbackCompression() ? 1 : 0);
  SetCustomUserProperty("Platform", std::int32_t(Platform::Get()));
  SetCustomUserProperty("M3Audience", StatsUtil::GetM3ABTestAudienceTag());
  SetCustomUserProperty("InClub", StatsUtil::PlayerInClub());
  SetCustomUserProperty("DeviceRAM", DeviceFacts::SystemMemoryMb());
}

void CombinedAnalytics::RefreshABTestProperties() {
  // The null check has to come first, since KnowAllTests uses ab_testing without one.
  if (!ab_testing || KnowAllTests()) return;
  std::vector<DataABTest> tests;
  for (std::int32_t i = 0; i < ab_testing->TestsCount(); ++i) tests.push_back(ab_testing->GetDataAt(i));
  for (const DataABTest& test : tests) {
    if (!ABTesting::IsInForce(test)) continue;
    const std::string name = TestNameForProperties(test.strid);
    // The limit of 64 includes the prefix, whose eight characters leave 56 for the name of the
    // test.
    SetCustomUserProperty(Truncate("AB_TEST_" + name, 64), "group_" + ABTesting::GetGroupLetter(test.group_index));
    if (!test.cohort_label.empty()) SetCustomUserProperty(Truncate("AB_COHORT_" + name, 64), test.cohort_label);
  }
  // Tests that are not in force are remembered too, so that a later change of their status is
  // noticed.
  told_tests = std::move(tests);
}

bool CombinedAnalytics::KnowAllTests() const {
  // With equal counts the loop can compare by position. One changed group_index is enough to have
  // all tests in force told again.
  if (std::ssize(told_tests) != ab_testing->TestsCount()) return false;
  for (std::int32_t i = 0; const DataABTest& told : told_tests) {
    const DataABTest& test = ab_testing->GetDataAt(i++);
    if (test.id != told.id || test.group_index != told.group_index || test.status != told.status ||
        test.cohort_label != told.cohort_label)
      return false;
  }
  return true;
}

}  // namespace game
