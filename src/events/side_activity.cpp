#include "common/partnership_features.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"
#include "events/ui/ui_gvnt_helper.h"
#include "records/events/base.h"
#include "records/events/rewards.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

namespace game {
namespace {

constexpr auto HasItsEvent = [](const auto& row) {
  const auto* const event = UIGvntHelper::GetGvntConfByType(row.gvnt_type, *G::self->conf);
  return event && G::self->conf->Find<ConfGvntDecorShop>(event->rewards);
};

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
          .saved = {{hub.progress, {Rows<&DataGame::gvnt_progress, HasItsEvent>()}},
                    {hub.special_progress, {Rows<&DataGame::gvnt_special_progress, HasItsEvent>()}},
                    {hub.merge_fields, {Rows<&DataGame::merge_field_cells>()}},
                    {hub.mahjong_level_sequences,
                     {Rows<&DataGame::mahjong_level_sequences>(), Rows<&DataGame::mahjong_field_tile>()}},
                    {hub.items_addition_stack.get(), {Rows<&DataGame::items_addition_stack>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckGvnts(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); },
          .type = EnumActivityType::Gvnt};
}

}  // namespace game
