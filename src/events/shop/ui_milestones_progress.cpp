/*
 * Shows an event's progress bar for a moment and closes by itself, claiming at most one gift on
 * the way. DoStart prepares the bar and puts the new progress into the closing animation, so the
 * window need only open and close to play it. OnClose then opens the claimed gift or goes on to
 * return_action.
 */
#include "events/shop/ui_milestones_progress.h"

#include <utility>

#include "events/gvnt_hub.h"
#include "events/shop/milestone_claims.h"
#include "events/windows/gvnt_windows.h"
#include "records/events/rewards.h"
#include "save/configs.h"
#include "ui/motion/ui_appear_animations.h"

namespace game {

void UIMilestonesProgress::DoStart() {
  const std::uint32_t shop_id = dynamic_cast<const IGvntDecorateMansion&>(*base_gvnt).GetShopId();
  shop = &base_gvnt->hub.configs->Get<ConfGvntDecorShop>(shop_id);
  progress_bar.Setup(*this, Part("top_plate/plate/progressbar_anchor/progressbar_anim"), base_gvnt->progress());
  // Started before the early return, so the window also closes by itself when there is nothing new
  // to show.
  StartRoutine(CloseWhenOpen());
  if (!progress_bar.HasNewProgress()) return;

  std::vector<UIAnimHelper::Clip> closing = progress_bar.ShowNewProgress();
  closing.emplace_back(UIAppearAnimations::StateClose);
  anims->AnimationClose = UIAnimHelper::Playback::Seq(std::move(closing));
  if (progress_bar.ReachesGift()) new_reward_index = GvntMilestones::ClaimNextReward(*base_gvnt, false);
}

Task<void> UIMilestonesProgress::CloseWhenOpen() {
  co_await GvntWindows::UntilOpen(*this);
  CloseSelf();
}

void UIMilestonesProgress::OnClose() {
  // Taken out of the member first, so it can't run again from here. A claimed gift receives it to
  // go on with later; without one it runs at once.
  const auto go_on = std::exchange(return_action, nullptr);
  if (new_reward_index >= 0)
    GvntMilestones::OpenReward(*base_gvnt, *shop, new_reward_index, go_on);
  else if (go_on)
    go_on();
  UIGvntCompetitiveWithMarkers::OnClose();
}

}  // namespace game
