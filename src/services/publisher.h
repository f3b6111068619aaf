// The publisher's services: consent, the geo lookup, its other games.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "engine/base/task.h"

namespace game {

class Limits;
struct ConfGDPRSettings;

class GeoInfoRequestPKIT {
 public:
  // The server's time in Unix seconds, or none when it can't be had.
  Task<std::optional<double>> Perform() { co_return std::nullopt; }  // stub: asks the publisher's services

  bool IsSuccess() const { return !country_code.empty(); }

  Event<> OnComplete;  // stub: raised when the lookup has ended
  std::function<void(const std::string&)> OnLogMsg;
  std::string country_code;
};

// stub: the publisher's services, and the consents that they ask for. Where they are missing there is nothing to agree
// to.
class PKITBridge {
 public:
  using Action = std::function<void()>;

  virtual ~PKITBridge() = default;
  virtual void Init() {}  // starts the services once, and signs the player in
  virtual bool IsInitialized() const { return true; }
  bool IsConsentRequiredTCF() const { return false; }
  void ShowTCFPreferences() {}
  virtual void RequestCOPPAConsent(const Action& granted, const Action& /*error*/) { granted(); }
  virtual void RequestGDPRConsent(const Action& granted, const Action& /*error*/) { granted(); }
  virtual void RequestTCFConsent(const Action& status_known,
                                 const std::function<void(const std::string& message)>& /*error*/) {
    status_known();
  }
  virtual bool HasAcceptedAdvertisingTCF() const { return true; }
  virtual bool HasAcceptedPersonalizedAdvertisingTCF() const { return true; }
  void SetTCFConsentStatusDelegate(Action) const {}

  const ConfGDPRSettings* gdpr_settings = nullptr;
};

class ICCPAManager {
 public:
  bool UserIsEligible() const { return false; }
  bool DataSharingIsBlocked() const { return false; }
  void DataSharingBlock(bool) {}
  void Init() {}  // stub: the consent that some countries ask for
};

struct CCPAUtils {
  static std::unique_ptr<ICCPAManager> Create() {
    return std::make_unique<ICCPAManager>();
  }  // stub: as the country wants it
};

class DeeplinkRetriever {
 public:
  void FetchFacebookDeeplink() {}  // stub: links that lead into the game
};
class AnnouncementsManager {
 public:
  void Tick() {}  // stub: the maker's announcements
};

}  // namespace game
