// FacebookLoginReward is what a player gets, once, for connecting to the social network, and when they are told of it.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>

#include "common/settled_items.h"
#include "progression/inventory/limits.h"

namespace game {

class Inventory;
class LevelSequenceManager;
struct ConfFacebookLoginReward;
struct ItemAmount;

class FacebookLoginReward {
 public:
  using Clock = std::function<std::uint32_t()>;
  using Claimed = std::function<void(const SettledItems&)>;

  static std::unique_ptr<FacebookLoginReward> Create(const ConfFacebookLoginReward& conf,
                                                     LevelSequenceManager& m3_levels, Limits& limits,
                                                     Inventory& inventory, const Clock& clock, Claimed on_claimed);

  bool IsClaimed() const { return !is_offered || claiming_switch.IsOn(); }  // or there is none to claim
  void TryClaimReward();
  bool ReminderIsUnlocked() const;
  bool AdvertUIWasShown() const { return !can_advertise || advert_ui_opened_first_time_switch.IsOn(); }
  void OnOpenAdvertUI();

 private:
  FacebookLoginReward(const ConfFacebookLoginReward& conf, LevelSequenceManager& m3_levels, Limits& limits,
                      Inventory& inventory, const Clock& clock, Claimed on_claimed);
  void ClaimReward();

  const ConfFacebookLoginReward& conf;
  LevelSequenceManager& m3_levels;
  Inventory& inventory;
  const bool is_offered, can_advertise;  // only with a mark that it has happened
  LimitSwitchAdapter claiming_switch, advert_ui_opened_first_time_switch;
  const Claimed on_claimed_reward;
};

}  // namespace game
