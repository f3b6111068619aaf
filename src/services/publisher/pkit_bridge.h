// PKITBridge is where the game talks to the publisher's services: it asks for the consents that the loading needs,
// starts the services once they are given, and says who the player is.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

#include "records/shop/bank_enums.h"
#include "services/publisher/publisher_sdk.h"

namespace game {

struct ConfGDPRSettings;

class PKITBridge {
 public:
  using Action = std::function<void()>;
  using ErrorHandler = std::function<void(const std::string& message)>;

  explicit PKITBridge(std::function<EnumBillingAPI()> billing_api) : billing_api(std::move(billing_api)) {}
  virtual ~PKITBridge() = default;

  static PKITService& GetService() { return *PublisherSDK::service; }
  static PKITUsers& GetUsers() { return *PublisherSDK::users; }
  static PKITDidomi& GetDidomi() { return *PublisherSDK::didomi; }
  static PKITGDPR& GetGDPR() { return *PublisherSDK::gdpr; }

  void ProvideGDPRSettings(const ConfGDPRSettings& settings) { gdpr_settings = &settings; }
  void Init();         // nothing before the agreement is accepted; then starts the services and signs the player in
  void InitService();  // once
  static void AuthUser(std::uint32_t player_id);
  bool IsInitialized() const { return service_initialized; }
  static bool IsLoggedIn() { return !GetUsers().CurrentUserId().empty(); }
  bool IsInitializedAndLoggedIn() const { return IsInitialized() && IsLoggedIn(); }

  virtual void RequestCOPPAConsent(const Action& granted, const Action& error);
  // RequestGDPRConsent lets only those play who agree: after the error the program quits.
  void RequestGDPRConsent(const Action& granted, const Action& error);
  void ForgetGDPRRequest() { gdpr_handler.reset(); }  // the game restarts, and will ask anew
  void GDPRProceedWithAcceptedAgreement();

  // RequestTCFConsent asks for the consent to advertising. Where the feature is off, everything counts as accepted.
  virtual void RequestTCFConsent(const Action& status_known, const ErrorHandler& error);
  void SetTCFConsentStatusDelegate(Action status_known) const;  // the latest one is called, at every change
  void ShowTCFPreferences() const;
  static bool isTCFEnable();
  virtual bool HasAcceptedAdvertisingTCF() const;
  virtual bool HasAcceptedPersonalizedAdvertisingTCF() const;
  virtual bool IsConsentRequiredTCF() const;

 private:
  // PKITGDPRDelegate holds what the latest request for the agreement waits to call.
  struct PKITGDPRDelegate {
    Action on_consent_granted, on_consent_error;
  };

  void ApplyBillingSettings(PKITService::Params& params) const;
  static void ApplyPlatformSettings(PKITService::Params& params);
  void ShowAgreement(PKITGDPR::ShowReason reason);
  void GDPRProceedWithDeclinedAgreement();

  const std::function<EnumBillingAPI()> billing_api;
  const ConfGDPRSettings* gdpr_settings = nullptr;
  std::optional<PKITGDPRDelegate> gdpr_handler;
  bool service_initialized = false;
  bool coppa_is_set_up = false;
};

}  // namespace game
