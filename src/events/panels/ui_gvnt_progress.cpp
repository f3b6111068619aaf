/*
 * Draws an event's progress bar, counter and gift boxes. The constructor collects the gifts,
 * connects the buttons and draws the state last seen; UpdateProgress and UpdateBoxes then bring
 * the bar and the boxes up to what has been claimed. `rewards` and `indexes` run in parallel: one
 * holds a gift, the other the number of the reward it came from.
 */
#include "events/panels/ui_gvnt_progress.h"

#include <algorithm>

#include "core/text/format.h"
#include "engine/canvas/button.h"
#include "engine/motion/animator.h"
#include "events/gvnt_shop_walks.h"
#include "events/progress/gvnt_progress.h"
#include "ui/place.h"
#include "ui/rewards/ui_widget_reward_hint_popup.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

UIGvntProgress::UIGvntProgress(GvntProgress& progress, Configs& configs, Layout its_layout)
    : progress(progress), layout(std::move(its_layout)) {
  // The gifts must be collected first, as both the buttons and the boxes depend on them.
  InitRewards(configs);
  InitGiftButtons();
  layout.tooltip->SetActive(false);
  progressbar = &LinearSmoothProgressBar::Setup(layout.root["progressbar"]);
  ShowProgress(progress.progress_last_seen, false);
  ShowBoxes(progress.progress_last_seen, {.show_next_reward = true});
}

void UIGvntProgress::InitRewards(Configs& configs) {
  for (std::int32_t i = 0; i < progress.GetRewardsCount(); ++i) {
    SettledItems decor, other;
    GvntExtensions::SeparateLocationDecor(*progress.GetRewardAt(i), configs, decor, other);
    // A reward of location decor alone gets no box. If that is reward 1 of 0 to 3, `indexes` holds
    // 0, 2, 3. It stays in ascending order, which the search in NextGift needs.
    if (other.empty()) continue;
    rewards.push_back(std::move(other));
    indexes.push_back(i);
  }
}

SceneObject& UIGvntProgress::Box(std::size_t index) const {
  return layout.root[layout.gift_paths_suffix + layout.gift_paths[index]];
}

// Finds the first gift not yet claimed. For indexes 0, 2, 3 and one claimed reward this is place
// 1; with four claimed it is 3, past the end.
std::size_t UIGvntProgress::NextGift(std::int32_t claimed) const {
  return std::size_t(std::ranges::lower_bound(indexes, claimed) - indexes.begin());
}

// The last box holds, one after the other, also the gifts for which there are no boxes.
std::size_t UIGvntProgress::GiftIn(std::size_t box, std::int32_t claimed) const {
  // With 3 boxes and 5 gifts from rewards 0 to 4, the last box holds gift 2 until three rewards
  // are claimed, then gift 3, then gift 4. The second test keeps the clamp's bounds in order when
  // there are fewer gifts than boxes.
  const bool is_last = box + 1 == layout.gift_paths.size() && box < rewards.size();
  return is_last ? std::clamp(NextGift(claimed), box, rewards.size() - 1) : box;
}

void UIGvntProgress::InitGiftButtons() {
  for (std::size_t i = 0; i < std::min(layout.gift_paths.size(), rewards.size()); ++i) {
    const Place box = Box(i);
    const Place button = box->Get<Button>() ? box : box["gift_btn"];
    // The gift is looked up at the press, since the last box changes its content.
    button.OnPress([this, i, box] {
      UIWidgetRewardHintPopup::ShowAt(*box, *layout.tooltip, rewards[GiftIn(i, progress.rewards_claimed)]);
    });
  }
}

// The bar never gets quite full: behind its end there is the last box. Gifts that come after the main rewards don't
// count.
void UIGvntProgress::ShowProgress(std::int32_t claimed, bool smooth) {
  const std::int32_t count = progress.GetRewardsCount(), done = std::min(claimed, count);
  progressbar->SetProgress(float(done) / float(count + 2), smooth);
  layout.root[layout.counter_path].Write(Format("{0}/{1}", {done, count}));
}

void UIGvntProgress::UpdateProgress() {
  // The bar moves smoothly only if something was claimed since the last look, so the comparison
  // must come before the seen value is updated.
  ShowProgress(progress.rewards_claimed, progress.rewards_claimed != progress.progress_last_seen);
  progress.progress_last_seen = progress.rewards_claimed;
}

void UIGvntProgress::UpdateBoxes(GvntBoxesShown shown) {
  ShowBoxes(progress.rewards_claimed, shown);
}

void UIGvntProgress::ShowBoxes(std::int32_t claimed, GvntBoxesShown shown) {
  for (std::size_t i = 0; i < layout.gift_paths.size(); ++i) {
    const std::size_t gift = GiftIn(i, claimed);
    // The claimed count equals the index of the next reward, so a gift at index 2 is still waiting
    // when two are claimed.
    const bool is_waiting = gift < indexes.size() && claimed <= indexes[gift];
    // The next gift obeys `show_next_reward` alone. Others need `show_all_unreceived`, except the
    // very last gift, which shows while it waits.
    const bool may_show =
        gift == NextGift(claimed) ? shown.show_next_reward : shown.show_all_unreceived || gift + 1 == indexes.size();
    const bool is_shown = is_waiting && may_show;
    SceneObject& box = Box(i);
    box.SetActive(is_shown);
    if (!is_shown || box.Get<Button>()) continue;
    auto& animator = AsComponent<Animator>(box);
    // Only a closed box is triggered, so drawing again doesn't repeat the opening.
    if (animator.IsIn("closed")) animator.SetTrigger("open");
  }
}

Vec3 UIGvntProgress::GetPosition() const {
  return layout.root[layout.counter_path]->transform.Position();
}

void UIGvntProgress::Dispose() {
  if (progressbar) progressbar->StopRunningTween();
}

}  // namespace game
