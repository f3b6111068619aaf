/*
 * Joins the tournaments to the common machinery of side activities. MakeSideActivity returns a
 * record of callbacks around one TmntHub, and the helpers above it do the work behind them. For a
 * level session, the followers callback picks the tournaments that may attach, and WonInRush and
 * WonInTournament turn their results into items for the win counters. Beside these stand the
 * regular sync, the bundle lists and the local notifications. The record keeps references and
 * pointers to the hub, so the hub must outlive it.
 */
#include "common/side_activities.h"
#include "competitions/competition_windows.h"
#include "competitions/shared/fixed_bundles.h"
#include "competitions/tournaments/bakery_marathon_cards.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_hub.h"
#include "competitions/tournaments/tmnt_reminders.h"
#include "match3/flow/level_sequence.h"
#include "match3/session/game_session.h"
#include "net/content/dlc_resolvers.h"
#include "records/settings/notifications_enums.h"
#include "save/saved_rows.h"
#include "services/notifications/notifications_utility.h"

namespace game {
namespace {

// Each call of the bundles callback makes a new one. It reads hub.available when it is asked, so
// its lists follow the tournaments of that moment and not those of its creation.
class TmntDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit TmntDLCDeps(const TmntHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;
  void ResolveDependenciesForIncoming(BundleNames& out_list) const override;

 private:
  const TmntHub& hub;
};

void TmntDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  AppendFixedLists(hub.available, out_list, ALL);
}

void TmntDLCDeps::ResolveDependenciesForIncoming(BundleNames& out_list) const {
  // While reminders are paused, nothing is added for incoming tournaments.
  if (hub.IsRemindOnPause()) return;
  // A tournament counts as incoming until the player has been welcomed to it, in either of the two
  // ways, or until it is finished.
  AppendFixedLists(hub.available, out_list, [this](const ITmnt& tmnt) {
    return !TmntExtensions::HasWelcomed(tmnt, hub) && !TmntExtensions::HasWelcomedForNewbie(tmnt, hub) &&
           !TmntExtensions::IsFinished(tmnt);
  });
}

// A tournament bound to one sequence is decided by the id alone, and CanBeUsedInTmnt is not asked.
// For the others the sequence must be usable in tournaments, except that the bakery marathon also
// takes any bonus sequence.
bool IsCompatibleWithSequence(const ITmnt& tmnt, const LevelSequence& levels) {
  // ITmntForLevelSequence is no base of ITmnt, so the cast goes across the object, and null means
  // that the tournament is not bound.
  if (const auto* bound = dynamic_cast<const ITmntForLevelSequence*>(&tmnt))
    return bound->GetLevelSequenceId() == levels.id;
  return levels.CanBeUsedInTmnt() || (levels.is_bonus && dynamic_cast<const TmntBakeryMarathon*>(&tmnt));
}

// A level that begins while the results are counted comes too late for them. Champions play on: their levels have no
// other use.
bool ComesTooLate(const ITmnt& tmnt) {
  return TmntExtensions::IsBeingCounted(tmnt) && tmnt.Info().type != EnumTmntType::Champs;
}

// A session without a level sequence attaches no tournament. The null test has to stay before
// IsCompatibleWithSequence, which takes a reference.
bool IsAttachable(const ITmnt& tmnt, const M3GameSession& session) {
  const LevelSequence* const levels = session.GetLevelSequence();
  return TmntExtensions::IsActive(tmnt) && !ComesTooLate(tmnt) && tmnt.IsAllowed() && levels &&
         IsCompatibleWithSequence(tmnt, *levels);
}

// The flag comes by reference because it must remember its last time between frames. It lives
// inside the check callback, which is mutable for that reason. Offline frames return before asking
// it, so they do not use up an interval.
void CheckTmnts(TmntHub& hub, const SideActivityFrame& frame, TimeIntervalFlag& last_incoming_annotation_check) {
  if (!frame.is_online) return;
  frame.SyncEvery(20);
  if (last_incoming_annotation_check.Passed(frame.real_time)) hub.CheckIncomingAnnotation();
}

WinCounter::Item Won(const char* icon, std::uint32_t amount) {
  return {std::string("icons/you_won_screen_icons/") + icon, amount};
}

// The amount stays 0 unless the last attached rush has been started and not completed, and the
// level belongs to a sequence for tournaments.
WinCounter::Item WonInRush(const M3GameSession& session) {
  const auto* const rush = session.FindLastAttachedTmnt<TmntRainbowRush>();
  const bool counts =
      rush && rush->IsStarted() && !rush->IsCompleted() && session.GetLevelSequence()->CanBeUsedInTmnt();
  return Won("rainbow_rush_yws", counts ? rush->last_score() : 0);
}

// Returns one item, and the first match in this order wins. If an individual tournament counts
// with a last_score of 0 and a club tournament counts too, the first is passed over and the result
// is "tournament_yws" with 1. Moving a test therefore changes what the player sees when several
// tournaments count the same level.
WinCounter::Item WonInTournament(const M3GameSession& session) {
  if (!session.GetLevelSequence()->CanBeUsedInTmnt()) return {};
  const auto* const individual = TmntExtensions::FindCounting<TmntIndividual>(session);
  if (individual && individual->last_score > 0) return Won("assembly_yws", individual->last_score);
  if (TmntExtensions::FindCounting<TmntClubs>(session)) return Won("tournament_yws", 1);
  const auto* const bugz = TmntExtensions::FindCounting<TmntBugz>(session);
  if (bugz && bugz->last_score > 0) return Won("garden_walk_yws", bugz->last_score);
  if (TmntExtensions::FindCounting<TmntChest>(session)) return Won("cache_yws", 1);
  // The comparison turns into 1 or 0, so when nothing counts the item has the marathon's icon and
  // an amount of 0.
  return Won("bakery_marathon_yws", TmntExtensions::FindCounting<TmntBakeryMarathon>(session) != nullptr);
}

// Gives null for a reason that has no case here, so the caller has to expect it.
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const TmntHub& hub) {
  using enum EnumTmntType;
  const auto goes_on = [&](EnumTmntType type, std::int32_t day) {
    return std::make_unique<NotificationSchedulerTmntContinues>(NotificationsUtility::LocalTime, hub, type, delay, day);
  };
  const auto reward_is_near = [&](std::int32_t reward, std::int32_t medals_left) {
    return std::make_unique<NotificationSchedulerTmntIndividualInterimReward>(NotificationsUtility::LocalTime, hub,
                                                                              delay, reward, medals_left);
  };
  switch (reason) {
    using enum EnumLocalNotification;
    using enum NotificationSchedulerTmntContinues::Day;
    case TmntIndividualFinished:
      return std::make_unique<NotificationSchedulerTmntFinished>(NotificationsUtility::LocalTime, hub, Individual,
                                                                 delay);
    case TmntIndividualContinues: return goes_on(Individual, ANY_DAY);
    // Days are numbered from 0, which makes the second day 1.
    case TmntClubContinuesSecondDay: return goes_on(Clubs, 1);
    case TmntClubContinuesLastDay: return goes_on(Clubs, LAST_DAY);
    // Rewards are numbered from 0 too: the first goes with 1 medal left, the second with 5 and the
    // third with 10.
    case TmntIndividualFirstInterimRewardMedalsLeft: return reward_is_near(0, 1);
    case TmntIndividualSecondInterimRewardMedalsLeft: return reward_is_near(1, 5);
    case TmntIndividualThirdInterimRewardMedalsLeft: return reward_is_near(2, 10);
    default: return nullptr;
  }
}

}  // namespace

