/*
 * Grants a gift of items for connecting to the social network, once, and keeps the facts that
 * steer its reminders. Whether the gift was claimed and whether its advert was opened live in two
 * switches over the player's limits, while two flags fixed at construction say whether those
 * switches can be relied on. A claim passes from the guard through the switch to the inventory and
 * then to the callback.
 */
#include "account/social/facebook_login_reward.h"

#include <utility>

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "match3/flow/level_sequence_manager.h"
#include "progression/inventory/inventory.h"
#include "records/analytics/reward_events.h"
#include "records/progression/rewards.h"

namespace game {
namespace {

// An empty mark passes, but a named one must have a configuration in the limits; otherwise the
// gift counts as claimed and the advert as shown.
bool CanKeep(const Limits& limits, LimitId mark) {
  return mark.IsEmpty() || limits.TryGetConf(mark);
}

}  // namespace

FacebookLoginReward::FacebookLoginReward(const ConfFacebookLoginReward& conf, LevelSequenceManager& m3_levels,
                                         Limits& limits, Inventory& inventory, const Clock& clock, Claimed on_claimed)
    : conf(conf),
      m3_levels(m3_levels),
      inventory(inventory),
      is_offered(!conf.first_login_reward.empty() && CanKeep(limits, conf.first_login_reward_claimed_switch_limit)),
      can_advertise(CanKeep(limits, conf.advert_ui_opened_first_time_switch_limit)),
      claiming_switch(limits, conf.first_login_reward_claimed_switch_limit, clock),
      advert_ui_opened_first_time_switch(limits, conf.advert_ui_opened_first_time_switch_limit, clock),
      on_claimed_reward(std::move(on_claimed)) {}

std::unique_ptr<FacebookLoginReward> FacebookLoginReward::Create(const ConfFacebookLoginReward& conf,
                                                                 LevelSequenceManager& m3_levels, Limits& limits,
                                                                 Inventory& inventory, const Clock& clock,
                                                                 Claimed on_claimed) {
  return std::unique_ptr<FacebookLoginReward>(
      new FacebookLoginReward(conf, m3_levels, limits, inventory, clock, std::move(on_claimed)));
}

void FacebookLoginReward::TryClaimReward() {
  if (!IsClaimed()) ClaimReward();
}

void FacebookLoginReward::ClaimReward() {
  // The mark goes first, ahead of the inventory and the callback, since both can lead to other
  // code that asks IsClaimed.
  claiming_switch.Set();
  GameAnalytics::EventBegin<EventFacebookLoginReward>();
  const SettledItems reward = Inventory::OpenBoosterBoxIfExists(conf.first_login_reward, *G::self->conf);
  inventory.Add(reward);
  GameAnalytics::EventCommit();
  if (on_claimed_reward) on_claimed_reward(reward);
}

// With a minimum level of 10, level 9 gives false and level 10 gives true. An earlier claim makes
// no difference here; IsClaimed tells that.
bool FacebookLoginReward::ReminderIsUnlocked() const {
  return !conf.first_login_reward.empty() && m3_levels.GetCurrentLevelNumber() >= conf.ui_reminder_min_level;
}

void FacebookLoginReward::OnOpenAdvertUI() {
  if (!AdvertUIWasShown()) advert_ui_opened_first_time_switch.Set();
}

}  // namespace game
