/*
 * Decides what the milestone window does once it is open and where each way out of it leads. An
 * unseen item closes the window in favour of its reward; without one the progress animation runs.
 * Leaving for a preview or a reward comes back to the shop, while exit goes home.
 */
#include <algorithm>

#include "events/gvnt_hub.h"
#include "events/gvnt_shop_walks.h"
#include "events/shop/milestone_claims.h"
#include "events/shop/ui_gvnt_reward_track.h"
#include "events/windows/gvnt_windows.h"
#include "progression/inventory/inventory.h"
#include "records/progression/items.h"
#include "save/configs.h"

namespace game {

std::int32_t UIGvntDecorMilestones::NextCard() const {
  // With 7 claimed and 5 milestones this gives 5, one past the last card, so callers must expect
  // an index without a card.
  return std::min(progress->rewards_claimed, GetMilestonesCount());  // an update may have shortened the track
}

bool UIGvntDecorMilestones::HasPodium(const SeparatedGvntItems& final_reward) const {
  return !final_reward.festive_decor.empty() || !final_reward.geo_society_decor.empty();
}

// AfterFullOpen presents what the player owns and has never seen before any new progress.
void UIGvntDecorMilestones::AfterFullOpen() {
  NewItem found;
  const auto is_known = [&](std::int32_t index, std::uint32_t id, std::uint32_t, std::int64_t) {
    // Returning false ends the walk, so found holds the first new item.
    const bool is_new = IsNew(id, index);
    if (is_new) found = {id, index};
    return !is_new;
  };
  // A tutorial skips the search; found keeps id 0, which means nothing new, and the progress
  // animation follows.
  if (!tutorial_mode) GvntExtensions::ForeachAllItems(*shop, *base_gvnt->hub.configs, is_known, 0, GetItemTypes());
  if (found.id == 0) return SetupNewProgressAnimation();
  SetupForceApplyRewardAnimation(found);
  CloseSelf();
}

std::function<void()> UIGvntDecorMilestones::AfterReward() const {
  return GvntWindows::ReturnToShop(*base_gvnt, false);
}

void UIGvntDecorMilestones::PreviewAction() {
  // Saved before the window closes, while there is still a scroll position to read.
  SaveScrollPosition();
  CloseSelf();
  base_gvnt->ui_actions.FullDecorPreview(GvntMilestones::AllFestiveDecor(*base_gvnt, *shop),
                                         base_gvnt->hub.configs->Find<ProtoFestiveDecor>(shop->final_decor_id),
                                         GvntWindows::ReturnToShop(*base_gvnt, true), false);
}

void UIGvntDecorMilestones::OnExit() {
  CloseSelf();
  GvntWindows::GoHome(*base_gvnt);
}

bool UIGvntDecorMilestones::OnAndroidBack() {
  OnExit();
  return true;
}

}  // namespace game
