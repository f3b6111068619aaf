// Windows that tournaments show in the house unasked, one at a time: welcomes, a race that is over, rewards, a new
// league, announcements, and reminders of the tables.
#include <algorithm>

#include "analytics/game_analytics.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/l.h"
#include "competitions/tournaments/tmnt_helper.h"
#include "competitions/tournaments/tmnt_windows.h"
#include "core/text/format.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "progression/inventory/inventory.h"
#include "progression/rewards/conditional_rewards.h"
#include "records/analytics/competition_events.h"
#include "script/runtime/task_manager.h"
#include "tutorials/tutorial.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/ui.h"
#include "world/idle/activities/script_game_activity.h"
#include "world/idle/game_mode_idle.h"

namespace game {
namespace {

using enum EnumUIAttentionGroup;

// Supplies the status of the content that tournaments need. CheckShowFullscreenDialog asks the
// lock before it looks for a window.
class TmntDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckIncomingEssentials(DLCDependencies::Activity::Tmnt);
  }
};

// Returns a pointer into the configuration's own vector, or null for an unknown id.
// ShowMilestoneCongrats subtracts milestones.data() from it to get an index, so it must not point
// to a copy.
const ConfTmntChestMilestone* FindMilestone(const TmntHub& hub, std::uint32_t id) {
  const auto& milestones = hub.config().chest.milestones;
  const auto found = std::ranges::find(milestones, id, &ConfTmntChestMilestone::id);
  return found == milestones.end() ? nullptr : &*found;
}

// Indexes 0, 1 and 2 give modes 1, 2 and 3, and from index 3 on the mode stays 4. The values of
// LockboxMode must keep to this numbering.
UITmntRewardCongrats::LockboxMode BoxOfPlace(std::uint32_t place_idx) {
  return UITmntRewardCongrats::LockboxMode(std::min(place_idx + 1, 4u));
}

constexpr std::int32_t GOAL_LOOKS = 4;  // of the layout tournaments/goal_icon

// LookOfNextGoal is that of its icon on the way of golden medals, where the last goal has the last look.
std::int32_t LookOfNextGoal(const TmntIndividual& tmnt, EnumTmntIndividualLeague league) {
  // With 3 goals, indexes 0 to 2 get looks 1 to 3. With 6 goals, indexes 0 to 2 would give -2 to 0
  // and are held at 0, and index 5 gets look 3. The size is cast to a signed type so that the
  // difference can go below zero. Without an unclaimed goal the look is 0.
  const TmntIndividual::GoldenGoal goal = tmnt.GetUnclaimedGoldenMedalsReward(league);
  return goal.reward ? std::max(0, GOAL_LOOKS - std::int32_t(tmnt.GetGoldenMedalsRewards(league)->size()) + goal.index)
                     : 0;
}

}  // namespace

// The order matters: the last call can claim rewards and change limits, so it must not run while
// dialogs are held or may not come.
bool UITmntHelper::CheckFullscreenDialog() {
  return !hold_check_fullscreen_dialog && FullscreenDialogMayCome() && CheckShowFullscreenDialog();
}

// While their content is missing nobody else gets the screen.
bool UITmntHelper::CheckShowFullscreenDialog() {
  static TmntDLCLock dlc_lock;
  TmntHub& hub = *G::self->tmnt_hub;
  // The first check to return true ends the pass, so the order here is the priority, and what
  // stands further down waits for a later call. A check that returns false may still have done
  // work: CheckRewards can add items without a window.
  return dlc_lock.CheckLocked() || CheckWelcomes() || CheckRewards(hub) ||
         UITmntNewLeagueCongrats::ShowIfNeccessary(hub) || TryIncomingAnnouncement(EnumTmntType::Clubs) ||
         TryIncomingAnnouncement(EnumTmntType::Chest) || TryIncomingAnnouncement(EnumTmntType::BakeryMarathon) ||
         CheckReminders();
}

