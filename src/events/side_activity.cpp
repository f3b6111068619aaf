#include "common/partnership_features.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"

namespace game {
namespace {

void CheckGvnts(GvntHub& hub, const SideActivityFrame& frame) {
  hub.Tick();
  if (frame.is_online || PartnershipFeatures::IsGvntDemoMode()) frame.SyncEvery(30);
}

LevelFollowers FollowersOf(const GvntHub& hub) {
  LevelFollowers followers;
  for (GvntBase* gvnt : hub.available)
    if (GvntExtensions::IsActive(*gvnt) && gvnt->IsAllowed()) followers.push_back(gvnt);
  return followers;
}

}  // namespace

SideActivity MakeSideActivity(GvntHub& hub) {
  return {.name = "live events",
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckGvnts(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); }};
}

}  // namespace game
