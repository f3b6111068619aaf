#include "common/partnership_features.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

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
  return {
      .name = "live events",
      .saved = {Saved<&DataGame::gvnt_progress>(*hub.progress),
                Saved<&DataGame::gvnt_special_progress>(*hub.special_progress),
                Saved<&DataGame::merge_field_cells>(*hub.merge_fields),
                Saved<&DataGame::mahjong_level_sequences, &DataGame::mahjong_field_tile>(*hub.mahjong_level_sequences),
                Saved<&DataGame::items_addition_stack>(*hub.items_addition_stack)},
      .on_device = &hub,
      .sync = [&hub] { return hub.Sync(false); },
      .check = [&hub](const SideActivityFrame& frame) { CheckGvnts(hub, frame); },
      .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); },
      .type = EnumActivityType::Gvnt};
}

}  // namespace game
