#include "services/publisher/pkit_bridge.h"

#include <utility>

#include "account/account_windows.h"
#include "analytics/game_analytics.h"
#include "analytics/lines/nstats_reporter.h"
#include "common/events_system.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "common/platform.h"
#include "common/settings.h"
#include "core/log.h"
#include "core/text/format.h"
#include "engine/device/program.h"
#include "save/game_data.h"
#include "services/publisher/pkit_load_handler.h"

namespace game {
namespace {

PKITLoadHandler load_handler;

PKITCredentials Credentials() {
  return {Settings::PKIT_APP_ID, Settings::PKIT_APP_SECRET};
}

void CountConsentStep(const char* path) {
  G::self->nstats->CustomEvent(path);
}

void DisablePKITLogs() {
  try {
    PKITBridge::GetService().DisableNativeLogs();
  } catch (const std::exception& error) {
    Log::Info("Failed to disable PKIT Logs: " + std::string(error.what()));
  }
}

}  // namespace

void PKITBridge::Init() {
  if (!GetGDPR().HasAcceptedAgreement()) return;
  InitService();
  AuthUser(G::self->game_data->PLAYER_ID());
}

void PKITBridge::InitService() {
  if (service_initialized) return;
  PKITService::Params params{.credentials = Credentials(), .debug = Settings::PKIT_DEBUG};
  ApplyBillingSettings(params);
  ApplyPlatformSettings(params);
  using enum PKITService::ExternalModule::Kind;
  GetService().Start(params, {{SamsungBilling, "production"}, {PublisherAccount, Settings::PINEFIELD_CLIENT_ID}},
                     load_handler);
  Log::Info(Format("PKIT LOG ENABLED: {0}", {params.debug}));
  if (!params.debug) DisablePKITLogs();
  service_initialized = true;
}

void PKITBridge::ApplyBillingSettings(PKITService::Params& params) const {
  switch (const EnumBillingAPI api = billing_api()) {
    case EnumBillingAPI::PKITWeb: params.substitutes_own_bank = true; break;
    case EnumBillingAPI::PKIT:
    case EnumBillingAPI::PKITFusion:
    case EnumBillingAPI::EngineIAP: break;
    default:
      Log::Error(
          Format("[PKIT] Suspicious Billing API {0}: make sure PKIT knows how to work with it", {EventText(api)}));
  }
}

void PKITBridge::ApplyPlatformSettings(PKITService::Params& params) {
  using enum PKITService::StorePlatform;
  if (Platform::UsesGoogleBilling())
    params.store_platform = Android;
  else if (Platform::IsAmazon())
    params.store_platform = Amazon;
  else if (Platform::IsSamsung())
    params.store_platform = Samsung;
  else if (Platform::IsHuawei())
    params.store_platform = Huawei;
}

void PKITBridge::AuthUser(std::uint32_t player_id) {
  try {
    GetUsers().SetUserId(std::to_string(player_id));
  } catch (const std::exception& error) {
    Log::Error("Failed to authorize user in PKIT: " + std::string(error.what()));
    GameAnalytics::DiagnosticMessage("pkit_user_auth_failed");
  }
}

// The player's age

void PKITBridge::RequestCOPPAConsent(const Action& granted, const Action& error) {
  PKITCOPPA& coppa = *PublisherSDK::coppa;
  if (!std::exchange(coppa_is_set_up, true))
    coppa.Setup(Credentials(), {.bars_under_age_users = false,
                                .birthday_page = "coppa_birthday.html",
                                .check_page = "coppa_check.html",
                                .email_page = "coppa_email.html",
                                .restrict_page = "coppa_restrict.html"});
  CountConsentStep("pkit/coppa_window/initiated");
  coppa.ShowIfNeeded([granted, error](bool has_failed) {
    if (has_failed) return error();
    CountConsentStep("pkit/coppa_window/accepted");
    granted();
  });
}

// The agreement

void PKITBridge::RequestGDPRConsent(const Action& granted, const Action& error) {
  CountConsentStep("pkit/gdpr_window/initiated");
  gdpr_handler = PKITGDPRDelegate{granted, error};
  GetGDPR().Setup(Credentials(), false, [this] { GDPRProceedWithDeclinedAgreement(); });
  GetGDPR().ShouldShow([this](PKITGDPR::ShowReason reason) { ShowAgreement(reason); });
}

void PKITBridge::ShowAgreement(PKITGDPR::ShowReason reason) {
  if (!gdpr_handler) return;
  if (reason == PKITGDPR::ShowReason::None) return GDPRProceedWithAcceptedAgreement();
  AskForConsent(
      *gdpr_settings, reason != PKITGDPR::ShowReason::PublisherUpdate, [this] { GDPRProceedWithAcceptedAgreement(); },
      [this] { GDPRProceedWithDeclinedAgreement(); });
}

void PKITBridge::GDPRProceedWithAcceptedAgreement() {
  GetGDPR().OnAgreementAccepted(false);
  InitService();
  CountConsentStep("pkit/gdpr_window/accepted");
  if (gdpr_handler) gdpr_handler->on_consent_granted();
}

void PKITBridge::GDPRProceedWithDeclinedAgreement() {
  if (!gdpr_handler) return;
  gdpr_handler->on_consent_error();
  RequestQuit();
}

// Advertising

void PKITBridge::RequestTCFConsent(const Action& status_known, const ErrorHandler& error) {
  if (!isTCFEnable()) return status_known();
  SetTCFConsentStatusDelegate(status_known);
  PKITDidomi& didomi = GetDidomi();
  didomi.Setup(Settings::PKIT_DIDOMI_API_KEY, Settings::PKIT_DIDOMI_NOTICE_ID);
  didomi.EnableAutoReinitialization();
  didomi.AddErrorListener(error);
  didomi.ShowNotice();
}

void PKITBridge::SetTCFConsentStatusDelegate(Action status_known) const {
  if (isTCFEnable()) GetDidomi().SetDelegate(std::move(status_known));
}

void PKITBridge::ShowTCFPreferences() const {
  if (isTCFEnable()) GetDidomi().ShowPurposesPreferences();
}

bool PKITBridge::isTCFEnable() {
  return G::self->feature_list->IsEnable(EnumFeature::TCF);
}

bool PKITBridge::HasAcceptedAdvertisingTCF() const {
  return !isTCFEnable() || GetDidomi().HasAcceptedAdvertising();
}

bool PKITBridge::HasAcceptedPersonalizedAdvertisingTCF() const {
  return !isTCFEnable() || GetDidomi().HasAcceptedPersonalizedAdvertising();
}

bool PKITBridge::IsConsentRequiredTCF() const {
  return isTCFEnable() && GetDidomi().IsConsentRequired();
}

}  // namespace game
