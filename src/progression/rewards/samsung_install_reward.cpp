#include "progression/rewards/samsung_install_reward.h"

#include "analytics/game_analytics.h"
#include "common/g.h"
#include "common/platform.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/ui_samsung_install_reward.h"
#include "records/progression/rewards.h"
#include "save/configs.h"
#include "save/settings_of.h"

namespace game {

const ConfInstallRewards& SamsungInstallReward::conf() {
  return SettingsOf<ConfInstallRewards>(*G::self->conf, "@rewards/samsung_install_rewards");
}

bool SamsungInstallReward::NeedGrantReward() {
  return Platform::IsSamsung() && !G::self->limits->IsMax(EnumLimit::samsung_install_rewards_granted);
}

void SamsungInstallReward::GrantInstallReward() {
  GameAnalytics::EventBegin<EventSamsungInstallReward>();
  G::self->player_inventory->Add(conf().rewards);
  GameAnalytics::EventCommit();
  G::self->limits->IncIfNotMax(EnumLimit::samsung_install_rewards_granted, G::GetTimeStamp());
  G::self->SaveStateLocal();
}

bool SamsungInstallReward::TryGrantInstallReward() {
  if (!NeedGrantReward()) return false;
  GrantInstallReward();
  return true;
}

bool SamsungInstallReward::TryGrantInstallRewardWithWindow(const std::function<void()>& on_release) {
  if (!TryGrantInstallReward()) return false;
  ShowRewardWindow(on_release);
  return true;
}

void SamsungInstallReward::ShowRewardWindow(const std::function<void()>& on_release) {
  UISamsungInstallReward::Show(conf().rewards, on_release);
}

}  // namespace game
