/*
 * Describes rainbow rushes to the common side activity system as a record of callbacks: saving,
 * syncing, level followers, cards, win counters, bundles and notifications. Most of them work on
 * one RainbowRushHub, captured by reference, which therefore has to outlive the record and the
 * resolvers made from it. The lists in the hub are read when a callback runs, so rushes that
 * arrive later are included.
 */
#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/rainbow_rush/rainbow_rush_helper.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/rainbow_rush_reminder.h"
#include "competitions/rainbow_rush/rush_cards.h"
#include "competitions/shared/fixed_bundles.h"
#include "competitions/shared/reminder_gate.h"
#include "competitions/tournaments/rainbow_rush_cards.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "progression/inventory/limits.h"
#include "records/settings/notifications_enums.h"
#include "save/saved_rows.h"
#include "services/notifications/notifications_utility.h"

namespace game {
namespace {

class RainbowRushDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RainbowRushDLCDeps(const RainbowRushHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const RainbowRushHub& hub;
};

void RainbowRushDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, ALL);
}

// Narrower than ResolveDependencies, which filters with ALL. Nothing is added while reminders are
// paused or once the newbie limit is reached; otherwise a rush counts only if its own welcome
// limit still has room and it is not finished.
void RainbowRushDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  if (ReminderGate::IsRemindOnPause()) return;
  const Limits& limits = *G::self->limits;
  if (limits.IsMax(EnumLimit::rush_welcom_only_for_newbie)) return;
  AppendFixedLists(hub.available, out_list,
                   [&limits](const RainbowRush& rush) { return !limits.IsMax(rush.Welcomed()) && !rush.IsFinished(); });
}

void CheckRainbowRushes(const SideActivityFrame& frame) {
  // Offline frames request no sync.
  if (frame.is_online) frame.SyncEvery(20);
}

LevelFollowers FollowersOf(const M3GameSession& session, const RainbowRushHub& hub) {
  // The sequence may be null, and some sequences are barred from rushes; both cases give an empty
  // list, so no rush follows the level. Otherwise every active and allowed rush is added, not just
  // the first.
  const LevelSequence* const levels = session.GetLevelSequence();
  LevelFollowers followers;
  if (levels && levels->CanBeUsedInRainbowRush())
    for (RainbowRush* rush : hub.available)
      if (rush->IsActive() && rush->IsAllowed()) followers.push_back(rush);
  return followers;
}

// ShowCards gives the cards to a tournament's rush first: both kinds have the same.
void ShowCards(LevelStartWindow& window) {
  // RushCards::Setup starts by hiding both cards, so it may run only when the tournament's Setup
  // returns false; otherwise it would wipe what that one has just shown.
  if (!RainbowRushCards(window).Setup()) RushCards::Setup(window);
}

WinCounter::Item WonInRush(const M3GameSession& session) {
  const RainbowRush* const rush = session.FindLastAttachedRainbowRush();
  // An empty item stands for no counter: no rush was attached to the session, the player has not
  // joined it, or it is already over.
  if (!rush || !rush->IsStarted() || rush->IsCompleted()) return {};
  return {"icons/you_won_screen_icons/rainbow_rush_yws", rush->last_score()};
}

std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const RainbowRushHub& hub) {
  // Null tells the caller that the reason belongs to another activity.
  if (reason != EnumLocalNotification::TmntRainbowRushFinished) return nullptr;
  return std::make_unique<NotificationSchedulerRainbowRushFinished>(NotificationsUtility::LocalTime, hub, delay);
}

}  // namespace

// The hold flag is passed by address, so the system and UIRainbowRushHelper share one variable.
// The other callbacks either capture the hub or find what they need through their arguments.
SideActivity MakeSideActivity(RainbowRushHub& hub) {
  return {.name = "rainbow rushes",
          .saved = {{&hub, {Rows<&DataGame::rush_scores>(), Rows<&DataGame::rushes>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = CheckRainbowRushes,
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .show_cards = ShowCards,
          .win_counters = {{WinCounter::Kind::Race, WonInRush}},
          .bundles_of = DLCActivity::RainbowRush,
          .bundles = [&hub](const auto&) { return std::make_shared<RainbowRushDLCDeps>(hub); },
          .check_fullscreen_dialog = UIRainbowRushHelper::CheckFullscreenDialog,
          .hold_fullscreen_dialog = &UIRainbowRushHelper::hold_check_fullscreen_dialog,
          .notification = [&hub](auto reason, auto delay) { return Notification(reason, delay, hub); }};
}

}  // namespace game
