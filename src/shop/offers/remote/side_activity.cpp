/*
 * Makes an activity that syncs the bridge when online and frame.Passed(60) holds. The bridge must
 * outlive the activity.
 */
#include "common/side_activities.h"
#include "shop/offers/remote/remote_offers_bridge.h"

namespace game {

SideActivity MakeSideActivity(RemoteOffersBridge& bridge) {
  const auto CheckRemoteOffers = [&bridge](const SideActivityFrame& frame) {
    if (frame.is_online && frame.Passed(60)) bridge.Sync();
  };
  return {.name = "remote offers", .check = CheckRemoteOffers};
}

}  // namespace game
