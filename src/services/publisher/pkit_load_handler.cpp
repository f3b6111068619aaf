/*
 * JSON from the publisher's server may arrive on any thread, so it is queued for the main thread
 * and read there. Each bonus becomes a reward result in the storage of the offerwall, and its id
 * is then confirmed to the service.
 */
#include "services/publisher/pkit_load_handler.h"

#include "common/g.h"
#include "core/device/main_thread_dispatcher.h"
#include "engine/base/data.h"
#include "engine/base/error.h"
#include "progression/inventory/item_lists.h"
#include "shop/ads/offerwall/offerwall_rewards_storage.h"

namespace game {
namespace {

// An amount that cannot be parsed is caught here and becomes a result with an error, so that one
// bad bonus does not keep the ones after it from being handled.
OfferwallSDKRewardResult ToRewardResult(const PKITLoadHandler::PKITBonus& bonus) {
  OfferwallSDKRewardResult result;
  result.granted_reward_name = bonus.code;
  try {
    result.granted_reward_amount = ParseStockAmount(bonus.cnt);
    result.status = OfferwallSDKRewardResult::Status::Success;
  } catch (const std::exception& error) {
    result.status = OfferwallSDKRewardResult::Status::Error;
    result.error_code = 1;
    result.error_message = "Failed to parse PKIT Bonus " + bonus.id + ": " + error.what();
  }
  return result;
}

}  // namespace

// Bonuses are left out while there is no game to keep them; those that are not confirmed are sent again.
void PKITLoadHandler::OnServerDataLoaded(const std::string& json) {
  if (G::InGame()) G::self->main_thread_dispatcher->Add([json] { HandleBonuses(json); });
}

void PKITLoadHandler::HandleBonuses(const std::string& json) {
  for (const PKITBonus& bonus : ExtractBonuses(json)) {
    // Storing comes before confirming: if it throws, the bonus stays unconfirmed.
    G::self->offerwall_rewards->Store(ToRewardResult(bonus));
    PublisherSDK::service->ConfirmBonus(bonus.id);
  }
}

std::vector<PKITLoadHandler::PKITBonus> PKITLoadHandler::ExtractBonuses(const std::string& json) {
  Data data;
  try {
    data = Data::Parse(json);
  } catch (const Error&) {
    return {};
  }
  std::vector<PKITBonus> bonuses;
  for (const auto& [name, bonus] : data["Bonuses"].Members()) {
    const Data &code = bonus["code"], &id = bonus["id"], &object_id = bonus["object_id"], &cnt = bonus["cnt"];
    // All four must be text, even `object_id`, which the reward is made without. An id given as
    // the number 2 ends the reading.
    if (!code.IsText() || !id.IsText() || !object_id.IsText() || !cnt.IsText()) break;
    bonuses.push_back({code.Text(), id.Text(), object_id.Text(), cnt.Text()});
  }
  return bonuses;
}

}  // namespace game
