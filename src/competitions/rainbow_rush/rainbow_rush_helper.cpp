#include "competitions/rainbow_rush/rainbow_rush_helper.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "competitions/rainbow_rush/rainbow_rush_hub.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush.h"
#include "competitions/rainbow_rush/windows/ui_rainbow_rush_welcome.h"
#include "competitions/shared/reminder_gate.h"
#include "core/text/format.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "match3/mode/result/failed_bubble.h"
#include "records/match3/failed_bubble.h"
#include "records/progression/items.h"
#include "records/progression/stock_enums.h"
#include "save/configs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "world/idle/activities/script_game_activity.h"

namespace game {
namespace {

class RainbowRushDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckIncomingEssentials(DLCDependencies::Activity::RainbowRush);
  }
};

bool TryFinish(const RainbowRushHub& hub) {
  RainbowRush* const rush = hub.FindAvailable();
  if (!rush || !rush->IsStarted() || rush->RainbowRushSecondsLeft() != 0) return false;
  rush->Finish();
  UI::NeedSendStats();
  UIRainbowRush::Open(*rush);
  return true;
}

// TryWelcome invites to the next race, or tells when it begins after the pause.
bool TryWelcome(const RainbowRushHub& hub) {
  RainbowRush* const rush = hub.FindAllowed();
  return rush && !rush->WasStarted() &&
         ReminderGate::TryWelcome({.welcomed = rush->Welcomed(),
                                   .welcomed_for_newbie = EnumLimit::rush_welcom_only_for_newbie,
                                   .welcome_only_for_newbie = false,
                                   .attention = EnumUIAttentionGroup::TMNT_RAINBOW_RUSH_WELCOME},
                                  [rush] { UIRainbowRushWelcome::Open(*rush, true); });
}

// TryRemind reminds of a race that runs, or waits for its end to be seen.
bool TryRemind(const RainbowRushHub& hub) {
  RainbowRush* const rush = hub.FindAllowed();
  return rush && rush->WasStarted() && !rush->IsClosed() &&
         ReminderGate::TryRemind({.reminded = {EnumLimit::reminder_session, rush->info.id},
                                  .attention = EnumUIAttentionGroup::TMNT_RAINBOW_RUSH_MAIN},
                                 [rush] { UIRainbowRush::OpenFromIdleMode(*rush); });
}

}  // namespace

bool UIRainbowRushHelper::CheckFullscreenDialog() {
  static RainbowRushDLCLock dlc_lock;
  if (hold_check_fullscreen_dialog || !FullscreenDialogMayCome()) return false;
  const RainbowRushHub& hub = *G::self->rainbow_rush_hub;
  return dlc_lock.CheckLocked() || TryFinish(hub) || TryWelcome(hub) || TryRemind(hub);
}

bool UIRainbowRushHelper::HasEndlessLives(const SettledItems& reward, std::uint32_t seconds) {
  Configs& configs = *G::self->conf;
  return std::ranges::any_of(reward, [&configs, seconds](const ItemAmount& item) {
    const auto* const known = configs.Find<ConfBase>(item.proto_id);
    if (!known || UIRewardUtils::GetDuration(*known, item).value_or(0) < seconds) return false;
    if (const auto* const endless = configs.Find<ProtoInfinityStock>(item.proto_id))
      return endless->infinity_stock == std::uint32_t(EnumStock::M3_LIFE);
    return configs.Find<ProtoTimedBoosterItem>(item.proto_id) && !configs.Find<ProtoTimedBonusItem>(item.proto_id);
  });
}

std::string UIRainbowRushHelper::Invitation(std::uint32_t duration, const SettledItems& reward) {
  const bool is_an_hour = duration == 3600;
  if (HasEndlessLives(reward, duration))
    return is_an_hour ? L::T(
                            "Соревнуйтесь с другими игроками в течение часа.\nВы получите бесконечные жизни на время "
                            "соревнования!")
                      : L::T("Соревнуйтесь с другими игроками.\nВы получите бесконечные жизни на время соревнования!");
  return is_an_hour
             ? L::T(
                   "Соревнуйтесь с другими игроками в течение часа.\nСоберите больше всех значков радуги и получите "
                   "приз!")
             : L::T("Соревнуйтесь с другими игроками.\nСоберите больше всех значков радуги и получите приз!");
}

SceneObject* UIRainbowRushHelper::TryShowFailedBubbleRainbowRush(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                                 const RainbowRush* rush) {
  if (!rush || rush->IsClosed() || rush->GetScoreFofCurLevel() == 0) return nullptr;
  Place(*root.Parent())["counter"].Write(Format("x{0}", {rush->GetScoreFofCurLevel()}));
  return &UIM3FailedBubble::CreateBubble(root, conf.bubble_s8.icon, "failed_bubble_rainbow_rush");
}

}  // namespace game
