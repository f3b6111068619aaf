/*
 * Ties five reward windows to the prefabs they are built from, three of them as dialogs.
 */
#include "progression/rewards/register_rewards.h"

#include "progression/daily_rewards/windows/ui_daily_rewards.h"
#include "progression/daily_rewards/windows/ui_monthly_reward.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "progression/rewards/windows/ui_mail_following_link.h"
#include "ui/rewards/ui_conditional_reward.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/shared_layouts.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRewards() {
  WindowClass::Register<UIAbsenceReward>({.prefab = "ui/booster_reward_new", .type = UIType::DIALOG});
  // The path is kept in SharedLayouts, so it changes there and not here.
  WindowClass::Register<UIConditionalReward>({.prefab = SharedLayouts::LIST_OF_REWARDS, .type = UIType::DIALOG});
  WindowClass::Register<UIDailyRewards>({.prefab = "ui/daily_bonus_30"});
  WindowClass::Register<UIMailFollowingLink>({.prefab = "ui/alpha_testers_invite"});
  WindowClass::Register<UIMonthlyReward>({.prefab = "ui/interim_reward_30", .type = UIType::DIALOG});
  // Of the five, only this window is also given to NeedsOpener.
  NeedsOpener::Add<UIMailFollowingLink>();
}

}  // namespace game