bool UITmntHelper::CheckWelcomes() {
  auto* const marathon = G::self->tmnt_hub->FindAllowed<TmntBakeryMarathon>();
  // The marathon's tutorial goes before the welcome windows. A rainbow race whose time is up is
  // closed here too, ahead of the individual welcome.
  return (marathon && marathon->CheckWelcomeTutorial()) || UITmntBakeryMarathonWelcome::ShowIfNeccessary() ||
         UITmntClubsWelcome::ShowIfNeccessary() || UITmntChestWelcome::ShowIfNeccessary() ||
         UITmntBugzWelcome::ShowIfNeccessary() || UITmntRainbowRushWelcome::ShowIfNeccessary() ||
         UITmntChampsWelcome::ShowIfNeccessary() || TryFinishTmntRainbowRush(*G::self->tmnt_hub) ||
         UITmntIndividualWelcome::ShowIfNeccessary();
}

bool UITmntHelper::CheckReminders() {
  // These come last in the chain, so a reminder appears when nothing above it wanted the screen.
  // The first one may also hand out a participation reward.
  return TryRemindIndividual(*G::self->tmnt_hub) || TryRemind<UITmntClubs>(TMNT_CLUBS_MAIN) ||
         TryRemind<UITmntChest>(TMNT_CHEST_MAIN) || TryRemind<UITmntBakeryMarathon>(TMNT_BAKERY_MARATHON_MAIN) ||
         TryRemind<UITmntBugz>(TMNT_INDIVIDUAL_MAIN, UITmntBugzWelcome::Open) ||
         TryRemindRainbowRush(*G::self->tmnt_hub) || TryRemind<UITmntChamps>(TMNT_CHAMPS_MAIN);
}

// The gate

bool UITmntHelper::TryWelcome(const ITmnt& tmnt, const Action& open, bool welcome_only_for_newbie,
                              EnumUIAttentionGroup attention) {
  if (!CanInvite(tmnt)) return false;
  const TmntInfo& info = tmnt.Info();
  // The first limit is keyed by the tournament's id, so the next tournament of the same type has
  // its own. The newbie limit is keyed by type and is shared by all tournaments of that type.
  return ReminderGate::TryWelcome(
      {.welcomed = {EnumLimit::tmnt_welcomed, info.id},
       .welcomed_for_newbie = {EnumLimit::tmnt_welcom_only_for_newbie, std::uint32_t(info.type)},
       .welcome_only_for_newbie = welcome_only_for_newbie,
       .attention = attention},
      open);
}

bool UITmntHelper::TryRemind(const ITmnt& tmnt, Table table, EnumUIAttentionGroup attention, const Action& welcome) {
  if (!CanInvite(tmnt)) return false;
  const TmntInfo& info = tmnt.Info();
  // This limit is kept per type and silences reminders for all its tournaments, whereas
  // reminder_session below is kept per tournament.
  if (G::self->limits->IsMax({EnumLimit::tmnt_remind, std::uint32_t(info.type)})) return false;
  // The lambda refers to parameters of this function, so it may be called only before TryRemind
  // returns.
  return ReminderGate::TryRemind({.reminded = {EnumLimit::reminder_session, info.id}, .attention = attention}, [&] {
    // A player with no metrics in an active tournament gets the welcome, if the caller gave one.
    // Otherwise the table opens, and the coroutine that loads it is left to run by itself.
    if (welcome && TmntExtensions::IsActive(tmnt) && !G::self->tmnt_hub->HasMetrics(tmnt))
      welcome();
    else
      OpenUIWithRatingPreloading(info.id, table).Forget();
  });
}

// The table has come before its window opens; meanwhile the player may have gone to a level, or opened it.
Task<void> UITmntHelper::OpenUIWithRatingPreloading(std::uint32_t tmnt_id, Table table) {
  TmntHub* const hub = G::self->tmnt_hub.Get();
  // The old hub pointer is compared before it is used again, so a hub that was replaced during a
  // wait is not touched.
  const auto is_in_house = [hub] { return G::self->tmnt_hub.Get() == hub && G::self->idle_mode->entered; };
  co_await hub->Sync(false);
  // The tournament is looked up by id after the sync, since a pointer from before the wait could
  // be out of date.
  const ITmnt* tmnt = is_in_house() ? hub->FindAvailable(tmnt_id) : nullptr;
  if (!tmnt) co_return;
  const TmntRatingsStatus status = co_await hub->GetRatings(*tmnt);
  // A failed request or an empty table ends the attempt without a window.
  if (!status.success || TmntExtensions::IsEmpty(status.ratings.get())) co_return;
  // Waits frame by frame while the interface or a tutorial needs the player. Leaving the house or
  // the table being opened by other means also ends the wait, which is why both are tested again
  // after the loop.
  while (is_in_house() && !table.IsShown() && (UI::RequiresUserInteraction() || G::self->tutorial->IsBusy()))
    co_await NextFrame{};
  if (!is_in_house() || table.IsShown()) co_return;
  // Frames may have passed since the first lookup, so the tournament is found anew. If it is gone,
  // nothing opens.
  if (ITmnt* const latest = hub->FindAvailable(tmnt_id)) table.Open(*latest, status.ratings);
}

