// An event's way from its welcome to its end, a step with each call.
#include <algorithm>

#include "analytics/game_analytics.h"
#include "common/feature_list.h"
#include "common/g.h"
#include "core/text/format.h"
#include "events/gvnt_extensions.h"
#include "events/gvnt_hub.h"
#include "events/gvnt_instructions.h"
#include "events/gvnt_shop_walks.h"
#include "events/hud/ui_gvnt_area_marker.h"
#include "events/ui/gvnt_helper.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/inventory.h"
#include "tutorials/tutorial.h"
#include "ui/ui.h"
#include "ui/windows/failures.h"
#include "ui/windows/ui_attention.h"
#include "ui/windows/window_class.h"
#include "world/idle/activities/competitive_activities_limiter.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {
namespace {

class GvntDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckEssentials(DLCDependencies::Activity::Gvnt);
  }
};
GvntDLCLock dlc_lock;

GameModeIdle& idle() {
  return *G::self->idle_mode;
}

CompetitiveActivitiesLimiter& limiter() {
  return *G::self->competitive_activities_starting_limiter;
}

bool IsWelcomed(const GvntBase& gvnt) {
  return gvnt.hub.limits->IsMax({EnumLimit::gvnt_welcomed, gvnt.info.id});
}

bool AttentionIsRationed() {
  return G::self->feature_list->IsEnable(EnumFeature::UI_ATTENTION);
}

// The Needs functions tell how an event that has run out must still be closed by the player.
bool NeedsEndingConfirmed(const GvntBase& gvnt) {
  return gvnt.NeedConfirmEnding() && !gvnt.progress().is_ending_confirmed;
}
bool NeedsLossConfirmed(const GvntBase& gvnt) {
  const GvntProgress& progress = gvnt.progress();
  return gvnt.NeedConfirmLose() && !progress.IsProgressCompleted() && !progress.is_ending_confirmed;
}

void OpenHudWith(std::function<void()> on_open) {
  UI::NeedSendStats();
  idle().OpenIdleHud(std::move(on_open));
}

// The beginning

bool CheckGvntStoryLock(GvntBase& gvnt) {
  if (!UIGvntHelper::show_story_lock_wnd || !gvnt.is_story_lock) return gvnt.is_story_lock;
  GvntStoryLock& lock = *gvnt.hub.story_lock;
  const std::uint32_t proto = gvnt.base_config.id;
  if (lock.IsEarlyAnnouncementAvailable(proto) && dlc_lock.CheckLocked()) return true;
  UIGvntHelper::show_story_lock_wnd = false;
  lock.TryShowStoryLockAnnouncement(proto, gvnt.SecondsLeft(), true);
  return true;
}

// An event that would end too soon gets the time that it takes.
bool TryPrepare(GvntBase& gvnt) {
  GvntProgress& progress = gvnt.progress();
  if (progress.HasPrepared()) return false;
  const std::uint32_t now = gvnt.hub.GetTime(), shortest = gvnt.base_config.min_duration;
  GvntInstructions::ProcessPrepare(gvnt);
  progress.MarkAsPrepared(now);
  if (gvnt.SecondsLeft() < shortest) {
    progress.SetAutoProlongTime(shortest);
    gvnt.info.ftime = now + shortest;
  }
  return true;
}

bool TryWelcome(GvntBase& gvnt) {
  UIAttention& attention = *G::self->ui_attention;
  if (IsWelcomed(gvnt) || !attention.Allow(EnumUIAttentionGroup::GVNT_INTRO)) return false;
  attention.Paid(EnumUIAttentionGroup::GVNT_INTRO);
  gvnt.hub.limits->Inc({EnumLimit::gvnt_welcomed, gvnt.info.id}, G::GetTimeStamp());
  UI::NeedSendStats();
  gvnt.ui_actions.Welcome();
  UIGvntHelper::AnalyticsLogAction(gvnt, "event_start");
  limiter().Consider(gvnt);
  return true;
}

bool CheckIntroTutorial(GvntBase& gvnt) {
  if (GvntExtensions::IsFinishedOrTimedOut(gvnt) || GvntExtensions::IsTutorialComplete(gvnt)) return false;
  const bool tells_its_story = dynamic_cast<const IGvntWithCutscenes*>(&gvnt) != nullptr;
  const bool is_introduced = tells_its_story ? gvnt.progress().HasSeenIntro() : IsWelcomed(gvnt);
  if (AttentionIsRationed() && !is_introduced) return false;
  if (gvnt.hub.tutorial->IsBusy()) return GvntExtensions::IsTutorialActive(gvnt);
  GvntExtensions::RunTutorial(gvnt);
  limiter().Consider(gvnt);
  UIGvntHelper::AnalyticsLogAction(gvnt, "tutorial_start");
  return true;
}

