#include "competitions/derby/derby_helper.h"

#include "common/g.h"
#include "common/platform.h"
#include "competitions/derby/derby_hub.h"
#include "competitions/derby/windows/ui_race_intro_screen.h"
#include "competitions/derby/windows/ui_race_main_screen.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "progression/inventory/limits.h"
#include "progression/rewards/conditional_rewards.h"
#include "ui/dialogs/ui_maintenance.h"
#include "ui/loading/ui_long_loading_indicator.h"
#include "ui/ui.h"
#include "ui/windows/failures.h"
#include "ui/windows/player_is_busy.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/locations/location.h"
#include "world/scene/world_scene_context.h"

namespace game {
namespace {

class DerbyDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckEssentials(DLCDependencies::Activity::Derby);
  }
};

bool IsAway() {
  const Location* const location = G::self->location_context->current_location();
  return !location || !location->IsMain();
}

bool Pay(EnumUIAttentionGroup group) {
  UIAttention& attention = *G::self->ui_attention;
  if (!attention.Allow(group)) return false;
  attention.Paid(group);
  return true;
}

// OpenUnasked doesn't come back with a window that has failed: the race stays until the next start.
template <class Window>
bool OpenUnasked() {
  if (HasFailed(WindowClass::Of<Window>())) return false;
  UI::NeedSendStats();
  UI::OpenSync<Window>();
  return true;
}

Task<void> JoinRace() {
  const PlayerIsBusy busy;
  const Ref alive = G::self->derby_hub->GetLife();
  co_await UILongLoadingIndicator::Show(true);
  if (!alive) {
    UILongLoadingIndicator::Close();  // it has opened in the game that was started anew
    co_return;
  }
  const Derby* const derby = G::self->derby_hub->FindActive();
  bool has_joined = false;
  if (derby) has_joined = co_await G::self->derby_hub->Join(*derby);
  if (!alive) co_return;
  UILongLoadingIndicator::Close();
  if (!has_joined) {
    UIMaintenance::ShowNetworkError();
    co_return;
  }
  co_await G::self->derby_hub->SyncDerby();  // brings the race
  if (!alive) co_return;
  const DerbyHub& hub = *G::self->derby_hub;
  DerbyHub::SendJoinEvent(hub.FindActive(), hub.FindActiveRace());
}

}  // namespace

bool UIDerbyHelper::CheckShowFullscreenDialog(const Derby& derby) {
  if (hold_check_fullscreen_dialog || UI::RequiresUserInteraction() || G::self->dlc_dependencies->SyncIsInProgress() ||
      !derby.IsActive() || Platform::InternetIsTurnedOff())
    return false;
  return TryWelcome(derby) || TryVictory(derby) || TryFinish(derby);
}

bool UIDerbyHelper::TryWelcome(const Derby& derby) {
  static DerbyDLCLock dlc_lock;
  Limits& limits = derby.GetHub().limits;
  const LimitId welcomed{EnumLimit::derby_welcomed, derby.Info.derby_id};
  if (derby.GetActiveRace() || limits.IsMax(welcomed)) return false;
  if (IsAway() || dlc_lock.CheckLocked()) return true;
  if (!derby.CanJoinRace() || !Pay(EnumUIAttentionGroup::RACE_WELCOME)) return false;
  limits.Inc(welcomed, G::time_stamp());
  OpenUnasked<UIRaceIntroScreenWinter22>();
  G::self->competitive_activities_starting_limiter->Consider(derby);
  return true;
}

bool UIDerbyHelper::TryVictory(const Derby& derby) {
  const Race* const race = derby.GetActiveRace();
  if (!race) return false;
  if (IsAway()) return true;
  if (!race->IsFinish() || !Pay(EnumUIAttentionGroup::RACE_FINAL)) return false;
  return OpenUnasked<UIRaceMainScreenWinter22>();
}

// TryFinish doesn't ask the attention budget: the race may be the last.
bool UIDerbyHelper::TryFinish(const Derby& derby) {
  const Race* const race = derby.GetActiveRace();
  if (!race) return false;
  if (IsAway()) return true;
  if (!derby.GetHub().IsOver(derby.Info) && !race->IsFinish()) return false;
  return OpenUnasked<UIRaceMainScreenWinter22>();
}

Task<void> UIDerbyHelper::StartRace(std::function<void()> on_answer) {
  DerbyHub& hub = *G::self->derby_hub;
  const Ref alive = hub.GetLife();
  if (!hub.FindActive()) co_return;
  if (!hub.FindActiveRace()) {
    co_await JoinRace();
    if (!alive) co_return;
    if (on_answer) on_answer();
  }
  if (hub.FindActiveRace()) UI::OpenSync<UIRaceMainScreenWinter22>();
}

bool UIDerbyHelper::NeedShowGuide(const Derby* derby) {
  return !derby || !derby->GetHub().limits.IsMax({EnumLimit::derby_shown, derby->Info.derby_id});
}

void UIDerbyHelper::MarkGuideShown(const Derby* derby) {
  if (derby) derby->GetHub().limits.Inc({EnumLimit::derby_shown, derby->Info.derby_id}, G::time_stamp());
}

SettledItems UIDerbyHelper::TryAddConditionalRewards(SettledItems rewards, std::uint32_t place) {
  if (const auto extra = G::self->conditional_rewards->TryGetDerbyReward(place))
    rewards.insert(rewards.begin(), extra->begin(), extra->end());
  return rewards;
}

}  // namespace game
