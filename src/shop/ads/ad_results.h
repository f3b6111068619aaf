// The result of an advertisement: as a service reports it, and as the game sees it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "records/save/tracking_enums.h"
#include "records/shop/ads_enums.h"

namespace game {

struct RevenueData {
  // The amount isn't looked at: a report of 0 with a platform and a currency is still valid.
  bool IsValid() const { return !ad_platform.empty() && !revenue_currency.empty(); }

  std::string ad_platform, ad_source_network, ad_unit_name, ad_format, revenue_currency;
  double revenue_amount = 0;
};

// A default one is a success without revenue, so whoever reports a failure must set the status.
struct AdSDKResult {
  enum class Status : std::int32_t { Success = 0, Error = 1, Cancelled = 2 };

  std::string ToString() const;

  Status status = Status::Success;
  std::int32_t error_code = 0;
  std::string error_message;
  RevenueData revenue_data;
};

struct AdShowResult {
  static AdShowResult FromSDKResult(EnumAdPlacement placement, std::string sdk_placement, const AdSDKResult& result);
  static AdShowResult UnexpectedPlacementState(EnumAdPlacement placement, EnumAdPlacementStatus status);

  // All three must hold: a default result has status OK but no placement, and so is no success.
  bool IsSuccess() const {
    return placement != EnumAdPlacement::None && status == EnumAdPlacementStatus::OK && sdk_error.empty();
  }
  // Not the opposite of success: after an SDK error both this and IsSuccess are false.
  bool IsCancelled() const {
    return placement != EnumAdPlacement::None && status == EnumAdPlacementStatus::SysSDKCancelled;
  }
  std::string ToString() const;

  EnumAdPlacement placement = EnumAdPlacement::None;
  std::string sdk_placement;  // empty when nothing was shown
  EnumAdPlacementStatus status = EnumAdPlacementStatus::OK;
  // Any text here makes IsSuccess false, even with status OK; the code below has no say in it.
  std::string sdk_error;
  std::int32_t sdk_error_code = 0;
  RevenueData revenue_data;
};

using AdSDKImpressionDelegate = std::function<void(const AdSDKResult&)>;
using AdCompleteDelegate = std::function<void(const AdShowResult&)>;

}  // namespace game
