#include "battlepass/battle_pass_hub.h"
#include "common/settings.h"
#include "common/side_activities.h"
#include "save/saved_rows.h"

namespace game {
namespace {

// The player's own passes come without servers.
void CheckBattlePasses(BattlePassHub& hub, const SideActivityFrame& frame) {
  hub.Tick();
  if (frame.is_online || !Settings::USE_SERVER) frame.SyncEvery(30);
}

LevelFollowers FollowersOf(const BattlePassHub& hub) {
  BattlePass* const pass = hub.FindActive();
  if (!pass || !pass->IsActive() || !pass->IsAllowed() || !pass->GetProgress().HasSeenIntro()) return {};
  return {pass};
}

}  // namespace

SideActivity MakeSideActivity(BattlePassHub& hub) {
  return {.name = "seasons",
          .saved = {Saved<&DataGame::battle_pass_progress, &DataGame::battle_pass_rewards>(*hub.progress),
                    Saved<&DataGame::battle_pass>(hub)},
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckBattlePasses(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); }};
}

}  // namespace game
