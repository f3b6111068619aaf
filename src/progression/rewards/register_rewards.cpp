#include "progression/rewards/register_rewards.h"

#include "progression/daily_rewards/windows/ui_daily_rewards.h"
#include "progression/daily_rewards/windows/ui_monthly_reward.h"
#include "progression/rewards/windows/ui_absence_reward.h"
#include "progression/rewards/windows/ui_conditional_reward.h"
#include "progression/rewards/windows/ui_mail_following_link.h"
#include "ui/windows/needs_opener.h"
#include "ui/windows/window_class.h"

namespace game {

void RegisterRewards() {
  WindowClass::Register<UIAbsenceReward>();
  WindowClass::Register<UIConditionalReward>();
  WindowClass::Register<UIDailyRewards>();
  WindowClass::Register<UIMailFollowingLink>();
  WindowClass::Register<UIMonthlyReward>();
  NeedsOpener::Add<UIMailFollowingLink>();
}

}  // namespace game
