/*
 * Shows a jigsaw of one picture: its fragments, and a bar with a circle for each step and a box
 * and a label for each milestone. SetupPicture has to run first, since it finds the roots under
 * which the other methods look up their objects by number. DisplayProgress then sets the resting
 * state of everything from one number, while the Animate methods and BreakFragments play the
 * changes between two numbers. Steps count from 1 and milestones from 0, so Box and Label add 1 to
 * reach the names in the layout.
 */
#include "minievents/jigsaw/ui_mesa_jigsaw.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "ui/place.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

std::string CircleName(std::int32_t step) {
  return Format("progress_circle_{0:00}", {step});
}

}  // namespace

void UIMesaJigsaw::SetupPicture() {
  fragments_root = Part(row->fragments_root);
  fragments_root["complete_parts_glow_vfx"].Hide();
  loss_text = fragments_root["text_loose"];
  const Place area = Part("ui_safe_area/progressbar_anim");
  progress_circles_root = area["plate_circles"];
  progress_boxes_root = area["lockboxes"];
  progress_labels_root = area["earned_tags"];
  progressbar = &LinearSmoothProgressBar::Setup(area["progressbar"]);
  // Counts the circles of the layout up to the first gap, taking the first for granted. This comes
  // before FillPlaces, so that the bar is measured on the layout's own circles.
  std::int32_t places = 1;
  while (progress_circles_root.Find(CircleName(places + 1))) ++places;
  bar = BarBetween(1, places);
  // A way that is longer than the picture puts its further parts on the last place.
  const std::size_t steps = std::size_t(GetMax()), milestones = jigsaw->conf.milestones.size();
  FillPlaces(*fragments_root, row->fragment_prefix + "{0:00}", steps, true);
  FillPlaces(*progress_circles_root, "progress_circle_{0:00}", steps, true);
  FillPlaces(*progress_boxes_root, "lockbox_{0:00}", milestones, true);
  FillPlaces(*progress_labels_root, "progress_earned_tag_{0:00}", milestones, true);
  // Needs the filled circles, because Circle(k) must find one for every step up to GetMax.
  for (std::int32_t k = 1; k <= GetMax(); ++k) PutOnBar(Circle(k), k);
}

SceneObject& UIMesaJigsaw::Fragment(std::int32_t step) {
  return fragments_root[Format("{0}{1:00}", {row->fragment_prefix, step})];
}
SceneObject& UIMesaJigsaw::Circle(std::int32_t step) {
  return progress_circles_root[CircleName(step)];
}
SceneObject& UIMesaJigsaw::Box(std::int32_t milestone) {
  return progress_boxes_root[Format("lockbox_{0:00}", {milestone + 1})];
}
SceneObject& UIMesaJigsaw::Label(std::int32_t milestone) {
  return progress_labels_root[Format("progress_earned_tag_{0:00}", {milestone + 1})];
}

// The bar starts at step 1, not at 0: of 10 steps, progress 1 gives 0, progress 4 gives 3/9 and
// progress 10 gives 1. Progress 0 is clamped to 0, and a single step does not divide by zero.
float UIMesaJigsaw::ProgressRel(std::int32_t progress) const {
  return Clamp01(float(progress - 1) / float(std::max(GetMax() - 1, 1)));
}

void UIMesaJigsaw::DisplayProgress(std::int32_t progress, bool with_glow) {
  // Set before RefreshJigsaw, which reads it to tell collected fragments from closed ones.
  displayed_progress = progress;
  RefreshJigsaw(with_glow);
  progressbar->SetProgress(ProgressRel(progress), false);
  for (std::int32_t k = 1; k <= GetMax(); ++k) PlayState(Circle(k), k <= progress ? "opened" : "closed");
  for (std::int32_t i = 0; i < std::ssize(jigsaw->conf.milestones); ++i) ShowMilestone(i);
  RefreshBottomPromptText();
}

void UIMesaJigsaw::RefreshJigsaw(bool with_glow) {
  for (std::int32_t k = 1; k <= GetMax(); ++k) {
    // Only the next fragment can glow: at progress 3 these are 1 to 3 collected, 4 highlighted and
    // the rest closed. When the picture is complete, no step matches.
    if (with_glow && k == displayed_progress + 1)
      HighlightPath(Fragment(k));
    else
      PlayState(Fragment(k), k > displayed_progress ? "closed" : "collected");
  }
}

void UIMesaJigsaw::HighlightPath(SceneObject& fragment) {
  if (row->highlights_when_open)
    StartRoutine(HighlightWhenOpen(this, &fragment));
  else
    PlayState(fragment, "highlight");
}

// The fragment may be gone after the wait, hence the check before it is played.
Task<void> UIMesaJigsaw::HighlightWhenOpen(Ref<UIMesaJigsaw> window, Ref<SceneObject> fragment) {
  co_await WaitFullOpen(window);
  if (fragment) PlayState(*fragment, "highlight");
}

// A fall from 5 to 3 breaks fragments 4 and 5; without a fall the loop does nothing.
void UIMesaJigsaw::BreakFragments(std::int32_t was, std::int32_t now) {
  for (std::int32_t k = now + 1; k <= was; ++k) PlayState(Fragment(k), "break");
}

// New fragments start together, without a wait between them: from 3 to 5, both 4 and 5. The final
// glow needs a gain that reaches GetMax, so a complete picture shown again does not repeat it.
Task<void> UIMesaJigsaw::AnimateFragmentsCollected(std::int32_t was, std::int32_t now) {
  for (std::int32_t k = was + 1; k <= now; ++k) {
    const Place fragment = Fragment(k);
    PlayCollect(fragment);
    RaiseImage(fragment[row->image_layer]);
  }
  co_await Seconds{2.5f};
  if (now <= was || now != GetMax()) co_return;
  fragments_root["complete_parts_glow_vfx"].Show();
  co_await Seconds{1.5f};
}

// The event is held by value to stay alive across the waits. Continue is hidden until the gift's
// window has closed and the label has opened, so the order of the waits matters.
Task<void> UIMesaJigsaw::AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) {
  const std::int32_t milestone = uie->milestone_index();
  ShowContinue(false);
  PlayState(Box(milestone), "close");
  co_await Seconds{0.25f};
  const WindowEnd end = OpenMilestone(*uie, Box(milestone).transform.Position());
  co_await end.Comes();
  co_await Seconds{0.5f};
  Label(milestone).SetActive(true);
  PlayState(Label(milestone), "open");
  co_await Seconds{0.5f};
  ShowContinue(true);
}

}  // namespace game
