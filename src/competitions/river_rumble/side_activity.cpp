/*
 * Connects the river rumbles to the game's general side activities. MakeSideActivity fills a
 * description with small functions, and through these the game saves, syncs and ticks the hub,
 * lets a contest follow a level, warns before one, and asks for windows, bundles and reminders.
 * They all work on the same RiverRumbleHub, which is held by reference and must outlive the
 * description and what is made from it.
 */
#include "common/g.h"
#include "common/side_activities.h"
#include "competitions/river_rumble/river_rumble_card.h"
#include "competitions/river_rumble/river_rumble_hub.h"
#include "competitions/river_rumble/river_rumble_reminders.h"
#include "competitions/river_rumble/windows/ui_river_rumble_notices.h"
#include "match3/flow/level_sequence_manager.h"
#include "net/content/dlc_resolvers.h"
#include "records/competitions/river_rumble.h"
#include "records/progression/conditional_rewards_enums.h"
#include "records/settings/notifications_enums.h"
#include "save/configs.h"
#include "save/saved_rows.h"
#include "services/notifications/notifications_utility.h"
#include "world/idle/activities/script_game_activity.h"

namespace game {
namespace {

// Reads the hub's timetable when it is asked, not when it is made, so its answer follows each new
// timetable.
class RiverRumbleDLCDeps final : public ISideActivityDLCResolver {
 public:
  explicit RiverRumbleDLCDeps(const RiverRumbleHub& hub) : hub(hub) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const RiverRumbleHub& hub;
};

void RiverRumbleDLCDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const RiverRumbleTimetableItem& item : hub.timetable) {
    // The sum is taken in 64 bits because a 32-bit one could wrap: 4294967000 + 1000 would become
    // 704 and look long past. Contests that have yet to start pass too, so their bundles can be
    // had in advance.
    if (std::uint64_t{item.start_stamp} + item.duration < G::GetTimeStamp()) continue;
    const auto* const proto = G::self->conf->Find<ProtoRiverRumble>(item.proto_id);
    if (proto && hub.IsAvailableStartAB(*proto)) AppendNames(out_list, proto->dlc_deps);
  }
}

// A contest on the champions' levels warns before a level of the house.
bool WarnBeforeLevel(const RiverRumbleHub& hub, const LevelSequence& levels, std::function<void()> play,
                     std::function<void()> cancel) {
  const RiverRumble* const rumble = hub.FindFirstActive();
  // False means that no window was opened and the caller has to start the level itself. After
  // true, the level waits for the warning to call play or cancel.
  if (!rumble || rumble->sequence != EnumRiverRumbleSequence::HighSociety) return false;
  // Once the main sequence is complete, nothing is left to be warned of.
  if (!levels.is_main || G::self->m3_levels->GetMainSequence()->IsComplete()) return false;
  UIRiverRumbleWarning::Show(*rumble, std::move(play), std::move(cancel));
  return true;
}

// The tutorial goes first, and CheckUI is asked only if it had nothing to show, so one call opens
// for one of them at most.
bool CheckShowRiverRumbleFullscreenDialog(RiverRumbleHub& hub) {
  return IdleReadyForActivity::Success() && (hub.CheckIntroTutorial(false) || hub.CheckUI());
}

// Only the servers know when a contest starts, so none is announced on the device.
std::unique_ptr<NotificationScheduler> Notification(EnumLocalNotification reason, std::uint32_t delay,
                                                    const RiverRumbleHub& hub) {
  using enum EnumLocalNotification;
  using Scheduler = NotificationSchedulerRiverRumble;
  const auto remind = [&](Scheduler::FindMoment find_moment) {
    return std::make_unique<Scheduler>(NotificationsUtility::LocalTime, hub, delay, find_moment);
  };
  if (reason == NotificationSchedulerRiverRumbleBeforeFinish) return remind(Scheduler::BeforeFinish);
  if (reason == NotificationSchedulerRiverRumbleAfterDefeat) return remind(Scheduler::AfterDefeat);
  // Any other reason belongs to another activity and gets no scheduler from here.
  return nullptr;
}

}  // namespace

// The functions in the description capture the hub by reference, except for the cards' Setup,
// which is passed as it is.
SideActivity MakeSideActivity(RiverRumbleHub& hub) {
  const auto CheckRiverRumble = [&hub](const SideActivityFrame&) { hub.Tick(); };
  return {.name = "river rumbles",
          .saved = {{&hub, {Rows<&DataGame::rumble_rivers, NAMES<ProtoRiverRumble, &DataRiverRumble::proto_id>>()}}},
          .on_device = &hub,
          .needs_story = true,
          .sync = [&hub] { return hub.Sync(); },
          .check = CheckRiverRumble,
          .followers = [&hub](const M3GameSession& session) -> LevelFollowers {
            RiverRumble* const rumble = hub.FindFirstActive();
            // CanSkipSession comes last because it needs a contest. One that is already won or
            // lost follows no level, so it can't be decided twice.
            if (!rumble || !rumble->IsUndecided() || RiverRumbleHub::CanSkipSession(&session, rumble)) return {};
            return {rumble};
          },
          .warn_before_level = [&hub](const LevelSequence& levels, auto play,
                                      auto cancel) { return WarnBeforeLevel(hub, levels, play, cancel); },
          .show_cards = RiverRumbleCard::Setup,
          .on_victory = [&hub](UIQueue& queue, auto& session) { hub.EnqueueUIM3Victory(queue, session); },
          .on_loss = [&hub](UIQueue& queue, auto& session) { hub.EnqueueUIM3Loss(queue, session); },
          .turn_after_level = 4,
          .bundles_of = DLCActivity::RiverRumble,
          .bundles = [&hub](const auto&) { return std::make_shared<RiverRumbleDLCDeps>(hub); },
          .type = EnumActivityType::RiverRumble,
          .check_competitive_dialog = [&hub](auto&) { return CheckShowRiverRumbleFullscreenDialog(hub); },
          .notification = [&hub](auto reason, auto delay) { return Notification(reason, delay, hub); }};
}

}  // namespace game
