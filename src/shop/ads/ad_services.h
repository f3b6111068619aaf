// The outside services of advertising, as far as the game uses them. A desktop has none: the mocks stand in there.
#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"

namespace game {

// Picks videos among many networks, and has an offerwall. The events of videos may come on any thread.
class IAdMediation {
 public:
  struct Failure {
    std::int32_t code = 0;
    std::string description;
  };
  struct Impression {
    std::string ad_network, ad_unit, instance_name;
    std::optional<double> revenue;
  };
  struct Segment {
    std::string name;
    std::map<std::string, std::string> customs;
  };

  virtual ~IAdMediation() = default;
  virtual void Init(const std::string& app_key) = 0;
  virtual void SetUserId(const std::string& id) = 0;
  virtual void SetConsent(bool consent) = 0;
  virtual void SetMetaData(const std::string& key, const std::string& value) = 0;
  virtual void SetSegment(const Segment& segment) = 0;
  virtual void OnApplicationPause(bool paused) = 0;

  virtual bool IsRewardedVideoAvailable() = 0;
  virtual bool HasPlacement(const std::string& name) = 0;
  virtual void ShowRewardedVideo(const std::string& placement) = 0;

  virtual bool IsOfferwallAvailable() = 0;
  virtual void ShowOfferwall(const std::string& placement) = 0;
  virtual void SetClientSideCallbacks(bool enabled) = 0;

  Event<> OnInitializationCompleted, OnVideoEnded, OnVideoRewarded, OnVideoClosed;
  Event<const Failure&> OnVideoShowFailed;
  Event<const Impression&> OnImpressionSuccess;
  Event<std::optional<double>> OnAdAvailable;  // with what it would earn
  Event<const std::string&> OnSegmentReceived;

  Event<> OnOfferwallOpened, OnOfferwallClosed;
  Event<const Failure&> OnOfferwallShowFailed, OnGetOfferwallCreditsFailed;
  Event<const std::map<std::string, std::string>&> OnOfferwallCredited;
};

// IAdNetworkPrivacy is for one of the mediated networks that wants to be told by itself.
class IAdNetworkPrivacy {
 public:
  virtual ~IAdNetworkPrivacy() = default;
  virtual void SetHasUserConsent(bool consent) = 0;
  virtual void SetIsAgeRestrictedUser(bool restricted) = 0;
  virtual void SetDoNotSell(bool do_not_sell) = 0;
};

// Watches what is advertised.
class IAdQuality {
 public:
  enum class LogLevel { NONE, INFO };
  struct Config {
    std::string user_id;
    LogLevel log_level = LogLevel::NONE;
    std::function<void()> on_success;
    std::function<void(const std::string& message)> on_failure;
  };

  virtual ~IAdQuality() = default;
  virtual void SetUserConsent(bool consent) = 0;
  virtual void Initialize(const std::string& app_key, Config config) = 0;
};

// The publisher's videos of its other games.
class IPublisherVideo {
 public:
  class Listener {
   public:
    virtual void OnAdvertisingFinished(bool skipped) = 0;
    virtual void OnAdvertisingLoaded() = 0;
    virtual void OnAdvertisingLoadingError() = 0;

   protected:
    ~Listener() = default;
  };

  virtual ~IPublisherVideo() = default;
  virtual void SetListener(Listener* listener) = 0;  // of loading and of showing; may be none
  virtual void StartLoadingContent() = 0;
  virtual bool CanShowContent() = 0;
  virtual void ShowContent(const std::string& placement) = 0;
};

// A list of tasks in other apps, which pay coins. Its events come on the main thread.
class IOfferwallService {
 public:
  virtual ~IOfferwallService() = default;
  virtual void Connect(const std::string& app_key) = 0;  // empty: with the key of an earlier attempt
  virtual void CreatePlacement(const std::string& name) = 0;
  virtual void RequestContent(const std::string& placement) = 0;
  virtual bool IsContentReady(const std::string& placement) = 0;
  virtual bool IsContentAvailable(const std::string& placement) = 0;
  virtual void ShowContent(const std::string& placement) = 0;
  virtual void GetCurrencyBalance() = 0;  // what was earned since the last time comes as an event

  Event<> OnConnectSuccess, OnConnectFailure, OnContentShow, OnContentDismiss;
  Event<const std::string&, std::int32_t> OnEarnedCurrency;
};

struct AdServices {
  void SetPrivacy() const;  // tells them what the player has agreed to, and what they have forbidden

  inline static const AdServices* device = nullptr;  // a build that has them sets this before the game starts

  IAdMediation& mediation;
  IAdNetworkPrivacy& network_privacy;
  IAdQuality& quality;
  IPublisherVideo& publisher_video;
  IOfferwallService& offerwall;
};

}  // namespace game
