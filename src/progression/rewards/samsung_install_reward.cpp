/*
 * Grants an install gift on Samsung devices until its limit is reached, and can open a window that
 * shows it. TryGrantInstallRewardWithWindow goes through TryGrantInstallReward to
 * GrantInstallReward and opens the window only if items came back. The count kept in
 * G::self->limits is what stops another grant.
 */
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

// Does not look at the limit itself, so NeedGrantReward has to be asked first. The items and the
// raised count are both in place before the save.
SettledItems SamsungInstallReward::GrantInstallReward() {
  SettledItems rewards = Inventory::OpenBoosterBoxIfExists(conf().rewards, *G::self->conf);
  GameAnalytics::EventBegin<EventSamsungInstallReward>();
  G::self->player_inventory->Add(rewards);
  GameAnalytics::EventCommit();
  G::self->limits->IncIfNotMax(EnumLimit::samsung_install_rewards_granted, G::GetTimeStamp());
  G::self->SaveStateLocal();
  return rewards;
}

bool SamsungInstallReward::TryGrantInstallReward(SettledItems& rewards) {
  if (!NeedGrantReward()) return false;
  rewards = GrantInstallReward();
  // False here means the gift held nothing; the limit has been counted up all the same.
  return !rewards.empty();
}

bool SamsungInstallReward::TryGrantInstallRewardWithWindow(const std::function<void()>& on_release) {
  SettledItems rewards;
  if (!TryGrantInstallReward(rewards)) return false;
  ShowRewardWindow(rewards, on_release);
  return true;
}

void SamsungInstallReward::ShowRewardWindow(const SettledItems& rewards, const std::function<void()>& on_release) {
  UISamsungInstallReward::Show(rewards, on_release);
}

}  // namespace game
