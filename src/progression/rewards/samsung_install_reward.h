// The gift that the players of one store get, once, for installing the game.
#pragma once

#include <functional>

#include "common/settled_items.h"

namespace game {

struct ConfInstallRewards;

struct SamsungInstallReward {
  static const ConfInstallRewards& conf();
  static bool NeedGrantReward();
  static SettledItems GrantInstallReward();                                              // what the player got
  static bool TryGrantInstallReward(SettledItems& rewards);                              // whether there was anything
  static bool TryGrantInstallRewardWithWindow(const std::function<void()>& on_release);  // whether its window opens
  static void ShowRewardWindow(const SettledItems& rewards, const std::function<void()>& on_release);
};

}  // namespace game
