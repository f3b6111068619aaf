/*
 * Presents all win streaks as a single side activity: a set of callbacks around one WinStreakHub.
 * The check ticks the hub, which begins streaks once they are unlocked; the other callbacks ask
 * the hub which streaks follow a level, which bundles they need and what a notification should be
 * built from. The welcome dialog is passed on to UIWinStreakHelper. No copy of the streaks is kept
 * here, so answers follow the hub's present state.
 */
#include <algorithm>

#include "common/side_activities.h"
#include "competitions/win_streak/win_streak_helper.h"
#include "competitions/win_streak/win_streak_hub.h"
#include "competitions/win_streak/win_streak_reminder.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "records/competitions/win_streak.h"
#include "records/progression/conditional_rewards_enums.h"
#include "records/settings/notifications_enums.h"
#include "save/saved_rows.h"
#include "save/settings_of.h"
#include "services/notifications/notifications_utility.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

// Accepts a saved row if its kind is on the autoplay list and its config still exists. The second
// test is needed because the list may name a streak whose record is gone.
constexpr auto IsListed = [](const DataPersonalWinStreak& row) {
  const auto& list = SettingsOf<ConfWinStreakList>(*G::self->conf, "@winstreak/all").autoplay_list;
  return std::ranges::count(list, row.win_streak_id) && G::self->conf->Find<ConfWinStreak>(row.win_streak_id);
};

class WinStreakDLCDeps final : public ISideActivityDLCResolver {
 public:
  // The hub is held by reference and must outlive the resolver, while the global dependencies are
  // shared.
  WinStreakDLCDeps(std::shared_ptr<const GlobalDLCDeps> deps, const WinStreakHub& hub)
      : deps(std::move(deps)), hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void GetAllDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> deps;
  const WinStreakHub& hub;
};

// Asks for the bundles of active streaks alone, so a locked streak adds none until Tick has begun
// it.
void WinStreakDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const auto& streak : hub.all)
    if (streak->IsActive()) deps->Resolve(streak->data().win_streak_id, out_list);
}

// Goes by the configured ids, not by existing streaks, and so covers locked ones and those listed
// without autoplay too.
void WinStreakDLCDeps::GetAllDependencies(BundleNames& out_list) const {
  for (const std::uint32_t id : hub.all_proto_ids) deps->Resolve(id, out_list);
}

// Without a level sequence, or with one that does not count for streaks, the level gets no
// followers and its result leaves every streak as it was.
LevelFollowers FollowersOf(const M3GameSession& session, const WinStreakHub& hub) {
  const LevelSequence* const levels = session.GetLevelSequence();
  if (!levels || !levels->CanBeUsedInWinStreak()) return {};
  const std::vector<IWinStreak*> streaks = hub.GetAttachables();
  return {streaks.begin(), streaks.end()};
}

// The cast is to a reference, so an activity that is not a win streak would throw std::bad_cast.
bool CheckShowWinStreakFullscreenDialog(ICompetitiveActivity& activity) {
  return G::self->idle_mode->ui && UIWinStreakHelper::CheckShowFullscreenDialog(dynamic_cast<IWinStreak&>(activity));
}

// Turns a reason into a scheduler for one streak type and bonus state; a reason that is not about
// win streaks gives null.
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const WinStreakHub& hub) {
  using enum EnumWinStreakType;
  using Bonus = NotificationSchedulerWinStreak::Bonus;
  const auto remind = [&](EnumWinStreakType type, Bonus bonus, bool counts_from_end = false) {
    return std::make_unique<NotificationSchedulerWinStreak>(NotificationsUtility::LocalTime, hub, type, delay, bonus,
                                                            counts_from_end);
  };
  switch (reason) {
    using enum EnumLocalNotification;
    case WinStreakBeeWithActiveBonus: return remind(Bee, Bonus::Won);
    case WinStreakBeeWithoutActiveBonus: return remind(Bee, Bonus::None);
    // Both reasons build the same scheduler and differ in the delay that the caller passes.
    case WinStreakSheepAfter30Minutes:
    case WinStreakSheepAfter2Hours: return remind(BeeInSheepsClothing, Bonus::Any);
    case WinStreakSheep4HoursBeforeEnd: return remind(BeeInSheepsClothing, Bonus::Any, true);
    default: return nullptr;
  }
}

}  // namespace

// The callbacks capture the hub by reference, so it must outlive the returned activity.
SideActivity MakeSideActivity(WinStreakHub& hub) {
  const auto CheckWinStreaks = [&hub](const SideActivityFrame&) { hub.Tick(); };
  return {.name = "win streaks",
          .saved = {{&hub, {Rows<&DataGame::win_streaks>(), Rows<&DataGame::personal_win_streaks, IsListed>()}}},
          .check = CheckWinStreaks,
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .bundles_of = DLCActivity::WinStreak,
          .bundles = [&hub](const auto& deps) { return std::make_shared<WinStreakDLCDeps>(deps, hub); },
          .type = EnumActivityType::WinStreak,
          .check_competitive_dialog = CheckShowWinStreakFullscreenDialog,
          .notification = [&hub](auto reason, auto delay) { return Notification(reason, delay, hub); }};
}

}  // namespace game