SideActivity MakeSideActivity(TmntHub& hub) {
  return {
      .name = "tournaments",
      .saved = {{&hub, {Rows<&DataGame::tmnt_metrics>(), Rows<&DataGame::tmnt_rewards>(), Rows<&DataGame::tmnt>()}}},
      .on_device = &hub,
      .sync = [&hub] { return hub.Sync(false); },
      .check = [&hub, last_incoming_annotation_check = TimeIntervalFlag(3600)](
                   const auto& frame) mutable { CheckTmnts(hub, frame, last_incoming_annotation_check); },
      .followers =
          [&hub](const M3GameSession& session) {
            // The followers are plain pointers in the order of hub.available. The list is empty
            // when no tournament fits the session.
            LevelFollowers followers;
            for (ITmnt* tmnt : hub.available)
              if (IsAttachable(*tmnt, session)) followers.push_back(tmnt);
            return followers;
          },
      .show_cards = BakeryMarathonCards::Setup,
      .win_counters = {{WinCounter::Kind::Race, WonInRush}, {WinCounter::Kind::Tournament, WonInTournament}},
      .on_victory = QueueTmntMedals,
      .turn_after_level = 0,
      .is_in_rich_summary = true,
      .bundles_of = DLCActivity::Tmnt,
      .bundles = [&hub](const auto&) { return std::make_shared<TmntDLCDeps>(hub); },
      .check_fullscreen_dialog = UITmntHelper::CheckFullscreenDialog,
      .hold_fullscreen_dialog = &UITmntHelper::hold_check_fullscreen_dialog,
      .notification = [&hub](auto reason, auto delay) { return Notification(reason, delay, hub); }};
}

}  // namespace game
