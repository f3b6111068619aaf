// The gift that the players of one store get, once, for installing the game.
#pragma once

#include <functional>

namespace game {

struct ConfInstallRewards;

struct SamsungInstallReward {
  static const ConfInstallRewards& conf();
  static bool NeedGrantReward();
  static void GrantInstallReward();
  static bool TryGrantInstallReward();
  static bool TryGrantInstallRewardWithWindow(const std::function<void()>& on_release);  // whether its window opens
  static void ShowRewardWindow(const std::function<void()>& on_release);
};

}  // namespace game
