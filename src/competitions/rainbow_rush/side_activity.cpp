#include "common/side_activities.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/ui_rainbow_rush_helper.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "save/saved_rows.h"

namespace game {
namespace {

void CheckRainbowRushes(const SideActivityFrame& frame) {
  if (frame.is_online) frame.SyncEvery(20);
}

LevelFollowers FollowersOf(const M3GameSession& session, const RainbowRushHub& hub) {
  const LevelSequence* const levels = session.GetLevelSequence();
  LevelFollowers followers;
  if (levels && levels->CanBeUsedInRainbowRush())
    for (RainbowRush* rush : hub.available)
      if (rush->IsActive() && rush->IsAllowed()) followers.push_back(rush);
  return followers;
}

}  // namespace

SideActivity MakeSideActivity(RainbowRushHub& hub) {
  return {.name = "rainbow rushes",
          .saved = {{&hub, {Rows<&DataGame::rush_scores>(), Rows<&DataGame::rushes>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = CheckRainbowRushes,
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .check_fullscreen_dialog = UIRainbowRushHelper::CheckFullscreenDialog};
}

}  // namespace game
