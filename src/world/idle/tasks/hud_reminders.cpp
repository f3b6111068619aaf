/*
 * Builds the sequence of reminders that runs once the HUD is open. Most of them are HudReminder
 * rows, each a set of functions that say when it is due, how it shows and how it ends, and
 * RowReminder turns such a row into a task. HUDRemindersSequence fixes their order, in which an
 * earlier reminder can use up the showing that later ones share. Around them, two HoldNodes keep
 * side activities and special offers from opening windows in between.
 */
#include "world/idle/tasks/hud_reminders.h"

#include <algorithm>

#include "account/account_windows.h"
#include "account/rating/rate_game_reminder.h"
#include "account/social/facebook_login_reward.h"
#include "account/social/facebook_network.h"
#include "analytics/ab_testing.h"
#include "clubs/club_windows.h"
#include "clubs/clubs_hub.h"
#include "common/g.h"
#include "common/side_activities.h"
#include "events/gvnt_hub.h"
#include "match3/mode/game_mode_m3.h"
#include "match3/mode/new_boosters.h"
#include "match3/session/game_session.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/mail/news.h"
#include "records/offers/base.h"
#include "script/runtime/task_manager.h"
#include "shop/ads/rewards/ads_surprise_box_reward.h"
#include "shop/ads/rewards/ads_video_chest_reward.h"
#include "shop/billing/billing.h"
#include "shop/offer_surprise_box_reward.h"
#include "shop/offers.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/shop_windows.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/idle/tasks/feature_reminders.h"
#include "world/idle/tasks/hud_tasks.h"

namespace game {
namespace {

using Proceed = const EnterIdleTask::Action&;

// Maps a row onto the hooks of the limited reminder. A row ends through the callback given to
// show, through its is_running, or through the base's patience.
class RowReminder final : public EnterIdleTaskForLimitedRemind {
 public:
  explicit RowReminder(HudReminder row) : row(std::move(row)) {}

 private:
  // An earned row ignores the shared limit: after one showing an ordinary row fails here, while an
  // earned one still runs.
  bool LimitIsReached() const override { return !row.is_earned && EnterIdleTaskForLimitedRemind::LimitIsReached(); }
  // An earned row can show when the limit is already full, so the count must not be pushed beyond
  // its maximum.
  void ConsiderInLimit() override { G::self->uis_showing_limiter->IncIfNotMax(); }
  // The player may have found something to do in the HUD meanwhile, like a video.
  bool IsDue() override {
    // The order matters: the budget is asked only for a row that is otherwise ready to show.
    return !UI::RequiresUserInteraction() && row.is_due() &&
           (!row.attention || G::self->ui_attention->Allow(*row.attention));
  }
  // Without is_running this stays false, and the row has to call proceed.
  bool IsOver() override { return row.is_running && !row.is_running(); }

  void Remind() override {
    // Paid before the window opens, so the budget is spent even if show throws, unlike the shared
    // showing.
    if (row.attention) G::self->ui_attention->Paid(*row.attention);
    UI::NeedSendStats();
    row.show(ProceedLater());
    UI::NotNeedSendStats();
  }

  const HudReminder row;
};

// Holds something back until the sequence around it ends.
class HoldNode final : public BehaviorTreeTerminalNode {
 public:
  explicit HoldNode(void (*hold)(bool)) : hold(hold) {}
  // The hold begins when the sequence reaches this node, and defer gives it back.
  void init() override { hold(true); }
  void defer() override { hold(false); }

