/*
 * Picks the payment service for a device from an ordered list of options. GetAPIToUse walks the
 * list and takes the first option for which WhyRejected has no objection, logging the reason for
 * each one it passes over. If none fits, it falls back to PKIT.
 */
#include "shop/billing/stores/api_selector.h"

#include <algorithm>

#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"
#include "common/platform.h"
#include "core/text/format.h"
#include "core/text/text.h"
#include "shop/billing/billing.h"

namespace game {

BillingAPISelectorInfo BillingAPISelectorInfo::OfThisDevice() {
  return {Platform::Get(), StatsUtil::GetQARole(), Platform::IsAdHocBuild()};
}

// The order of the options is their priority, so a general option placed before a narrower one for
// the same platform hides it.
BillingAPIInfo BillingAPISelectorConfigBased::GetAPIToUse() const {
  // Country codes are compared exactly, so the configured ones must be in capitals too.
  const std::string country = InCapitals(geo.GetUserCountry());
  const std::string platform = StatsName(info.platform), role = StatsName(info.qa_role);
  Billing::logger->Debug(Format("[Billing] API Selector has {0} options", {conf.platforms.size()}));
  for (std::size_t index = 0; index < conf.platforms.size(); ++index) {
    if (const std::string why = WhyRejected(index, country); !why.empty()) {
      Billing::logger->Debug(why);
      continue;
    }
    const ConfBillingAPIPlatform& option = conf.platforms[index];
    Billing::logger->Debug(Format(
        "[Billing] API Selector using option {0} ({1}) for platform {2}, QA Role '{3}' & country '{4}' (Ad Hoc: {5})",
        {index, StatsName(option.api), platform, role, country, info.is_ad_hoc_build}));
    // `extra` points into the configuration, which must outlive the result. Only the first of the
    // extras is used, and an option without them gives null.
    return {option.api, option.extras.empty() ? nullptr : option.extras.front().as<ConfBillingAPIExtra>()};
  }
  Billing::logger->Debug(Format(
      "[Billing] API Selector using default option ({0}) for platform {1}, QA Role '{2}' & country '{3}' (Ad Hoc: {4})",
      {StatsName(EnumBillingAPI::PKIT), platform, role, country, info.is_ad_hoc_build}));
  return {EnumBillingAPI::PKIT};
}

// The tests run in a fixed order and the first that fails supplies the reason; an empty string
// means that the option fits, so a rejection must always return some text.
std::string BillingAPISelectorConfigBased::WhyRejected(std::size_t index, const std::string& country) const {
  const ConfBillingAPIPlatform& option = conf.platforms[index];
  if (option.platform != info.platform)
    return Format("[Billing] API Selector option {0} rejected - runtime platform {1} != {2}",
                  {index, StatsName(info.platform), StatsName(option.platform)});
  if (option.only_for_qa && info.qa_role != EnumQAUserRole::QATester)
    return Format("[Billing] API Selector option {0} rejected - QA role '{1}' is not a tester",
                  {index, StatsName(info.qa_role)});
  if (option.only_for_adhoc_distribution && !info.is_ad_hoc_build)
    return Format("[Billing] API Selector option {0} rejected - is not an Ad Hoc distribution", {index});
  // An empty list sets no limit on countries.
  if (option.only_for_countries.empty() || std::ranges::count(option.only_for_countries, country) > 0) return {};
  std::string countries;
  // The separator goes before each code but the first: "US" and "CA" become "US, CA".
  for (const std::string& code : option.only_for_countries) countries += (countries.empty() ? "" : ", ") + code;
  return Format("[Billing] API Selector option {0} rejected - user's country '{1}' not in list: [{2}]",
                {index, country, countries});
}

}  // namespace game