// The lesson takes back what an earlier event of the kind has given. Without one, the first scene does.
void OnIntroComplete(GvntBase& gvnt) {
  if (GvntExtensions::IsTutorialComplete(gvnt)) GvntInstructions::ResetShop(gvnt);
  gvnt.progress().SetSeenIntro(true);
  UIGvntHelper::AnalyticsLogAction(gvnt, "intro_cutscene_played");
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  if (!cutscenes || cutscenes->ShouldShowIdleHudAfterIntro() || !CheckIntroTutorial(gvnt)) idle().OpenIdleHud();
}

bool CheckIntro(GvntBase& gvnt) {
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  if (!cutscenes || (AttentionIsRationed() && !IsWelcomed(gvnt)) || gvnt.progress().HasSeenIntro()) return false;
  if (dlc_lock.CheckLocked() || idle().IsEventCutsceneActive()) return true;
  const std::uint32_t intro = cutscenes->GetCutsceneIntro();
  if (intro != 0) idle().LoadEventCutscene(intro, [gvnt = &gvnt] { OnIntroComplete(*gvnt); });
  limiter().Consider(gvnt);
  if (intro == 0) OnIntroComplete(gvnt);
  return true;
}

bool CheckGvntStartDialogs(GvntBase& gvnt) {
  if (!GvntExtensions::IsActive(gvnt) && !gvnt.is_story_lock) return false;
  if (gvnt.progress().HasBeenFinished() || GvntExtensions::IsFinishedOrTimedOut(gvnt) || limiter().IsLimited(gvnt))
    return false;
  return TryPrepare(gvnt) || TryWelcome(gvnt) || CheckIntro(gvnt) || CheckIntroTutorial(gvnt);
}

// Meanwhile

bool CheckNewCheckpoints(GvntBase& gvnt) {
  if (!gvnt.ui_actions.Has(gvnt.ui_actions_conf.checkpoints) || !UIGvntHelper::IsStillPlayed(gvnt) ||
      !GvntExtensions::HasNewCheckpoints(gvnt) || !UIGvntHelper::TryGvntMainAttentionPaid())
    return false;
  UI::NeedSendStats();
  gvnt.ui_actions.Checkpoints();
  return true;
}

void OnDuringComplete(GvntBase& gvnt, std::int32_t order) {
  gvnt.progress().SetSeenDuring(order, true);
  UIGvntHelper::AnalyticsLogAction(gvnt, Format("during_cutscene_played_{0:00}", {order + 1}));
  const auto* const mansion = dynamic_cast<const IGvntDecorateMansion*>(&gvnt);
  if ((mansion && mansion->HasNewDecor()) || !GvntExtensions::FindNewCraftedDress(gvnt, gvnt.hub).empty()) {
    OpenHudWith([gvnt = &gvnt] { gvnt->ui_actions.Shop(); });
  } else {
    UIMarkersUtil::RefreshQuests();
    idle().OpenIdleHud();
  }
}

// The end

// The ending leads to one of these. Where it fails to open, what was collected waits for the next start.
bool HasFailedToOpen(const ConfUI& role) {
  const WindowClass* const window = WindowClass::Find(role.ui_class);
  return window && HasFailed(*window);
}

bool CheckGvntFinishDialogs(GvntBase& gvnt) {
  GvntProgress& progress = gvnt.progress();
  if (progress.HasBeenFinished() || !GvntExtensions::IsFinishedOrTimedOut(gvnt) || GvntExtensions::IsIncoming(gvnt))
    return false;
  if (!progress.is_ending_confirmed) {
    // Its window would spend what the next event of its kind gives.
    const bool is_shown = progress.HasSeenIntro() && gvnt.EndingIsActual() && !GvntExtensions::HasSuccessor(gvnt);
    const bool asks_ending = is_shown && gvnt.NeedConfirmEnding() && gvnt.ui_actions.Has(gvnt.ui_actions_conf.ending);
    const bool asks_loss = is_shown && gvnt.NeedConfirmLose() && !progress.IsProgressCompleted();
    if (asks_ending &&
        (HasFailedToOpen(gvnt.ui_actions_conf.main) || HasFailedToOpen(gvnt.ui_actions_conf.special_shop)))
      return false;
    if (asks_ending || asks_loss) {
      if (!UIGvntHelper::TryGvntOutroAttentionPaid()) return false;
      UI::NeedSendStats();
      asks_ending ? gvnt.ui_actions.Ending() : gvnt.ui_actions.Lose();
      limiter().Consider(gvnt);
      return true;
    }
    progress.ConfirmEnding();
  }
  UIGvntAreaMarker::Hide(gvnt);
  if (UIGvntHelper::CheckProlong(gvnt)) return true;
  return !UIGvntHelper::CheckActiveProlongation(gvnt) && UIGvntHelper::CheckOutro(gvnt);
}

