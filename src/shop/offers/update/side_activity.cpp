#include "common/feature_list.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "shop/offers/update/update_offer_hub.h"

namespace game {
namespace {

void CheckUpdateOffers(UpdateOfferHub& hub, const SideActivityFrame& frame) {
  if (!G::self->feature_list->IsEnable(EnumFeature::UPDATE_OFFER)) return;
  hub.Tick();
  if (frame.is_online && frame.Passed(30)) hub.Sync();
}

}  // namespace

SideActivity MakeSideActivity(UpdateOfferHub& hub) {
  return {
      .name = "update offers", .on_device = &hub, .needs_story = true, .check = [&hub](const SideActivityFrame& frame) {
        CheckUpdateOffers(hub, frame);
      }};
}

}  // namespace game
