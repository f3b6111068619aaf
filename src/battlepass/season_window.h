// UIBattlePassBase is what the battle pass's windows have in common: each shows one season. Whoever opens the window
// says which. The windows derive from it, or from what it says below for their purpose, beside their own kind of
// window.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "battlepass/battle_pass_part_rewards.h"
#include "records/shared/shared.h"

namespace game {

class BattlePass;
struct ProtoBattlePass;

class UIBattlePassBase {
 public:
  virtual ~UIBattlePassBase() = default;

  // Scripts open windows by their names alone. These show the season that runs; false if there is none.
  bool FindSeason();

  const ProtoBattlePass* conf = nullptr;
  BattlePass* battle_pass = nullptr;
};

// Shows one reward that the player has received.
class UIBattlePassRewardBase : public UIBattlePassBase {
 public:
  static constexpr const char *DEFAULT_TITLE_TEXT = "Ваша награда!", *DEFAULT_BOTTOM_TEXT = "За прохождение этапа",
                              *FIRST_REWARD_BOTTOM_TEXT = "За открытие сезона";

  ItemAmount reward;
  std::string title_text = DEFAULT_TITLE_TEXT, bottom_text = DEFAULT_BOTTOM_TEXT;  // as they are to be translated
};

// Shows at a season's end what the player had not claimed, and now has.
class UIBattlePassEndingWithRewardsBase : public UIBattlePassBase {
 public:
  std::vector<ClaimedReward> rewards;
  std::function<void()> after_collect_all = [] {};
};

}  // namespace game
