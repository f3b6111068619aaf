#include "app/states/consent_tasks.h"

#include "account/consent/ui_idfa_tracking.h"
#include "analytics/game_analytics.h"
#include "analytics/lines/nstats_reporter.h"
#include "analytics/measurements/loading_time_measurement.h"
#include "analytics/stats_util.h"
#include "app/root.h"
#include "common/platform.h"
#include "core/log.h"
#include "records/settings/services.h"
#include "save/configs.h"
#include "save/settings_of.h"
#include "services/publisher/ccpa.h"
#include "services/publisher/pkit_bridge.h"
#include "shop/ads/offerwall/rewarded_offerwall_provider.h"
#include "shop/ads/rewarded_ads_provider.h"
#include "shop/ads/video/ad_quality_bridge.h"
#include "shop/offers.h"

namespace game {
namespace {

const char* NameOf(IDFATracking::Status status) {
  static constexpr const char* NAMES[] = {"NotDetermined", "Restricted", "Denied", "Authorized"};
  return NAMES[std::size_t(status)];
}

}  // namespace

void GameLoop::StateLoading::TaskRequestCOPPAConsent::Request() {
  using Self = TaskRequestCOPPAConsent;
  StatsUtil::SetScreen(EnumScreenFunnel::COPPAConsent);
  Root::Get().pkit->RequestCOPPAConsent(Calls(&Self::OnCOPPAConsentGranted), Calls(&Self::OnCOPPAConsentError));
}

void GameLoop::StateLoading::TaskRequestCOPPAConsent::OnCOPPAConsentError() {
  GameAnalytics::DiagnosticMessage("pkit_coppa_consent_error");
  Complete();
}

void GameLoop::StateLoading::TaskRequestGDPRConsent::Request() {
  using Self = TaskRequestGDPRConsent;
  StatsUtil::SetScreen(EnumScreenFunnel::SignUp);
  LoadingTimeMeasurement::ReportSinceGameStart(EnumGameLoadingInterval::TotalUntilGDPRScreen);
  Root::Get().pkit->RequestGDPRConsent(Calls(&Self::OnGDPRConsentGranted), Calls(&Self::OnGDPRConsentError));
}

void GameLoop::StateLoading::TaskRequestGDPRConsent::OnGDPRConsentGranted() {
  Root::Get().pkit->Init();
  Root::Get().ccpa->Init();
  Complete();
}

void GameLoop::StateLoading::TaskRequestGDPRConsent::OnGDPRConsentError() {
  GameAnalytics::DiagnosticMessage("pkit_gdpr_consent_error");
  Complete();
}

void GameLoop::StateLoading::TaskRequestTCFConsent::Request() {
  using Self = TaskRequestTCFConsent;
  if (Platform::InternetIsTurnedOff()) return OnReceiveConsentStatus();
  Root::Get().pkit->RequestTCFConsent(Calls(&Self::OnReceiveConsentStatus), Calls(&Self::OnError));
}

void GameLoop::StateLoading::TaskRequestTCFConsent::OnReceiveConsentStatus() {
  if (complete) return;
  Root& root = Root::Get();
  if (root.pkit->HasAcceptedAdvertisingTCF()) {
    root.offerwall_ads->Initialize(nullptr);
    root.rewarded_ads->Initialize(AdQualityBridge::Initialize,
                                  [](const std::string& segment, const std::string& old_segment, double revenue,
                                     bool up) { OnAdSegmentChanged(segment, old_segment, revenue, up).Forget(); });
  }
  if (!G::mock) root.FirebaseInit();
  root.game_start_time = G::GetTimeStamp();
  GameAnalytics::AppStart();
  Complete();
}

void GameLoop::StateLoading::TaskRequestTCFConsent::OnError(std::string message) {
  Log::Error(message);
  OnReceiveConsentStatus();
}

// The statistics know the player only after the loading.
Task<void> GameLoop::StateLoading::TaskRequestTCFConsent::OnAdSegmentChanged(std::string segment,
                                                                             std::string old_segment, double revenue,
                                                                             bool promotion_up) {
  co_await Until{[] {
    const GameMode mode = Root::Get().game_loop->current_mode();
    return mode != GameMode::Connecting && mode != GameMode::Loading;
  }};
  GameAnalytics::Event(GameAnalytics::MakeAdSegmentChangeEvent(segment, old_segment, revenue, promotion_up));
}

void GameLoop::StateLoading::TaskRequestIDFAConsent::Request() {
  StatsUtil::SetScreen(EnumScreenFunnel::IOSAppTrackingConsent);
  if (!SettingsOf<ConfGDPRSettings>(*Root::Get().conf, "@global/gdpr").idfa_request_tracking) return Complete();
  const bool asks_first =
      show_custom_ui_first && IDFATracking::GetCurrentStatus() == IDFATracking::Status::NotDetermined;
  asks_first ? UIIDFATracking::Show(Calls(&TaskRequestIDFAConsent::OnIDFADialogClosed)) : RequestTracking();
}

void GameLoop::StateLoading::TaskRequestIDFAConsent::RequestTracking() {
  IDFATracking::RequestTracking(Calls(&TaskRequestIDFAConsent::OnNewStatus));
}

void GameLoop::StateLoading::TaskRequestIDFAConsent::OnIDFADialogClosed(bool accepted) {
  dialog_status = accepted ? IDFADialogStatus::Accepted : IDFADialogStatus::Declined;
  RequestTracking();
}

void GameLoop::StateLoading::TaskRequestIDFAConsent::OnNewStatus(IDFATracking::Status status) {
  AnalyticsReportStatus(status);
  Complete();
}

// AnalyticsReportStatus reports once in each installation.
void GameLoop::StateLoading::TaskRequestIDFAConsent::AnalyticsReportStatus(IDFATracking::Status status) const {
  if (status_reported.Get() > 0) return;
  const std::string name = NameOf(status);
  const auto report = [&](const char* path) { Root::Get().nstats->CustomEvent(path + name); };
  report("diagnostics/ios_idfa_tracking/");
  if (dialog_status != IDFADialogStatus::NotShowed) {
    report("idfa/sdk_request/");
    report(dialog_status == IDFADialogStatus::Accepted ? "idfa/sdk_request_after_accept/"
                                                       : "idfa/sdk_request_after_decline/");
  }
  status_reported.Update(1);
}

}  // namespace game
