/*
 * Plugs the regatta into the side activities through one table of callbacks. Some work from the
 * hub: syncing, bundles, notifications, and the choice of regattas that follow a level. The others
 * get a session and ask it for the last attached regatta, and without one they do nothing or
 * return an empty item.
 */
#include "common/side_activities.h"
#include "competitions/regatta/regatta_cards.h"
#include "competitions/regatta/regatta_helper.h"
#include "competitions/regatta/regatta_hub.h"
#include "competitions/regatta/round_notification.h"
#include "competitions/shared/fixed_bundles.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "records/settings/notifications_enums.h"
#include "save/saved_rows.h"
#include "services/notifications/notifications_utility.h"

namespace game {
namespace {

class RegattaDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RegattaDLCDeps(const RegattaHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const RegattaHub& hub;
};

void RegattaDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, ALL);
}

// Adds nothing while the hub's reminders are on pause. Unlike ResolveDependencies, it filters out
// regattas that are finished or timed out.
void RegattaDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  if (hub.IsRemindOnPause()) return;
  AppendFixedLists(hub.available, out_list, [](const Regatta& regatta) { return !regatta.IsFinishedOrTimeout(); });
}

void CheckRegattas(const SideActivityFrame& frame) {
  if (frame.is_online) frame.SyncEvery(20);
}

// The regatta that the house shows comes first: of several, a level's windows speak of that one.
LevelFollowers FollowersOf(const M3GameSession& session, const RegattaHub& hub) {
  // The sequence may be null, and then nothing follows the level. With A, B and C available, all
  // active and allowed, and B returned by FindAllowed, the list grows as A, then B A, then B A C:
  // the others keep the hub's order behind it.
  const LevelSequence* const levels = session.GetLevelSequence();
  LevelFollowers followers;
  if (levels && levels->CanBeUsedInRegatta())
    for (Regatta* regatta : hub.available)
      if (regatta->IsActive() && regatta->IsAllowed())
        followers.insert(regatta == hub.FindAllowed() ? followers.begin() : followers.end(), regatta);
  return followers;
}

// An attached regatta is not enough: the counter item stays empty until the player has joined a
// round.
WinCounter::Item WonInRegatta(const M3GameSession& session) {
  const Regatta* const regatta = session.FindLastAttachedRegatta();
  if (!regatta || !regatta->IsJoinedRound()) return {};
  return {"icons/you_won_screen_icons/royal_regatta_yws", regatta->my_last_claimed_score};
}

void SyncRound(const M3GameSession& session) {
  if (const Regatta* const regatta = session.FindLastAttachedRegatta()) regatta->SyncRound();
}

void QueueVictory(UIQueue& queue, M3GameSession& session) {
  if (Regatta* const regatta = session.FindLastAttachedRegatta()) regatta->EnqueueUIM3Victory(queue, session);
}

void QueueLoss(UIQueue& queue, M3GameSession& session) {
  if (Regatta* const regatta = session.FindLastAttachedRegatta()) regatta->EnqueueUIM3Loss(queue, session);
}

// Each reason is tied to a fixed stage id, 2 or 3, and a reason that is neither gets null. A
// reminder for another stage needs its own reason and id here.
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const RegattaHub& hub) {
  using enum EnumLocalNotification;
  const auto remind_of = [&](std::uint32_t stage) {
    return std::make_unique<NotificationSchedulerRegattaRoundStart>(NotificationsUtility::LocalTime, hub, delay, stage);
  };
  if (reason == RoyalRegattaSecondRoundStart) return remind_of(2);
  if (reason == RoyalRegattaFinalRoundStart) return remind_of(3);
  return nullptr;
}

}  // namespace

// The table keeps pointers and references to the hub, and so do the resolvers and schedulers that
// it makes. The hub has to outlive them all.
SideActivity MakeSideActivity(RegattaHub& hub) {
  return {.name = "regattas",
          .saved = {{&hub,
                     {Rows<&DataGame::regattas>(), Rows<&DataGame::regatta_scores>(),
                      Rows<&DataGame::regatta_last_seen_scores>()}}},
          .on_device = &hub,
          .sync = [&hub] { return hub.Sync(false); },
          .check = CheckRegattas,
          .followers = [&hub](const M3GameSession& session) { return FollowersOf(session, hub); },
          .show_cards = RegattaCards::Setup,
          .win_counters = {{WinCounter::Kind::Race, WonInRegatta}},
          .before_summary = SyncRound,
          .on_victory = QueueVictory,
          .on_loss = QueueLoss,
          .turn_after_level = 3,
          .bundles_of = DLCActivity::Regatta,
          .bundles = [&hub](const auto&) { return std::make_shared<RegattaDLCDeps>(hub); },
          .check_fullscreen_dialog = UIRegattaHelper::CheckFullscreenDialog,
          .hold_fullscreen_dialog = &UIRegattaHelper::hold_check_fullscreen_dialog,
          .notification = [&hub](auto reason, auto delay) { return Notification(reason, delay, hub); }};
}

}  // namespace game
