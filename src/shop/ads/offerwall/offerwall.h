// The offerwall is a list of tasks in other apps that pay coins. This header has the interface of its provider, and the
// provider's reports.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "common/settled_items.h"
#include "records/shop/payments_enums.h"
#include "shop/ads/display_ads.h"

namespace engine {
class Data;
}

namespace game {

class IOfferwallSDKRewardCallbacks;

// OfferwallSDKRewardResult is a service's report of what the player has earned.
struct OfferwallSDKRewardResult {
  enum class Status : std::int32_t { Success = 0, Error = 1 };

  static OfferwallSDKRewardResult FromData(const Data& data);
  Data ToData() const;  // without the sender
  std::string ToString() const;

  const IOfferwallSDKRewardCallbacks* sender = nullptr;
  Status status = Status::Success;
  std::int32_t error_code = 0;
  std::string error_message;
  std::string granted_reward_name;  // whatever the service calls them, they are coins
  std::int64_t granted_reward_amount = 0;
  std::string placement_name;
};
using OfferwallSDKRewardDelegate = std::function<void(const OfferwallSDKRewardResult&)>;

class IRewardedOfferwallSDK : public IDisplayAdsSDK {
 public:
  virtual bool OfferwallHasPromo(const std::string& sdk_placement) = 0;
  virtual void PreparePlacement(const std::string& sdk_placement) = 0;  // loads it in advance
};

// Rewards come at any time, also in a later run.
class IOfferwallSDKRewardCallbacks {
 public:
  virtual ~IOfferwallSDKRewardCallbacks() = default;
  virtual void Initialize() = 0;
  virtual void Dispose() = 0;
  virtual void SetRewardListener(OfferwallSDKRewardDelegate listener) = 0;
};

class IOfferwallRules : public IDisplayAdsLimitations, public IAdPlacementMapping {
 public:
  virtual bool IsPromoActive(EnumAdPlacement placement) = 0;
};

// OfferwallRewardResult is what the player gets of a report.
struct OfferwallRewardResult {
  static OfferwallRewardResult FromSDKResult(const OfferwallSDKRewardResult& report, IOfferwallRules& rules);
  static OfferwallRewardResult Unavailable() { return {.status = EnumAdOfferwallRewardStatus::NoneAvailable}; }

  bool IsSuccess() const { return status == EnumAdOfferwallRewardStatus::OK && sdk_error.empty(); }
  std::string ToString() const;

  EnumAdOfferwallRewardStatus status = EnumAdOfferwallRewardStatus::OK;
  EnumAdPlacement placement = EnumAdPlacement::None;
  std::string sdk_placement;
  std::string sdk_error;
  SettledItems granted_reward;  // one item for a success
};

}  // namespace game
