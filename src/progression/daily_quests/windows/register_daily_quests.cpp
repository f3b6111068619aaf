#include "progression/daily_quests/windows/register_daily_quests.h"

#include "engine/scene/component_class.h"
#include "progression/daily_quests/windows/ui_daily_quest_progress.h"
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
  WindowClass::Register<UIDailyQuestReward>();
  WindowClass::Register<UIDailyQuestRewardClaim>();
  WindowClass::Register<UIDailyQuestRewards>();
  WindowClass::Register<UIDailyQuestRewardsOpenVFX>();
  WindowClass::Register<UIDailyQuestStartOrange>();
  NeedsOpener::Add<UIDailyQuestRewardClaim, UIDailyQuestRewardsOpenVFX>();
}

}  // namespace game
