/*
 * Finds out which campaign brought the player and stores the answer in the preferences.
 * UAInfoProvider polls its request while the stored cohort is UnknownPending. The AppsFlyer
 * request answers from a campaign name that its conversion callback has saved, or else passes the
 * question to the request it was given. An answer without a known cohort is classified by its
 * campaign name, and storing the cohort is what ends the polling.
 */
#include "analytics/channels/user_acquisition.h"

#include "analytics/channels/appsflyer_bridge.h"
#include "analytics/stats_util.h"
#include "core/text/text.h"
#include "engine/base/data.h"
#include "net/server_api.h"
#include "records/net/account_calls.h"

namespace game {
namespace {

using Cohort = EnumUserAcquisitionCohort;

constexpr const char* COHORT_KEY = "StatsUtil_UserAcquisitionCohort";
constexpr const char* KIND_KEY = "StatsUtil_UserAcquisitionKind";
constexpr const char* CAMPAIGN_KEY = "StatsUtil_UserAcquisitionCampaign";
constexpr const char* KNOWN_CAMPAIGN_KEY = "UAAttributionAppsFlyer_known_campaign";
constexpr std::size_t LONGEST_CAMPAIGN = 120;

// The first of these prefixes that a name has behind an underscore decides.
constexpr std::pair<const char*, Cohort> prefix_to_cohort_map[] = {
    {"MAI", Cohort::Installs_paid}, {"AEO", Cohort::Purchase_paid},        {"VALUE", Cohort::Value_paid},
    {"ROAS", Cohort::Value_paid},   {"FP", Cohort::Purchase_paid},         {"InAppPurch", Cohort::Purchase_paid},
    {"Value", Cohort::Value_paid},  {"Retention", Cohort::Retention_paid}, {"Ret", Cohort::Retention_paid},
};

}  // namespace

// The fixed names are tried before the prefixes, and a name that matches nothing counts as
// Other_paid, so the result is never an unknown cohort.
Cohort UserAcquisitionUtils::GetCohortByAdCampaign(std::string_view campaign) {
  if (campaign.empty() || campaign == "Organic" || campaign.starts_with("Organic: ") ||
      campaign.starts_with("Search: "))
    return Cohort::Organic;
  if (campaign == "AppsFlyer restricted" || campaign == "Appsflyer Restricted" ||
      campaign.starts_with("[AppsFyer Facebook] "))
    return Cohort::Other_paid;
  // The order of the table beats the order within the name: "Game_ROAS_MAI" is Installs_paid,
  // since MAI is tried first. Case counts, and the word may go on after the prefix, so
  // "Game_Retarget" is Retention_paid.
  for (const auto& [key, cohort] : prefix_to_cohort_map)
    if (campaign.find(std::string("_") + key) != campaign.npos) return cohort;
  return Cohort::Other_paid;
}

EnumUserAcquisitionKind UserAcquisitionUtils::GetGenericKind(Cohort cohort) {
  switch (cohort) {
    case Cohort::UnknownPending:
    case Cohort::UnknownMissing: return EnumUserAcquisitionKind::Unknown;
    case Cohort::Installs_paid:
    case Cohort::Purchase_paid:
    case Cohort::Value_paid:
    case Cohort::Retention_paid:
    case Cohort::Other_paid: return EnumUserAcquisitionKind::Paid;
    // Organic and any cohort not listed above end here, so a new paid cohort needs a case of its
    // own.
    default: return EnumUserAcquisitionKind::Organic;
  }
}

bool UserAcquisitionUtils::IsUnknown(Cohort cohort) {
  return cohort == Cohort::UnknownPending || cohort == Cohort::UnknownMissing;
}

Cohort UACohortInfo::GetCohort() {
  return Cohort(Preferences::Get().GetInt(COHORT_KEY));
}

void UACohortInfo::SetCohort(Cohort cohort) {
  Preferences::Get().SetInt(COHORT_KEY, std::int32_t(cohort));
}

EnumUserAcquisitionKind UACohortInfo::GetKind() {
  const auto kind = EnumUserAcquisitionKind(Preferences::Get().GetInt(KIND_KEY));
  return kind != EnumUserAcquisitionKind::Unknown ? kind : UserAcquisitionUtils::GetGenericKind(GetCohort());
}

void UACohortInfo::SetKind(EnumUserAcquisitionKind kind) {
  Preferences::Get().SetInt(KIND_KEY, std::int32_t(kind));
}

std::string UACohortInfo::GetCampaign() {
  // Cut here as well as in SetCampaign, so that the bound also holds for a longer text already
  // stored under this key.
  return Truncate(Preferences::Get().GetString(CAMPAIGN_KEY), LONGEST_CAMPAIGN);
}

void UACohortInfo::SetCampaign(std::string_view campaign) {
  Preferences::Get().SetString(CAMPAIGN_KEY, Truncate(campaign, LONGEST_CAMPAIGN));
}

Task<std::optional<UACampaign>> UAAttributionServerSide::RequestUACampaign() {
  RPC_GET_UA_ATTRIBUTION call;
  call.req.ads_id = StatsUtil::advertising_id.Get();
  const bool is_answered = co_await server_api.Call(call, 3);
  // No answer and a status other than OK look alike to the caller: the cohort stays pending and a
  // later tick asks again.
  if (!is_answered || call.rsp.status != EnumUserAcquisitionServerState::OK) co_return std::nullopt;
  co_return UACampaign{call.rsp.campaign_name, call.rsp.traffic_kind, call.rsp.traffic_cohort};
}

UAAttributionAppsFlyer::UAAttributionAppsFlyer(AppsFlyerBridge& bridge,
                                               std::unique_ptr<IUACampaignRequest> postback_attribution)
    : postback_attribution(std::move(postback_attribution)),
      conversion_data(bridge.OnConversionData.Subscribe(OnAppsFlyerConversionData)) {}

Task<std::optional<UACampaign>> UAAttributionAppsFlyer::RequestUACampaign() {
  const std::string af_campaign = Preferences::Get().GetString(KNOWN_CAMPAIGN_KEY);
  if (af_campaign.empty()) co_return co_await postback_attribution->RequestUACampaign();
  const Cohort cohort = UserAcquisitionUtils::GetCohortByAdCampaign(af_campaign);
  co_return UACampaign{af_campaign, UserAcquisitionUtils::GetGenericKind(cohort), cohort};
}

void UAAttributionAppsFlyer::OnAppsFlyerConversionData(const std::string& json) {
  try {
    const Data campaign = Data::Parse(json)["campaign"];
    // Without a usable name nothing is written, so one saved earlier stays in place.
    if (campaign.IsText() && !campaign.Text().empty())
      Preferences::Get().SetString(KNOWN_CAMPAIGN_KEY, campaign.Text());
  } catch (const Error&) {
    // The answer is no JSON: the servers are asked instead.
  }
}

void UAInfoProvider::Tick() {
  const bool is_due = polling_interval.Passed(GetTimeStamp());
  // A running poll is left to finish before another takes its place, so two answers never compete
  // to be stored.
  if (is_due && polling.IsDone() && UACohortInfo::GetCohort() == Cohort::UnknownPending) polling = Poll();
}

Task<void> UAInfoProvider::Poll() {
  if (const std::optional<UACampaign> campaign = co_await poller->RequestUACampaign()) OnCampaignPolled(*campaign);
}

void UAInfoProvider::OnCampaignPolled(const UACampaign& campaign) {
  const bool is_named = !UserAcquisitionUtils::IsUnknown(campaign.cohort);
  UACohortInfo::SetCampaign(campaign.name);
  // Classifying by name always gives a known cohort, so one answer ends the polling: an empty name
  // with UnknownPending is stored as Organic.
  UACohortInfo::SetCohort(is_named ? campaign.cohort : UserAcquisitionUtils::GetCohortByAdCampaign(campaign.name));
  // An unknown kind is not stored, so it cannot wipe out a known one; if none was set, GetKind
  // derives it from the cohort.
  if (campaign.kind != EnumUserAcquisitionKind::Unknown) UACohortInfo::SetKind(campaign.kind);
}

}  // namespace game