bool UITmntHelper::TryIncomingAnnouncement(EnumTmntType type) {
  if (!G::self->clubs_hub->IsAvailableTmntIncAnnotation(*G::self->m3_levels)) return false;
  const TmntInfo* const info = G::self->tmnt_hub->FindIncomingAnnotation(type);
  // The limit is keyed by the tournament's id, so announcing one does not use up the limit of the
  // next of its type.
  return info && ReminderGate::TryAnnounce({EnumLimit::tmnt_incoming_annotation, info->id},
                                           [info] { UITmntIncomingAnnouncement::Open(*info); });
}

bool UITmntHelper::TryFinishTmntRainbowRush(TmntHub& hub) {
  auto* const rush = hub.FindAvailable<TmntRainbowRush>();
  // Exactly 0 seconds left counts as over. A race that has not been started is left alone.
  if (!rush || !rush->IsStarted() || rush->RainbowRushSecondsLeft() > 0) return false;
  // Finish goes before Open, so the window receives a race that is already finished.
  rush->Finish();
  UI::NeedSendStats();
  UITmntRainbowRush::Open(*rush);
  return true;
}

// Reminders

// TryRemindIndividual first thanks a player who has taken part.
bool UITmntHelper::TryRemindIndividual(TmntHub& hub) {
  auto* const tmnt = hub.FindAllowed<TmntIndividual>();
  if (!tmnt) return false;
  const SettledItems reward = tmnt->ParticipationRewardClaim(*G::self->player_inventory);
  // With nothing to thank for, the reminder needs some other pending reward; otherwise the chain
  // moves on to the next tournament.
  if (reward.empty()) return tmnt->HasAnyPendingReward() && TryRemindIndividualWelcome();
  UI::NeedSendStats();
  // The reminder is handed to the window as its follow-up, so the two do not compete for the
  // screen. Its result is dropped, because the window has already claimed this pass.
  UITmntRewardCongrats::OpenForParticipation(reward, [] { TryRemindIndividualWelcome(); });
  return true;
}

bool UITmntHelper::TryRemindIndividualWelcome() {
  return TryRemind<UITmntIndividual>(TMNT_INDIVIDUAL_MAIN, [](TmntIndividual& tmnt) {
    UITmntIndividualWelcome::Open(tmnt, UITmntIndividualWelcome::Mode::WELCOME);
  });
}

bool UITmntHelper::TryRemindRainbowRush(TmntHub& hub) {
  const auto* const rush = hub.FindAllowed<TmntRainbowRush>();
  return rush && !rush->IsClosed() && rush->WasStarted() && TryRemind<UITmntRainbowRush>(TMNT_RAINBOW_RUSH_MAIN);
}

// Rewards

// Each pass takes the rewards of one goal or milestone, or of a place.
bool UITmntHelper::CheckRewards(TmntHub& hub) {
  if (ShowGoalCongrats(hub)) return true;
  const TmntPlace* place = nullptr;
  std::optional<TmntHub::MilestoneItems> rewards;
  // The claim returns the index to go on from, or -1 when no places are left, and fills in place
  // and rewards. A place without rewards is passed over.
  for (std::int32_t idx = 0; (idx = hub.ClaimFinishedPlaceAndRewards(idx, place, rewards)) != -1;)
    if (rewards) {
      // False must mean that nothing has been granted yet, because the items are then added by
      // AddWithoutCongrats. A congratulation that added items and still returned false would pay
      // twice.
      if (ShowCongratsIfNeccessary(hub, *place, *rewards)) return true;
      AddWithoutCongrats(hub, *place, *rewards);
    }
  return false;
}