// IsOverForGood is false as long as the player can spend what was collected, or buy more time for it.
bool IsOverForGood(const GvntBase& gvnt) {
  return !gvnt.progress().HasBeenFinished() && !GvntExtensions::IsIncoming(gvnt) &&
         GvntExtensions::IsFinishedOrTimedOut(gvnt) && !NeedsEndingConfirmed(gvnt) && !NeedsLossConfirmed(gvnt) &&
         !UIGvntHelper::CheckActiveProlongation(gvnt);
}

// CheckFinalRewards turns what the event leaves into rewards, once.
bool CheckFinalRewards(GvntBase& gvnt) {
  if (!IsOverForGood(gvnt) || GvntExtensions::HasSuccessor(gvnt)) return false;
  SettledItems rewards, converted;
  if (!gvnt.hub.PayFinalRewards(gvnt, rewards, converted)) return false;
  UI::NeedSendStats();
  gvnt.ui_actions.FinalConvertedReward(rewards, converted);
  return true;
}

}  // namespace

bool UIGvntHelper::CheckShowFullscreenDialog(GvntBase& gvnt) {
  if (hold_check_fullscreen_dialog || UI::RequiresUserInteraction()) return false;
  if (G::self->dlc_dependencies->SyncIsInProgress()) return false;
  const GvntProgress& progress = gvnt.progress();
  if (progress.HasBeenFinished() || CheckGvntStoryLock(gvnt) || !progress.HasBeenStarted()) return false;
  if (CheckGvntStartDialogs(gvnt) || CheckNewCheckpoints(gvnt) || CheckDuring(gvnt) || CheckGvntRewardDialogs(gvnt) ||
      CheckComplete(gvnt, true) || CheckGvntFinishDialogs(gvnt) || CheckFinalRewards(gvnt))
    return true;
  // The final rewards may still wait for the player's attention.
  if (IsOverForGood(gvnt) && !HasRewardToHandOver(gvnt)) gvnt.Finish();
  return false;
}

bool UIGvntHelper::CheckDuring(GvntBase& gvnt) {
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  if (!cutscenes || !IsStillPlayed(gvnt)) return false;
  const GvntProgress& progress = gvnt.progress();
  std::int32_t order = -1;
  const std::uint32_t cutscene = cutscenes->GetCutsceneDuring(progress.GetCurrentProgress(), order);
  if (cutscene == 0 || !progress.HasSeenIntro() || progress.HasSeenDuring(order)) return false;
  if (!idle().IsEventCutsceneActive())
    idle().LoadEventCutscene(cutscene, [gvnt = &gvnt, order] { OnDuringComplete(*gvnt, order); });
  return true;
}

bool UIGvntHelper::CheckComplete(GvntBase& gvnt, bool need_paid_ui_attention) {
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  const std::uint32_t cutscene = cutscenes ? cutscenes->GetCutsceneComplete() : 0;
  const GvntProgress& progress = gvnt.progress();
  if (cutscene == 0 || !progress.HasSeenIntro() || progress.HasSeenComplete() || !progress.IsProgressCompleted())
    return false;
  if (idle().IsEventCutsceneActive()) return true;
  if (need_paid_ui_attention && !TryGvntOutroAttentionPaid()) return false;
  idle().LoadEventCutscene(cutscene, [gvnt = &gvnt] {
    gvnt->progress().SetSeenComplete(true);
    if (GvntExtensions::IsFinishedOrTimedOut(*gvnt)) return idle().OpenIdleHud();
    OpenHudWith([gvnt] { gvnt->ui_actions.SpecialShop(); });
  });
  return true;
}

bool UIGvntHelper::CheckOutro(GvntBase& gvnt) {
  const auto* const cutscenes = dynamic_cast<const IGvntWithCutscenes*>(&gvnt);
  const GvntProgress& progress = gvnt.progress();
  const std::uint32_t cutscene = cutscenes ? cutscenes->GetCutsceneOutro(progress.GetCurrentProgress()) : 0;
  if (cutscene == 0 || !progress.HasSeenIntro() || progress.HasSeenOutro() || NeedsEndingConfirmed(gvnt) ||
      NeedsLossConfirmed(gvnt) || !gvnt.EndingIsActual())
    return false;
  if (idle().IsEventCutsceneActive()) return true;
  idle().LoadEventCutscene(cutscene, [gvnt = &gvnt] {
    gvnt->progress().SetSeenOutro(true);
    idle().ReturnIdleHud([] {});
  });
  limiter().Consider(gvnt);
  return true;
}

}  // namespace game
