#include "battlepass/battle_pass_hub.h"
#include "common/settings.h"
#include "common/side_activities.h"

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
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return hub.Sync(false); },
          .check = [&hub](const SideActivityFrame& frame) { CheckBattlePasses(hub, frame); },
          .followers = [&hub](const M3GameSession&) { return FollowersOf(hub); }};
}

}  // namespace game