// The goals for golden medals are handed out by the tournament's icon and table. ShowGoalCongrats hands out those that
// they have not come to before its end.
bool UITmntHelper::ShowGoalCongrats(TmntHub& hub) {
  for (const auto& any : hub.places) {
    // The list holds places of other types too. The casts turn those into null, as they do a
    // tournament that is no longer available, and the loop skips them.
    const auto* const place = dynamic_cast<const TmntPlaceIndividual*>(any.get());
    auto* const tmnt = place ? dynamic_cast<TmntIndividual*>(hub.FindAvailable(place->info.id)) : nullptr;
    if (!tmnt || !TmntExtensions::IsFinished(*tmnt)) continue;
    // The look must be read before the claim, which takes the goal that it is worked out from.
    const std::int32_t look = LookOfNextGoal(*tmnt, place->league);
    const SettledItems items = tmnt->ClaimGoldenMedalsReward(place->league, *G::self->player_inventory);
    if (items.empty()) continue;
    UI::NeedSendStats();
    UITmntRewardCongrats::Open(L::T("Цель за золотые медали достигнута!"), items,
                               UITmntRewardCongrats::LockboxMode::MEDAL_REWARD, {}, look)
        .Forget();
    return true;
  }
  return false;
}

// AddWithoutCongrats adds what the servers grant after the player has been congratulated.
void UITmntHelper::AddWithoutCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards) {
  auto event = GameAnalytics::MakeEvent<EventTmntPlaceReward>();
  event.place = place.place_idx + 1;
  event.tmnt_type = std::int32_t(place.info.type);
  event.tmnt_id = place.info.id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  // Adds the items of all entries, between EventBegin and EventCommit, so that the grants fall
  // within this event. Settle is applied here as well, so the items carry the same conditions as
  // with a window.
  for (const auto& [milestone_id, items] : rewards)
    G::self->player_inventory->Add(Settle(hub, place, milestone_id, items));
  GameAnalytics::EventCommit();
}

bool UITmntHelper::ShowCongratsIfNeccessary(TmntHub& hub, const TmntPlace& place,
                                            const TmntHub::MilestoneItems& rewards) {
  return HasMilestones(place.info.type) ? ShowMilestoneCongrats(hub, place, rewards)
                                        : ShowPlaceCongrats(hub, place, rewards);
}

bool UITmntHelper::ShowMilestoneCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards) {
  const std::uint32_t tmnt_id = place.info.id;
  // Picks the first milestone that has not been congratulated on. If there is none, it returns
  // before anything is added.
  const auto next = std::ranges::find_if(
      rewards, [tmnt_id](const auto& reward) { return !MilestoneCongratsAlreadyShown(tmnt_id, reward.first); });
  if (next == rewards.end()) return false;
  const std::uint32_t milestone_id = next->first;
  const SettledItems items = Settle(hub, place, milestone_id, next->second);

  auto event = GameAnalytics::MakeEvent<EventTmntChestReward>();
  event.tmnt_id = tmnt_id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  G::self->player_inventory->Add(items);
  G::self->conditional_rewards->TryApplyTmntReward(place.info.type, tmnt_id, milestone_id);
  GameAnalytics::EventCommit();
  SetMilestoneCongratsShown(tmnt_id, milestone_id);

  // The id is captured by value because the window calls this after the function has returned. It
  // shows the conditional reward that TryApplyTmntReward may have queued above.
  const auto show_more = [tmnt_id] { ShowConditionalRewardIfNecessary(tmnt_id); };
  const auto& milestones = hub.config().chest.milestones;
  const auto* const milestone = FindMilestone(hub, milestone_id);
  // The milestone listed last in the configuration has a window of its own. The others pass their
  // position as the look, so the third gives 2, and one missing from the configuration gives 0.
  if (!milestones.empty() && milestones.back().id == milestone_id)
    UITmntChestCongrats::Open(L::T("Поздравляем! Все готово к чаепитию! Время начинать!"), items, show_more);
  else
    UITmntRewardCongrats::Open(L::T("Ваша награда за участие в конкурсе \"Чаепитие\"!"), items,
                               UITmntRewardCongrats::LockboxMode::MILESTONE_REWARD, show_more,
                               milestone ? std::int32_t(milestone - milestones.data()) : 0)
        .Forget();
  return true;
}

