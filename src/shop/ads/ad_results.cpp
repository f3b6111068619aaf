/*
 * Turns the report of an ad service into the result that the game works with, and prints either as
 * text. The service's status is mapped to a placement status, while its code and revenue pass
 * unchanged. A second maker builds a result from a placement status alone, without any service
 * report.
 */
#include "shop/ads/ad_results.h"

#include <utility>

#include "analytics/analytics_extensions.h"
#include "core/text/format.h"
#include "engine/base/data.h"

namespace game {

std::string AdSDKResult::ToString() const {
  const auto revenue = Data::Record({{"ad_platform", revenue_data.ad_platform},
                                     {"ad_source_network", revenue_data.ad_source_network},
                                     {"ad_unit_name", revenue_data.ad_unit_name},
                                     {"ad_format", revenue_data.ad_format},
                                     {"revenue_currency", revenue_data.revenue_currency},
                                     {"revenue_amount", revenue_data.revenue_amount}});
  // The status prints as its number, so a cancelled ad reads 2.
  const auto all = Data::Record({{"status", std::int32_t(status)},
                                 {"error_code", error_code},
                                 {"error_message", error_message},
                                 {"revenue_data", revenue}});
  return all.Print();
}

AdShowResult AdShowResult::FromSDKResult(EnumAdPlacement placement, std::string sdk_placement,
                                         const AdSDKResult& result) {
  // The status is left at its default, OK, which is what a Success keeps.
  AdShowResult shown{.placement = placement,
                     .sdk_placement = std::move(sdk_placement),
                     .sdk_error_code = result.error_code,
                     .revenue_data = result.revenue_data};
  if (result.status == AdSDKResult::Status::Cancelled) shown.status = EnumAdPlacementStatus::SysSDKCancelled;
  // The message is copied for errors alone, because any text in sdk_error makes IsSuccess false.
  if (result.status == AdSDKResult::Status::Error) {
    shown.status = EnumAdPlacementStatus::SysSDKError;
    shown.sdk_error = result.error_message;
  }
  return shown;
}

AdShowResult AdShowResult::UnexpectedPlacementState(EnumAdPlacement placement, EnumAdPlacementStatus status) {
  // OK with a real placement would count as a success here, since sdk_error stays empty.
  return {.placement = placement, .status = status};
}

std::string AdShowResult::ToString() const {
  return Format("Placement {0} success: {1} (State: {2}, SDK err: '{3}' SDK err code: '{4}')",
                {StatsName(placement), IsSuccess(), StatsName(status), sdk_error, sdk_error_code});
}

}  // namespace game
