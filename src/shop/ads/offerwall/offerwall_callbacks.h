// Turn what the services of offerwalls say of earned coins into reports.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "shop/ads/ad_services.h"
#include "shop/ads/offerwall/offerwall.h"

namespace game {

// Keeps the listener and the subscriptions for the classes that turn a service's events into
// reports. A subclass subscribes in Initialize and reports through ReportCoins and ReportError;
// Dispose drops both the listener and the subscriptions.
class OfferwallClientSideCallbacks : public IOfferwallSDKRewardCallbacks {
 public:
  void Dispose() override;
  void SetRewardListener(OfferwallSDKRewardDelegate listener) override { reward_listener = std::move(listener); }

 protected:
  // A subclass that never adds a subscription stays uninitialized by this test.
  bool initialized() const { return !subscriptions.empty(); }
  void ReportCoins(std::int64_t amount) const;
  void ReportError(std::int32_t code, std::string message) const;

  std::vector<Subscription> subscriptions;

 private:
  OfferwallSDKRewardDelegate reward_listener;  // may be none
};

// Gets the credits as text, so a malformed report is possible and ends as an error. The agent must
// outlive this object.
class IronSourceOfferwallClientSideCallbacks final : public OfferwallClientSideCallbacks {
 public:
  explicit IronSourceOfferwallClientSideCallbacks(IAdMediation& agent) : agent(agent) {}
  void Initialize() override;

 private:
  void OnCredited(const std::map<std::string, std::string>& values) const;

  IAdMediation& agent;
};

// Gets the amount as a number, so there is nothing to parse, and ignores the text that comes with
// it.
class TapJoyOfferwallClientSideCallbacks final : public OfferwallClientSideCallbacks {
 public:
  explicit TapJoyOfferwallClientSideCallbacks(IOfferwallService& service) : service(service) {}
  void Initialize() override;

 private:
  void OnEarnedCurrency(std::int32_t amount) const;

  IOfferwallService& service;
};

// Owns its members and keeps no listener of its own, as each member reports for itself.
class CombinedOfferwallClientSideCallbacks final : public IOfferwallSDKRewardCallbacks {
 public:
  using List = std::vector<std::unique_ptr<IOfferwallSDKRewardCallbacks>>;

  explicit CombinedOfferwallClientSideCallbacks(List callbacks) : callbacks(std::move(callbacks)) {}
  void Initialize() override;
  void Dispose() override;
  void SetRewardListener(OfferwallSDKRewardDelegate listener) override;

 private:
  const List callbacks;
};

}  // namespace game
