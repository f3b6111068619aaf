/*
 * Fills a bar and reveals tags for the rewards that follow an event's main ones. The constructor
 * draws the current state without animation and records it as seen in the shared GvntProgress.
 * UpdateProgressAnim later goes one step on from what was seen, then records the current progress.
 */
#include "events/panels/bonus_panel.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "events/progress/gvnt_progress.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

BonusPanel::BonusPanel(Place root, GvntProgress& gvnt_progress) : gvnt_progress(gvnt_progress) {
  progress_bar = &LinearSmoothProgressBar::Setup(root["progressbar_anim/progressbar"]);
  const std::int32_t seen = gvnt_progress.GetCurrentProgress(), main = gvnt_progress.GetMaxProgress();
  gvnt_progress.progress_last_seen = seen;  // the player may have left before the last reward was shown
  progress_bar->SetProgress(ShareOf(seen), false);
  for (std::int32_t i = 1; i <= gvnt_progress.GetPeriodicRewardsCount(); ++i) {
    const Place tag = root.Find(Format("progressbar_anim/earned_tags/progress_earned_tag_{0:00}", {i}));
    if (!tag) continue;
    // The list's size is this tag's place, counted from zero. With 10 main rewards and 12 seen,
    // places 0 and 1 are shown and place 2 is not.
    tag.Show(main + std::int32_t(std::ssize(earned_tags)) < seen);
    earned_tags.emplace_back(&tag.As<Animator>());
    if (tag->IsActiveSelf()) earned_tags.back()->Play("opened");
  }
}

// Without periodic rewards the division would be by zero. With 10 main rewards of 14, a progress
// of 11 gives 0.25.
float BonusPanel::ShareOf(std::int32_t progress) const {
  const std::int32_t main = gvnt_progress.GetMaxProgress(), total = gvnt_progress.GetTotalProgress();
  return total == main ? 0 : std::clamp(float(progress - main) / float(total - main), 0.0f, 1.0f);
}

// UpdateProgressAnim plays a single step, however many rewards there were.
Task<void> BonusPanel::UpdateProgressAnim() {
  // The step must be taken before the seen value is overwritten.
  const std::int32_t step = gvnt_progress.progress_last_seen + 1;
  gvnt_progress.progress_last_seen = gvnt_progress.GetCurrentProgress();
  Ref<Animator> tag;
  if (!earned_tags.empty())
    tag = earned_tags[std::size_t(
        std::clamp(step - gvnt_progress.GetMaxProgress() - 1, 0, std::int32_t(earned_tags.size()) - 1))];
  return ShowEarned(progress_bar, ShareOf(step), tag);
}

// Being static and holding copies, the coroutine touches no member of the panel after its waits.
Task<void> BonusPanel::ShowEarned(Ref<LinearSmoothProgressBar> bar, float share, Ref<Animator> tag) {
  if (bar) bar->SetProgress(share);
  co_await Seconds(0.5f);
  if (tag) tag->Owner().SetActive(true);
  co_await Seconds(1);
}

}  // namespace game
