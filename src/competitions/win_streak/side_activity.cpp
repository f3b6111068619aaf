#include "common/side_activities.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "records/progression/conditional_rewards_enums.h"
#include "save/saved_rows.h"

namespace game {
namespace {

LevelFollowers FollowersOf(const M3GameSession& session, const WinStreakHub& hub) {
  const LevelSequence* const levels = session.GetLevelSequence();
  if (!levels || !levels->CanBeUsedInWinStreak()) return {};
  const std::vector<IWinStreak*> streaks = hub.GetAttachables();
  return {streaks.begin(), streaks.end()};
}

}  // namespace

SideActivity MakeSideActivity(WinStreakHub& hub) {
  const auto CheckWinStreaks = [&hub](const SideActivityFrame&) { hub.Tick(); };
  return {.name = "win streaks",
          .saved = {{&hub, {Rows<&DataGame::win_streaks>(), Rows<&DataGame::personal_win_streaks>()}}},
          .check = CheckWinStreaks,
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .type = EnumActivityType::WinStreak};
}

}  // namespace game
