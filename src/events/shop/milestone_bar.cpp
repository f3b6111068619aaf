/*
 * Lays the unclaimed gifts along a progress bar and builds the steps that move it on. Setup must
 * come first, since the other methods read the progress and root it stores. It draws the bar at
 * the last seen progress, and ShowNewProgress then returns clips for the caller to play, the last
 * of which moves that mark forward.
 */
#include "events/shop/milestone_bar.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/canvas/rect_transform.h"
#include "events/progress/gvnt_progress.h"
#include "events/shop/clip_step.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr float ICON_OFFSET = 10;

}  // namespace

void MilestoneBar::Setup(UIWindowBase& window, SceneObject& bar_root, GvntProgress& gvnt_progress,
                         const OnGift& on_gift) {
  root = &bar_root;
  progress = &gvnt_progress;
  FillPlaces(root, "icon_0{0}", std::size_t(progress->GetRewardsCount()), true);
  for (std::int32_t i = 0; i < progress->GetRewardsCount(); ++i) {
    SceneObject& icon = IconOf(i);
    // Claimed gifts are hidden and skipped, so they are neither placed nor handed to on_gift.
    icon.SetActive(i >= progress->rewards_claimed);
    if (!icon.IsActiveSelf()) continue;
    PlaceIcon(window, icon, i);
    if (on_gift) on_gift(i, icon);
  }
  bar = &LinearSmoothProgressBar::Setup(root["progressbar/progressbar"]);
  bar->SetProgress(progress->GetLastSeenProgressPercent(), false);
}

// Index 0 is "icon_01". The prefix must agree with the pattern that Setup gives to FillPlaces.
SceneObject& MilestoneBar::IconOf(std::int32_t index) const {
  return root["icon_0" + std::to_string(index + 1)];
}

void MilestoneBar::PlaceIcon(UIWindowBase& window, SceneObject& icon, std::int32_t index) {
  const SceneObject& track = root["progressbar"];
  const float width = track.Get<RectTransform>()->Size().x;
  const float share = std::clamp(progress->GetRewardProgressPercent(index), 0.0f, 1.0f);
  // Counts from the middle of the track: with a width of 400 and a share of 0.75, the icon stands
  // 100 + 10 to the right of the track's position.
  UIExtensions::SetX(icon, track.transform.LocalPosition().x + ICON_OFFSET + (share - 0.5f) * width);
  // A new icon waits a quarter of a second per index, so index 2 opens after 0.5 s. The seen mark
  // is set below at once, without waiting for the animation.
  if (progress->IsMilestoneSeen(index))
    AsComponent<Animator>(icon).Play("opened");
  else
    window.StartRoutine(OpenIcon(&icon, 0.25f * float(index)));
  progress->SetMilestoneSeen(index);
}

Task<void> MilestoneBar::OpenIcon(Ref<SceneObject> icon, float delay) {
  if (delay > 0) co_await Seconds(delay);
  // The icon may be gone after the wait, hence the test. The routine is static and needs nothing
  // of the bar.
  if (icon) AsComponent<Animator>(*icon).SetTrigger("open");
}

bool MilestoneBar::HasNewProgress() const {
  return progress->HasNewProgress();
}

bool MilestoneBar::ReachesGift() const {
  return progress->ReachesNextReward();
}

std::vector<UIAnimHelper::Clip> MilestoneBar::ShowNewProgress() {
  const bool has_next = progress->rewards_claimed < progress->GetRewardsCount();
  const std::int32_t current = progress->GetCurrentProgress();
  // Stops at the next gift: with 30 reached, a gift at 20 and a maximum of 100, the bar fills to
  // 0.2 and 20 is noted as seen. The remaining 10 stay new until that gift is claimed.
  const std::int32_t shown = has_next ? std::min(current, progress->GetNextRewardProgress()) : current;
  const float share = float(shown) / float(progress->GetMaxProgress());
  const auto fill = [bar = bar, share] {
    if (bar) bar->SetProgress(share);
  };
  std::vector<UIAnimHelper::Clip> steps{StepOf(fill, 0.5f)};
  if (ReachesGift()) {
    const auto bounce = [icon = Ref(&IconOf(progress->rewards_claimed))] {
      if (icon) UIRewardUtils::Bounce(*icon, 1.2f);
    };
    steps.push_back(StepOf(bounce, 0.25f));
  }
  // Comes last, so a sequence that is cut short leaves the old mark and can be shown again.
  steps.push_back(StepOf([progress = progress, shown] { progress->progress_last_seen = shown; }, 0));
  return steps;
}

}  // namespace game
