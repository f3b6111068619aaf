/*
 * Registers the daily quests' bar as a component class and their windows as window classes, each
 * window with its prefab. Options that a line leaves out keep their defaults, so a dialog type or
 * a missing tint is spelled out where it applies.
 */
#include "progression/daily_quests/windows/register_daily_quests.h"

#include "engine/scene/component_class.h"
#include "progression/daily_quests/daily_quest_progress.h"
#include "progression/daily_quests/windows/ui_daily_quest_reward.h"
#include "progression/daily_quests/windows/ui_daily_quest_reward_claim.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards.h"
#include "progression/daily_quests/windows/ui_daily_quest_rewards_open_vfx.h"
#include "progression/daily_quests/windows/ui_daily_quest_start.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterDailyQuests() {
  ComponentClass::Register<UIDailyQuestProgress>();
  WindowClass::Register<UIDailyQuestReward>({.prefab = "ui/daily_quests/daily_quests_lockbox_screen"});
  WindowClass::Register<UIDailyQuestRewardClaim>(
      {.prefab = "ui/daily_quests_new/daily_quests_new_reward_kit", .type = UIType::DIALOG});
  WindowClass::Register<UIDailyQuestRewards>({.prefab = "ui/daily_quests_new/daily_quests_reward_window"});
  WindowClass::Register<UIDailyQuestRewardsOpenVFX>(
      {.prefab = "ui/daily_quests_new/daily_quests_rewards_open_vfx", .has_tint = false});
  WindowClass::Register<UIDailyQuestStartOrange>({.prefab = "ui/daily_quests_new/daily_quests_start_screen"});
  // UIDailyQuestRewardClaim gets its rewards and callbacks from its opener and calls on_collect
  // unchecked; an empty std::function would throw there.
  NeedsOpener::Add<UIDailyQuestRewardClaim, UIDailyQuestRewardsOpenVFX>();
}

}  // namespace game
