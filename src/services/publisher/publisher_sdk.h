// The modules of the publisher's services, as far as the game calls them. As they stand here they answer like a device
// without those services: there is nothing to agree to, and nobody is signed in. A build that has them, or a test, puts
// its own into PublisherSDK before the game starts.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace game {

struct PKITCredentials {
  std::string app_id, app_secret;
};

class IPKITServerDataDelegate {
 public:
  virtual void OnServerDataLoaded(const std::string& json) = 0;  // on any thread

 protected:
  ~IPKITServerDataDelegate() = default;
};

class PKITService {
 public:
  enum class StorePlatform { Android, Amazon, Samsung, Huawei };
  struct Params {
    PKITCredentials credentials;
    bool debug = false;
    bool substitutes_own_bank = false;
    std::optional<StorePlatform> store_platform;
  };
  struct ExternalModule {
    enum class Kind { SamsungBilling, PublisherAccount } kind;
    std::string value;  // the mode of the first, the client's id of the second
  };

  virtual ~PKITService() = default;
  virtual void Start(const Params&, const std::vector<ExternalModule>&, IPKITServerDataDelegate&) {}
  virtual void DisableNativeLogs() {}  // verbose, debug and of functions, and their sending; may throw
  virtual void ConfirmBonus(const std::string& /*id*/) {}
};

class PKITUsers {
 public:
  virtual ~PKITUsers() = default;
  virtual void SetUserId(const std::string&) {}  // may throw
  virtual std::string CurrentUserId() const { return {}; }
};

class PKITCOPPA {
 public:
  struct Params {
    bool bars_under_age_users = false;
    std::string birthday_page, check_page, email_page, restrict_page;
  };

  virtual ~PKITCOPPA() = default;
  virtual void Setup(const PKITCredentials&, const Params&) {}
  virtual void ShowIfNeeded(const std::function<void(bool has_failed)>& done) { done(false); }
};

// PKITGDPR asks for the agreement, and for the choice of those to whom the Californian law applies. It remembers both.
class PKITGDPR {
 public:
  enum class ShowReason : std::int32_t { None = 0, Initial = 1, VersionUpdate = 2, PublisherUpdate = 3 };

  virtual ~PKITGDPR() = default;
  virtual void Setup(const PKITCredentials&, bool /*eu_only*/, std::function<void()> /*on_agreement_error*/) {}
  virtual void ShouldShow(const std::function<void(ShowReason)>& answer) { answer(ShowReason::None); }
  virtual void OnAgreementAccepted(bool /*flag*/) {}
  virtual bool HasAcceptedAgreement() const { return true; }

  virtual bool ShouldShowCCPAButton() const { return false; }
  virtual bool PrefersNotSharing() const { return false; }
  virtual void OnUserChangedCCPAPreference(bool /*not_sharing*/) {}
};

// PKITDidomi asks for the consent to advertising, by the rules of the TCF.
class PKITDidomi {
 public:
  virtual ~PKITDidomi() = default;
  virtual void SetDelegate(std::function<void()> handler) { on_consent_status = std::move(handler); }
  virtual void Setup(const std::string& /*api_key*/, const std::string& /*notice_id*/) {}
  virtual void EnableAutoReinitialization() {}
  virtual void AddErrorListener(std::function<void(const std::string& message)>) {}
  virtual void ShowNotice() { std::invoke(std::function(on_consent_status)); }  // a copy: it may set the next delegate
  virtual void ShowPurposesPreferences() {}
  virtual bool IsConsentRequired() const { return false; }
  virtual bool HasAcceptedAdvertising() const { return true; }
  virtual bool HasAcceptedPersonalizedAdvertising() const { return true; }

 protected:
  std::function<void()> on_consent_status;  // whenever it is known, or changes
};

class IPKITSupportDelegate {
 public:
  virtual void OnNewTickets() = 0;
  virtual void OnDialogClosed() = 0;
  virtual void OnDialogError(const std::string& message) = 0;
  virtual void OnTicketsError(const std::string& message) = 0;

 protected:
  ~IPKITSupportDelegate() = default;
};

// PKITSupport is the help centre with its tickets. It is used only for a player who is signed in.
class PKITSupport {
 public:
  virtual ~PKITSupport() = default;
  virtual void CheckTickets() {}
  virtual void ShowWidget() {}

  IPKITSupportDelegate* delegate = nullptr;
};

struct PublisherSDK {
  inline static std::shared_ptr<PKITService> service = std::make_shared<PKITService>();
  inline static std::shared_ptr<PKITUsers> users = std::make_shared<PKITUsers>();
  inline static std::shared_ptr<PKITCOPPA> coppa = std::make_shared<PKITCOPPA>();
  inline static std::shared_ptr<PKITGDPR> gdpr = std::make_shared<PKITGDPR>();
  inline static std::shared_ptr<PKITDidomi> didomi = std::make_shared<PKITDidomi>();
  inline static std::shared_ptr<PKITSupport> support = std::make_shared<PKITSupport>();
};

}  // namespace game
