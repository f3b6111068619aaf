/*
 * Decides when a streak may show itself. The welcome passes a chain of checks and is marked as
 * seen, which also lets the streak take part in levels, since IsAttachable asks for it. The two
 * failed bubbles warn of a loss; both need a streak with at least one completed step and share
 * ShowStepIcon for the picture. They read the count through GetCurStep, which during a level still
 * gives the wins it began with, although the first turn has already recorded the loss.
 */
#include "competitions/win_streak/win_streak_helper.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "competitions/win_streak/win_streak.h"
#include "core/text/format.h"
#include "engine/motion/animator.h"
#include "events/ui/side_activity_dlc_lock.h"
#include "match3/mode/result/failed_bubble.h"
#include "records/match3/failed_bubble.h"
#include "ui/motion/open_states.h"
#include "ui/place.h"
#include "ui/ui.h"
#include "ui/windows/ui_attention.h"
#include "world/idle/activities/competitive_activities_limiter.h"

namespace game {
namespace {

class WinStreakDLCLock final : public SideActivityDLCLock {
  DLCDependencies::SyncStatus CheckStatus(DLCDependencies& dlcs) override {
    return dlcs.CheckEssentials(DLCDependencies::Activity::WinStreak);
  }
};

// ShowStepIcon shows one of the boosters that the next level would begin with.
void ShowStepIcon(Place icons, const WinStreakExt& streak) {
  // Steps beyond the last picture keep showing it: a bee at step 4 shows icon_03, another kind
  // icon_04. At step 0 no index matches and all five are hidden.
  const std::uint32_t step = streak.GetCurStep();
  const bool ends_at_three = streak.IsBee() || streak.IsBeeInSheepsClothing();
  const std::uint32_t shown = std::min(step, ends_at_three ? 3u : 5u);
  for (std::uint32_t i = 1; i <= 5; ++i) icons[Format("icon_{0:00}", {i})].Show(i == shown);
}

}  // namespace

bool UIWinStreakHelper::CheckShowFullscreenDialog(IWinStreak& streak) {
  // Static, so the same lock object serves every call and every streak.
  static WinStreakDLCLock dlc_lock;
  G& g = *G::self;
  CompetitiveActivitiesLimiter& limiter = *g.competitive_activities_starting_limiter;
  if (UI::RequiresUserInteraction() || g.dlc_dependencies->SyncIsInProgress()) return false;
  // A streak that is already welcomed stops here, which is what limits the welcome to once.
  if (!streak.IsActive() || !streak.IsUnlocked() || limiter.IsLimited(streak) || streak.HasWelcomed()) return false;
  if (dlc_lock.CheckLocked()) return false;
  // A streak without a window is marked all the same; otherwise it could not attach to levels.
  if (streak.conf().main_ui.empty()) {
    streak.MarkWelcomed();
    return true;
  }
  if (!g.ui_attention->Allow(EnumUIAttentionGroup::WIN_STREAK_MAIN)) return false;
  g.ui_attention->Paid(EnumUIAttentionGroup::WIN_STREAK_MAIN);
  // Marked before the window opens, because opening is asynchronous and a further check in the
  // meantime would open it again.
  streak.MarkWelcomed();
  // The stats flag is raised just around the opening call and must be lowered again after it.
  UI::NeedSendStats();
  streak.TryShowWinStreakMainUI(true);
  UI::NotNeedSendStats();
  limiter.Consider(streak);
  return true;
}

// The first item that lists the type wins; an empty string means that no layout is configured, and
// TryShowFailedBubble then shows nothing.
std::string UIWinStreakHelper::FindFailedBubbleLayout(const ConfUIM3FailedBubble& conf, std::uint32_t win_streak_id) {
  for (const ConfUIM3FailedBubbleWinStreakItem& item : conf.bubble_f1.items)
    if (std::ranges::count(item.types, EnumWinStreakType(win_streak_id))) return item.icon;
  return {};
}

SceneObject* UIWinStreakHelper::TryShowFailedBubble(const ConfUIM3FailedBubble& conf, SceneObject& root,
                                                    IWinStreak* win_streak) {
  const auto* streak = dynamic_cast<WinStreakExt*>(win_streak);
  // With no step completed there are no boosters to lose, so no warning is due.
  if (!streak || streak->GetCurStep() == 0) return nullptr;
  const std::string layout = FindFailedBubbleLayout(conf, streak->conf().id);
  if (layout.empty()) return nullptr;
  const Place bubble =
      UIM3FailedBubble::CreateBubble(root, layout, Format("{0}_{1}", {streak->GetM3FailedBubble(), streak->conf().id}));
  ShowStepIcon(bubble["win_streaks_container/reward_icon/icons"], *streak);
  // The counter beside the root is emptied once the bubble is there; this needs the root to have a
  // parent.
  Place(*root.Parent())["counter"].Write("");
  return bubble;
}

bool UIWinStreakHelper::ShowFailedBubbleIfNecessary(SceneObject& failed_bubble, IWinStreak* win_streak) {
  const auto* streak = dynamic_cast<WinStreakExt*>(win_streak);
  // An active root means that a bubble is already up, so a repeated call adds no second one.
  if (!streak || failed_bubble.IsActiveSelf() || streak->GetCurStep() == 0) return false;
  const std::string name = streak->GetM3FailedBubble();
  const Place bubble = UIM3FailedBubble::CreateBubble(failed_bubble, Format("ui/m3_failed_bubble/{0}", {name}), name);
  ShowStepIcon(bubble["bubble/win_streaks_container/reward_icon/icons"], *streak);
  bubble["bubble/text"].Write(streak->GetM3FailedBubbleText());
  // Activated after the icon and text are filled in, so the bubble does not appear half done.
  failed_bubble.SetActive(true);
  OpenOnce(bubble.As<Animator>());
  return true;
}

}  // namespace game
