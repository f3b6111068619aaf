/*
 * Carries a service's report of a reward over to what the player gets. OfferwallSDKRewardResult
 * converts to and from Data, and FromSDKResult turns it into an OfferwallRewardResult, asking the
 * rules for the game's own placement.
 */
#include "shop/ads/offerwall/offerwall.h"

#include <utility>

#include "analytics/analytics_extensions.h"
#include "core/text/format.h"
#include "engine/base/data.h"
#include "engine/base/numbers.h"
#include "progression/inventory/inventory.h"
#include "records/progression/stock_enums.h"

namespace game {

OfferwallSDKRewardResult OfferwallSDKRewardResult::FromData(const Data& data) {
  // Any number but 0 is an error, so a status of 2 reads as Error and is written back as 1.
  return {.status = data["status"].Number() == 0 ? Status::Success : Status::Error,
          .error_code = ToInt(data["error_code"].Number()),
          .error_message = data["error_message"].Text(),
          .granted_reward_name = data["granted_reward_name"].Text(),
          .granted_reward_amount = ToInt64(data["granted_reward_amount"].Number()),
          .placement_name = data["placement_name"].Text()};
}

Data OfferwallSDKRewardResult::ToData() const {
  // An amount that fits an int is stored as one, and a larger one as a double: 3000000000 is too
  // much for 32 bits. A double holds whole numbers exactly up to 2^53.
  const std::int64_t amount = granted_reward_amount;
  return Data::Record({{"status", std::int32_t(status)},
                       {"error_code", error_code},
                       {"error_message", error_message},
                       {"granted_reward_name", granted_reward_name},
                       {"granted_reward_amount", std::in_range<int>(amount) ? Data(int(amount)) : Data(double(amount))},
                       {"placement_name", placement_name}});
}

std::string OfferwallSDKRewardResult::ToString() const {
  return ToData().Print();
}

OfferwallRewardResult OfferwallRewardResult::FromSDKResult(const OfferwallSDKRewardResult& report,
                                                           IOfferwallRules& rules) {
  OfferwallRewardResult result{.placement = rules.GetInGamePlacement(report.placement_name),
                               .sdk_placement = report.placement_name};
  // An error leaves granted_reward empty and drops the error code. The status alone makes
  // IsSuccess false, even when the message is empty.
  if (report.status == OfferwallSDKRewardResult::Status::Error) {
    result.status = EnumAdOfferwallRewardStatus::SysSDKError;
    result.sdk_error = report.error_message;
  } else {
    // The reward's name plays no part here: 420 of anything becomes 420 of MONEY.
    result.granted_reward = {IInventory::MakeItem(std::uint32_t(EnumStock::MONEY), report.granted_reward_amount)};
  }
  return result;
}

std::string OfferwallRewardResult::ToString() const {
  // front() on an empty list is undefined, so a result without a reward prints item 0 with amount
  // 0.
  const ItemAmount item = granted_reward.empty() ? IInventory::MakeItem(0u, 0) : granted_reward.front();
  return Format("Offerwall reward event, success: {0} (State: {1}, SDK err: '{2}', granted reward: {3} x{4})",
                {IsSuccess(), StatsName(status), sdk_error, item.proto_id, item.amount});
}

}  // namespace game
