#include "minievents/jigsaw/failed_bubble_progress.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "engine/base/task.h"
#include "engine/motion/animator.h"
#include "minievents/gameplay/mesa_gameplay_m3_win_streak.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr int PLACES = 9;  // circles that can be told apart; the last one of a longer way is called 10
constexpr std::int32_t LONGEST = PLACES + 1;
constexpr float TAG_OFFSET = -8, BOX_OFFSET = 13;

struct Way {
  std::int32_t count, mark;
  int box;  // the look of the one at its end
};

std::string Named(const char* name, const char* last_name, int i, int count) {
  return i == count ? Format(last_name, {10}) : Format(name, {i});
}

void Loss(SceneObject& object, float from = 0) {
  AsComponent<Animator>(object).Play("loss", 0, from);
}

void SetBar(SceneObject& bar, float share) {
  LinearSmoothProgressBar::Setup(bar).SetProgress(share, false);
}

void MoveTo(SceneObject& object, const SceneObject& place, float offset) {
  object.transform.SetPosition(place.transform.Position());
  object.transform.SetLocalPosition(object.transform.LocalPosition() + Vec3{offset, 0, 0});
}

// AnimProgressbar01 is for the way to the first milestone, where all is at stake.
Task<void> AnimProgressbar01(Place layout) {
  co_await EndOfFrame{};
  if (!layout) co_return;
  Loss(layout["progressbar"]);
  SetBar(layout["progressbar/progressbar_blue"], 1);
  UIExtensions::SetActiveWithAnimation(layout["lockboxes/lockbox_01"], true);
  const Place circle = layout["plate_circles/progress_circle_01"];
  circle.Show();
  Loss(circle);
}

// AnimProgressbar is for the way between two milestones, where only what was won since the last one is at stake.
Task<void> AnimProgressbar(Place layout, Way way) {
  co_await EndOfFrame{};
  if (!layout) co_return;
  std::vector<Ref<SceneObject>> lost;
  for (int i = 1; i <= PLACES; ++i) {
    const Place plate = layout["plate/" + Named("plate_{0:00}", "plate_{0}", i, way.count)];
    SceneObject& circle =
        layout["plate_circles/" + Named("progress_circle_{0:00}", "progress_circle_{0}", i, way.count)];
    plate.Show(i < way.count);
    circle.SetActive(i < way.count);
    if (i <= way.mark) lost.push_back(&circle);
  }
  co_await EndOfFrame{};
  if (!layout) co_return;
  const Place tag = layout["progress_earned_tag"], bar = layout["progressbar"];
  MoveTo(tag, layout["plate/plate_01"], TAG_OFFSET);
  bar->transform.SetLocalPosition(tag->transform.LocalPosition());
  Loss(bar);
  for (const Ref<SceneObject>& circle : lost)
    if (circle->IsActive()) Loss(*circle, bar.As<Animator>().NormalizedTime());
  for (const char* name : {"progressbar_blue", "progressbar_red"}) SetBar(bar[name], float(way.mark) / 10);
  const Place boxes = layout["lockboxes"];
  MoveTo(boxes, layout[Format("plate/plate_{0:00}", {way.count})], BOX_OFFSET);
  for (int i = 0; i < boxes->ChildCount(); ++i) {
    boxes->Child(i).SetActive(i == way.box);
    if (i == way.box) UIExtensions::SetActiveWithAnimation(boxes->Child(i), true);
  }
}

}  // namespace

// Show draws a way that is longer than its places on a smaller scale.
void FailedBubbleProgress::Show(Place bubble, const MesaGameplayM3WinStreak& gameplay, int box) {
  const std::int32_t from = gameplay.GetPrevMilestoneProgress();
  const Place first = bubble["progressbar_01"], further = bubble["progressbar"];
  first.Show(from == 0);
  further.Show(from != 0);
  if (from == 0) return AnimProgressbar01(first).Forget();
  const std::int32_t length = gameplay.GetNextMilestoneProgress() - from + 1, count = std::min(length, LONGEST);
  const std::int32_t mark = (gameplay.GetProgressCurrent() - from + 2) * count / length;
  AnimProgressbar(further, {.count = count, .mark = mark, .box = box}).Forget();
}

}  // namespace game