 private:
  void (*const hold)(bool);
};

// Activities whose hold_fullscreen_dialog is null offer no such flag and are passed over.
void HoldSideActivities(bool hold) {
  for (const auto& activity : G::self->side_activities->Entries())
    if (activity->hold_fullscreen_dialog) *activity->hold_fullscreen_dialog = hold;
}
void HoldSpecialOffersNode(bool hold) {
  G::self->idle_mode->HoldSpecialOffers(hold);
}

bool Exists(const char* window) {
  return UI::FindActiveWindow(WindowClass::Named(window), UI::Any) != nullptr;
}

// May be null, so callers test it before they read from it.
const M3GameSession* LastAttempt() {
  return G::self->idle_mode->m3_mode->last_game;
}

HudReminder PresentStartBooster() {
  // The result needs no check here: is_due has just found a booster, and show follows within the
  // same init.
  const auto show = [](Proceed proceed) { PresentNewBooster(*FindNewBooster(M3BoosterUseType::Starting), proceed); };
  return {.is_due = [] { return LastAttempt() && FindNewBooster(M3BoosterUseType::Starting); }, .show = show};
}

HudReminder RemindSurpriseBox() {
  const auto is_due = [] {
    const AdsSurpriseBoxReward& box = *G::self->idle_mode->ads_surprise_box_reward;
    return box.IsAvailable() && box.ProgressIsReached() && LastAttempt();
  };
  const auto show = [](Proceed proceed) { OfferSurpriseBox(*G::self->idle_mode->ads_surprise_box_reward, proceed); };
  // Earned, so it shows even when another reminder has had the shared turn.
  return {.is_due = is_due, .show = show, .is_earned = true};
}

// FindFullOfferBox returns a box that is yet to be opened: its offer doesn't run.
const OfferSurpriseBoxReward* FindFullOfferBox() {
  for (const auto& box : G::self->idle_mode->offer_surprise_box_reward)
    if (box->IsAvailable() && box->ProgressIsReached() && !G::self->special_offers->ActiveOfferById(box->GetOffer().id))
      return box.get();
  return nullptr;
}

// Offers differ in when they call back, and some never do.
HudReminder RemindOfferSurpriseBox() {
  const auto show = [](Proceed) {
    SpecialOffersManager& offers = *G::self->special_offers;
    auto* const regular = offers.GetSubManager<SpecialOffersSubManagerRegular>();
    SpecialOffer* const offer = offers.OfferByProtoId(FindFullOfferBox()->GetOffer().id);
    // Returning without a window is fine: is_running then finds nothing that waits for the player,
    // and the step ends at a later tick.
    if (!regular || !offer) return;
    // Once the offer is active, FindFullOfferBox passes over its box, so the same box is not
    // offered again while it runs.
    regular->ForceStart(*offer);
    offer->ShowOfferWindow(nullptr);
  };
  // Its time begins now, so the store must be there.
  return {.is_due = [] { return LastAttempt() && G::self->billing->IsReady() && FindFullOfferBox(); },
          .show = show,
          .is_running = UI::RequiresUserInteraction,
          .is_earned = true};
}

HudReminder RemindClubs() {
  const auto show = [](Proceed proceed) {
    ClubsHub& clubs = *G::self->clubs_hub;
    // With both flags set, this clears the join flag and returns, so the change flag stays up for
    // a later turn.
    if (std::exchange(clubs.force_join_available, false)) return UrgeToJoinClub(proceed);
    clubs.force_change_available = false;
    UrgeToChangeClub(EnumJoinClubFunnelOpenUI::ForceChange, proceed);
  };
  // A player may have asked a private club to let them in before the suggestion had its turn.
  const auto is_due = [] {
    const ClubsHub& clubs = *G::self->clubs_hub;
    // Requests still active at this moment hold back the suggestion to join, but not the one to
    // change.
    const auto requests =
        G::self->limits->GetAllActiveRelated(EnumLimit::club_priv_club_join_request, G::GetTimeStamp());
    return clubs.force_change_available || (clubs.force_join_available && requests.empty());
  };
  return {.is_due = is_due, .show = show, .attention = EnumUIAttentionGroup::CLUBS_FORCE_JOIN};
}

HudReminder RemindAdChestReward() {
  static constexpr EnumLimit COOLDOWN = EnumLimit::ads_video_chest_reminder_cooldown;
  const auto is_due = [] {
    const G& g = *G::self;
    const AdsVideoChestReward& chest = *g.idle_mode->ads_video_chest_reward;
    return g.ab_testing->GetGroupFromConf("@ab_tests/ad_monetization") < 1 && LastAttempt() &&
           !g.limits->IsMax(COOLDOWN) && chest.IsUnlocked() && chest.IsAvailable();
  };
  const auto show = [](Proceed) {
    // The pause starts as the window opens, so a player who closes it at once is not asked again
    // until it is over.
    G::self->limits->IncIfNotMax(COOLDOWN, G::GetTimeStamp());
    UI::OpenSync(WindowClass::Named("UIAdsChest"));
  };
  // Since show does not call proceed, the step lasts while either window exists, including the
  // passage from the chest offer to its reward.
  const auto is_running = [] {
    return UI::RequiresUserInteraction() || Exists("UIChestReward") || Exists("UIAdsChest");
  };
  return {.is_due = is_due, .show = show, .attention = EnumUIAttentionGroup::ADS_CHEST, .is_running = is_running};
}

HudReminder RemindFacebookLoginReward() {
  const auto is_due = [] {
    const G& g = *G::self;
    const FacebookLoginReward& reward = *g.facebook_login_reward;
    // Unread news comes first: the invitation waits until none is left.
    return !reward.AdvertUIWasShown() && !reward.IsClaimed() && g.facebook()->IsAvailable() &&
           !g.FacebookIsConnected() && reward.ReminderIsUnlocked() && g.news->CountUnreadNews() == 0 &&
           !UI::RequiresUserInteraction();
  };
  return {.is_due = is_due, .show = InviteToFacebook, .attention = EnumUIAttentionGroup::FACEBOOK_LOGIN_REWARD};
}

HudReminder RemindRateGame() {
  const auto is_due = [] {
    const RateGameReminder& reminder = *G::self->rate_game_reminder;
    // The null check goes first, so without an attempt there is no win and no request for a
    // rating.
    const bool has_won = LastAttempt() && LastAttempt()->is_win;
    return !reminder.IsGameRated() && reminder.IsUnlock() && has_won && reminder.IsReady() &&
           !UI::RequiresUserInteraction();
  };
  return {.is_due = is_due, .show = AskForRating, .attention = EnumUIAttentionGroup::RATE_GAME};
}

}  // namespace

NodePtr MakeReminder(HudReminder row) {
  return MakeNode<RowReminder>(std::move(row));
}

NodePtr HUDRemindersSequence() {
  // Asked once, while the sequence is built, and not again at each run. The event reminder shares
  // the single showing, so its place decides its chances: first when an event ends soon, behind
  // the other sharers otherwise.
  const bool event_ends_soon = GvntExtensions::HasSoonFinishingGvnt(*G::self->gvnt_hub);
  // A reminder that is not due fails, and skipping failures lets the next one have its turn. The
  // wait for the open HUD stands before them all.
  auto reminders = Script::SeqSkipFailures(MakeNode<HUDAwaitFullOpen>());
  if (event_ends_soon) reminders->addChild(MakeNode<RemindGvnt>());
  reminders->addChild(MakeReminder(PresentStartBooster()));
  reminders->addChild(MakeReminder(RemindSurpriseBox()));
  reminders->addChild(MakeReminder(RemindOfferSurpriseBox()));
  reminders->addChild(MakeReminder(RemindClubs()));
  reminders->addChild(MakeReminder(RemindAdChestReward()));
  for (auto& reminder : SideActivities::AllAnswers(&SideActivity::hud_reminder, "the HUD"))
    reminders->addChild(std::move(reminder));
  reminders->addChild(MakeReminder(RemindFacebookLoginReward()));
  reminders->addChild(MakeReminder(RemindRateGame()));
  if (!event_ends_soon) reminders->addChild(MakeNode<RemindGvnt>());
  // This one does not derive from the limited reminders, so it can run even after the shared
  // showing is used up.
  reminders->addChild(MakeNode<RemindMesaPlay>(MesaUIPlayReminderType::DuringIdleHUD));

  // The holds sit in the outer sequence, so they last until the whole inner one is done and not
  // just until the next reminder.
  return Script::Seq(MakeNode<HoldNode>(HoldSideActivities), MakeNode<HoldNode>(HoldSpecialOffersNode),
                     std::move(reminders));
}

}  // namespace game