bool UITmntHelper::ShowPlaceCongrats(TmntHub& hub, const TmntPlace& place, const TmntHub::MilestoneItems& rewards) {
  const std::uint32_t tmnt_id = place.info.id, number = place.place_idx + 1;
  if (CongratsAlreadyShown(tmnt_id)) return false;
  // A reward for a place is stored under key 0, where tournaments with milestones use the
  // milestone's id. Without that entry the place is not marked as shown.
  const auto found = rewards.find(0);
  if (found == rewards.end()) return false;
  // Both early returns are behind, so from here on the items are paid and the result is true.
  // Items that arrive later for the same tournament take the path without a window.
  SetCongratsShown(tmnt_id);
  const SettledItems items = Settle(hub, place, 0, found->second);

  auto event = GameAnalytics::MakeEvent<EventTmntPlaceReward>();
  event.place = number;
  event.tmnt_type = std::int32_t(place.info.type);
  event.tmnt_id = tmnt_id;
  event.ab_group = hub.GetStatsABGroup();
  GameAnalytics::EventBegin(std::move(event));
  G::self->player_inventory->Add(items);
  // Conditional rewards are looked up by the place counted from 1, not by place_idx; for
  // milestones the same argument is the milestone's id.
  G::self->conditional_rewards->TryApplyTmntReward(place.info.type, tmnt_id, number);
  GameAnalytics::EventCommit();
  UI::NeedSendStats();
  UITmntRewardCongrats::Open(Format(L::T("Место {0} в конкурсе \"{1}\"!"), {number, GetHumanName(place.info)}), items,
                             BoxOfPlace(place.place_idx), [tmnt_id] { ShowConditionalRewardIfNecessary(tmnt_id); })
      .Forget();
  return true;
}

// Settle knows that the servers send bare items. Their conditions stand in the configuration.
SettledItems UITmntHelper::Settle(const TmntHub& hub, const TmntPlace& place, std::uint32_t milestone_id,
                                  std::vector<ItemAmount> sent) {
  // Stays null when the configuration lists nothing for this place or milestone. The items are
  // then granted with the conditions they came with.
  const std::vector<ItemAmount>* listed = nullptr;
  if (!HasMilestones(place.info.type))
    listed = TmntExtensions::FindPlaceReward(place.info.type, place, hub.config());
  else if (const auto* const milestone = FindMilestone(hub, milestone_id))  // an update may have removed it
    listed = &milestone->rewards;
  // Conditions are matched before booster boxes are opened, because the list is compared with the
  // items as they were sent.
  if (listed) CorrectRewardsCondition(sent, *listed);
  return Inventory::OpenBoosterBoxIfExists(sent, *G::self->conf);
}

void UITmntHelper::CorrectRewardsCondition(std::vector<ItemAmount>& rewards, const std::vector<ItemAmount>& origs) {
  for (ItemAmount& reward : rewards) {
    // A condition that came with the item is kept.
    if (!VEXAExtensions::IsEmpty(reward.condition)) continue;
    // Both the item and the amount must agree. If 3 and 5 of one item are listed under different
    // conditions, a sent 5 takes the condition of the 5, and a sent 8 stays without one. The first
    // match wins.
    const auto orig = std::ranges::find_if(origs, [&](const ItemAmount& item) {
      return item.proto_id == reward.proto_id && item.amount == reward.amount &&
             !VEXAExtensions::IsEmpty(item.condition);
    });
    if (orig != origs.end()) reward.condition = orig->condition;
  }
}

void UITmntHelper::ShowConditionalRewardIfNecessary(std::uint32_t tmnt_id) {
  // Takes at most one reward off the queue per call, and opens nothing when none is waiting for
  // this tournament.
  if (auto reward = G::self->conditional_rewards->TryDequeueActivityAppliedReward(EnumActivityType::Tmnt, tmnt_id))
    UIConditionalReward::Open(std::move(*reward), {});
}

}  // namespace game
