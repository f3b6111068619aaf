/*
 * Shows two pictures one after the other in a single window, split after FIRST_PART wins. Steps
 * are numbered through both, while PlaceOf maps them onto plates and circles that the pictures
 * share. The flag is_first_shown decides the range of steps, the bar and the milestones in view,
 * so DisplayProgress sets it before it refreshes anything. The gift that ends the first picture
 * holds the change back: until it is given the first picture stays, and AnimateMilestoneReward
 * then goes on to the second through SwitchPart.
 */
#include "minievents/jigsaw/ui_mesa_jigsaw_x2.h"

#include <algorithm>

#include "common/object_tree.h"
#include "core/text/format.h"
#include "minievents/mesa_extensions.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {
namespace {

constexpr std::int32_t FIRST_PART = MesaExtensions::FIRST_PART_WINS;

// The second picture begins on a place of its own and then reuses those of the first. If
// FIRST_PART is 9, step 10 keeps place 10, step 11 takes place 1 and step 12 place 2. Steps beyond
// STEPS share the last place.
std::int32_t PlaceOf(std::int32_t step) {
  step = std::min(step, UIMesaJigsawX2::STEPS);
  return step <= FIRST_PART + 1 ? step : step - FIRST_PART - 1;
}

std::vector<UIMesaJigsawX2::FragmentSpec> BouquetFragments() {
  const std::string vase = "puzzle_06_bouquet_vase_part";
  // Each entry is one step, and an entry with two names moves two objects together. There must be
  // FIRST_PART entries before the flowers, because Fragments finds a step by its position in this
  // list.
  std::vector<UIMesaJigsawX2::FragmentSpec> specs{{{vase + "01"}},
                                                  {{vase + "02"}},
                                                  {{vase + "03"}},
                                                  {{vase + "04_01", vase + "04_02"}},
                                                  {{vase + "05", vase + "05_02"}},
                                                  {{vase + "06_front"}},
                                                  {{vase + "07"}},
                                                  {{vase + "08"}},
                                                  {{vase + "09"}}};
  for (int i = 1; i <= UIMesaJigsawX2::STEPS - FIRST_PART; ++i)
    specs.push_back({{Format("puzzle_06_bouquet_flowers_part{0:00}", {i})}});
  return specs;
}

std::string FragmentName(EnumMesaJigsawTheme theme, int step) {
  if (theme != EnumMesaJigsawTheme::StainedGlass22 && theme != EnumMesaJigsawTheme::PersianRug22)
    return Format("part{0:00}", {step});
  // The second picture counts from 1 again: if FIRST_PART is 9, step 11 is base02_part02, while
  // the other themes call it part11.
  return step <= FIRST_PART ? Format("base01_part{0:00}", {step}) : Format("base02_part{0:00}", {step - FIRST_PART});
}

}  // namespace

void UIMesaJigsawX2::Start() {
  // The fragment names must be there before the base starts, since its first DisplayProgress
  // already plays their states.
  InitParams();
  InitAnims();
  UIMesaJigsawBase::Start();
}

void UIMesaJigsawX2::InitParams() {
  if (row->theme == EnumMesaJigsawTheme::Bouquet22) {
    fragments = BouquetFragments();
    return;
  }
  for (int step = 1; step <= STEPS; ++step) fragments.push_back({{FragmentName(row->theme, step)}});
}

// InitAnims lets the window open with the picture that the player is busy with.
void UIMesaJigsawX2::InitAnims() {
  if (!anims) return;
  const MesaUIEventQueue& news = jigsaw->hub.ui_events;
  // The count may already be past the first picture while its last win or gift still waits to be
  // replayed. The window then has to open with the first picture, as the replay begins there.
  const bool is_first = MesaExtensions::IsFirstRewardPart(*jigsaw) ||
                        std::ranges::any_of(news.SelectAll<MesaUIEventProgressChanged>(*jigsaw),
                                            [](const auto& uie) { return MesaExtensions::IsTransition(*uie); }) ||
                        std::ranges::any_of(news.SelectAll<MesaUIEventMilestoneReached>(*jigsaw),
                                            [&](const auto& uie) { return EndsFirstPicture(uie->milestone_index()); });
  anims->AnimationOpen = is_first ? UIAppearAnimations::StateOpen : UIAppearAnimations::StateClosed02;
  anims->AnimationClose = is_first ? UIAppearAnimations::StateClose : UIAppearAnimations::StateClose02;
}

void UIMesaJigsawX2::SetupPicture() {
  fragments_root = Part("ui_safe_area/object_anim");
  loss_text = Part(row->text_loose);
  const Place area = Part("ui_safe_area/progressbar_anim");
  progress_plates_root = area["plate"];
  progress_circles_root = area["plate_circles"];
  progress_boxes_root = area["lockboxes"];
  progress_labels_root = area["earned_tags"];
  progressbar_part_01 = area["progressbar_part_01"];
  progressbar_part_02 = area["progressbar_part_02"];
  // Both bars are measured now, while the circles stand where the layout put them. The pictures
  // share circles and PutOnBar moves them, so measuring the second bar at the switch would read
  // places already changed.
  first_bar = BarBetween(1, FIRST_PART);
  second_bar = BarBetween(FIRST_PART + 1, STEPS);
}

// Needs is_first_shown to be up to date. It leaves one of the two bars active and points
// progressbar and bar at it, and ProgressRel then counts along the same picture.
void UIMesaJigsawX2::RefreshProgressBar() {
  progressbar_part_01->SetActive(is_first_shown);
  progressbar_part_02->SetActive(!is_first_shown);
  progressbar = &LinearSmoothProgressBar::Setup(is_first_shown ? *progressbar_part_01 : *progressbar_part_02);
  bar = is_first_shown ? first_bar : second_bar;
}

std::int32_t UIMesaJigsawX2::FirstStep() const {
  return is_first_shown ? 1 : FIRST_PART + 1;
}
std::int32_t UIMesaJigsawX2::LastStep() const {
  return is_first_shown ? std::min(FIRST_PART, GetMax()) : GetMax();
}

std::vector<SceneObject*> UIMesaJigsawX2::Fragments(std::int32_t step) {
  std::vector<SceneObject*> found;
  // Steps count from 1, so 0 must not be passed. A step beyond STEPS gives the last fragment
  // again.
  for (const std::string& name : fragments[std::size_t(std::min(step, STEPS)) - 1].children)
    found.push_back(fragments_root[name]);
  return found;
}
Place UIMesaJigsawX2::Plate(std::int32_t step) {
  return progress_plates_root[Format("plate_{0:00}", {PlaceOf(step)})];
}
SceneObject& UIMesaJigsawX2::Circle(std::int32_t step) {
  return progress_circles_root[Format("progress_circle_{0:00}", {PlaceOf(step)})];
}

// The count also serves as the index of the second picture's first milestone, so the milestones
// must be sorted by progress.
std::int32_t UIMesaJigsawX2::CountFirstMilestones() const {
  return std::int32_t(std::ranges::count_if(jigsaw->conf.milestones,
                                            [](const auto& milestone) { return milestone.progress <= FIRST_PART; }));
}

// Both pictures use the same places. Milestones that there are no places for share the first.
const char* UIMesaJigsawX2::PlaceOfMilestone(std::int32_t milestone, const Places& places) const {
  const std::int32_t first = CountFirstMilestones(), all = std::int32_t(jigsaw->conf.milestones.size());
  // Places are counted back from the last gift of a picture, so that this gift gets the first
  // entry however many there are. With 3 milestones in the first picture and 7 in all, milestone 2
  // takes places.first[0], milestone 0 places.first[2], and milestone 6 places.second[0].
  return milestone < first ? places.first[std::min(first - 1 - milestone, 3)]
                           : places.second[std::min(all - 1 - milestone, 3)];
}
SceneObject& UIMesaJigsawX2::Box(std::int32_t milestone) {
  static constexpr Places BOXES{{"lockbox_03", "lockbox_02", "lockbox_01", "lockbox_part_02_01"},
                                {"lockbox_03", "lockbox_part_02_01", "lockbox_02", "lockbox_01"}};
  return progress_boxes_root[PlaceOfMilestone(milestone, BOXES)];
}
SceneObject& UIMesaJigsawX2::Label(std::int32_t milestone) {
  static constexpr Places LABELS{
      {"progress_earned_tag_03", "progress_earned_tag_02", "progress_earned_tag_01", "progress_earned_tag_part_02_01"},
      {"progress_earned_tag_03", "progress_earned_tag_part_02_01", "progress_earned_tag_02", "progress_earned_tag_01"}};
  return progress_labels_root[PlaceOfMilestone(milestone, LABELS)];
}

bool UIMesaJigsawX2::EndsFirstPicture(std::int32_t milestone) const {
  // An event whose maximum does not go beyond FIRST_PART has no second picture, so its gift at
  // that step ends nothing.
  return jigsaw->conf.milestones[std::size_t(milestone)].progress == FIRST_PART && GetMax() > FIRST_PART;
}

// WaitsForFirstEnd tells whether the gift for the first picture is still to be taken: it comes before the second one.
bool UIMesaJigsawX2::WaitsForFirstEnd() const {
  const std::int32_t last = CountFirstMilestones() - 1;
  return displayed_progress == FIRST_PART && last >= 0 && EndsFirstPicture(last) && !IsGiftGiven(last);
}

float UIMesaJigsawX2::ProgressRel(std::int32_t progress) const {
  // If the first picture has steps 1 to 9, step 1 gives 0, step 5 gives 0.5 and step 9 gives 1.
  // Progress 0 would fall below the bar and is clamped to 0. The lower limit of 1 keeps a picture
  // of one step from dividing by zero.
  return Clamp01(float(progress - FirstStep()) / float(std::max(LastStep() - FirstStep(), 1)));
}

void UIMesaJigsawX2::DisplayProgress(std::int32_t progress, bool need_show_transition) {
  displayed_progress = progress;
  // At exactly FIRST_PART both pictures are possible: the first, complete, while its gift is due,
  // and otherwise the second, still empty. A transition skips that check. WaitsForFirstEnd reads
  // displayed_progress, which is why that is set first.
  is_first_shown = progress < FIRST_PART || GetMax() <= FIRST_PART || (!need_show_transition && WaitsForFirstEnd());
  RefreshJigsaw();
  RefreshProgressBar();
  RefreshProgressBarCircles();
  RefreshProgressBarMilestones(need_show_transition);
  RefreshBottomPromptText();
}

void UIMesaJigsawX2::RefreshJigsaw() {
  for (std::int32_t step = 1; step <= GetMax(); ++step)
    for (SceneObject* fragment : Fragments(step))
      PlayState(*fragment, step > displayed_progress ? "closed" : "collected");
}

void UIMesaJigsawX2::RefreshProgressBarCircles() {
  progressbar->SetProgress(ProgressRel(displayed_progress), false);
  // The pictures share these objects, so everything is hidden first. Otherwise places from the
  // other picture, or beyond this one's last step, would stay in view.
  SetActiveAllChildren(*progress_plates_root, false);
  SetActiveAllChildren(*progress_circles_root, false);
  for (std::int32_t step = FirstStep(); step <= LastStep(); ++step) {
    for (const Place part : {Plate(step), Place(Circle(step))}) {
      part.Show();
      PutOnBar(part, step);
    }
    PlayState(Circle(step), step > displayed_progress ? "closed" : "opened");
  }
}

void UIMesaJigsawX2::RefreshProgressBarMilestones(bool need_show_transition) {
  SetActiveAllChildren(*progress_boxes_root, false);
  SetActiveAllChildren(*progress_labels_root, false);
  const std::int32_t first = CountFirstMilestones(), all = std::int32_t(jigsaw->conf.milestones.size());
  for (std::int32_t i = is_first_shown ? 0 : first; i < (is_first_shown ? first : all); ++i) {
    Box(i).SetActive(true);
    ShowMilestone(i);
    // Replaces the state that ShowMilestone has just played. The boxes of the new picture start
    // out closed, and AnimateMilestoneReward drops them in one by one.
    if (need_show_transition) PlayState(Box(i), "closed");
  }
}

void UIMesaJigsawX2::BreakFragments(std::int32_t was, std::int32_t now) {
  // A loss from 5 to 3 breaks the fragments of steps 4 and 5.
  for (std::int32_t step = now + 1; step <= was; ++step)
    for (SceneObject* fragment : Fragments(step)) PlayState(*fragment, "break");
}

Task<void> UIMesaJigsawX2::AnimateFragmentsCollected(std::int32_t was, std::int32_t now) {
  for (std::int32_t step = was + 1; step <= now; ++step) {
    for (const Place fragment : Fragments(step)) {
      PlayCollect(fragment);
      // Tries image_anchor, then image_anchor_01 and so on, up to the number of children. Names
      // that are not found are passed over, so fragments with one image and with several both
      // work.
      for (int i = 0; i <= fragment->ChildCount(); ++i) {
        const std::string anchor = i == 0 ? "image_anchor" : Format("image_anchor_0{0}", {i});
        if (const Place image = fragment.Find(anchor + "/image")) RaiseImage(image);
      }
    }
    // The pause comes once for a step, so fragments that belong to the same step are collected
    // together.
    co_await Seconds{1.5f};
  }
}

// Points at the part to be won next. The two pictures have no such link.
Task<void> UIMesaJigsawX2::AnimateNextFragment(std::int32_t was, std::int32_t now) {
  for (std::int32_t step = was + 1; step <= now; ++step) {
    // The last fragment has no successor, and without this check step + 1 would go past the list.
    if (step == FIRST_PART || step >= std::ssize(fragments)) continue;
    co_await Seconds{0.5f};
    bool has_hint = false;
    for (SceneObject* fragment : Fragments(step + 1)) {
      // Fragments whose animator lacks this parameter give no hint, and a step without a hint does
      // not get the longer pause.
      if (!AsComponent<Animator>(*fragment).HasParameter("next")) continue;
      SetTrigger(*fragment, "next");
      has_hint = true;
    }
    if (has_hint) co_await Seconds{1.5f};
  }
}

// SwitchPart goes on to the second picture with the last gift of the first, and returns whether it did.
bool UIMesaJigsawX2::SwitchPart(std::int32_t milestone) {
  if (!is_first_shown || !EndsFirstPicture(milestone)) return false;
  // The trigger is played when the window is fully open. In either case the second picture is
  // drawn below, and the closing animation is changed here to match it.
  if (IsFullyOpen() && anims) {
    SetTrigger(Owner(), "next_level");
    anims->AnimationClose = UIAppearAnimations::StateClose02;
  }
  // The flag is needed here: without it, a gift not yet counted as given would keep the first
  // picture in view.
  DisplayProgress(FIRST_PART, true);
  return true;
}

Task<void> UIMesaJigsawX2::AnimateMilestoneReward(std::shared_ptr<MesaUIEventMilestoneReached> uie) {
  const std::int32_t milestone = uie->milestone_index();
  ShowContinue(false);
  PlayState(Box(milestone), "close");
  co_await Seconds{0.25f};
  // The position is read before SwitchPart, which may hand the same box to a milestone of the
  // second picture.
  const WindowEnd end = OpenMilestone(*uie, Box(milestone).transform.Position());
  co_await Seconds{0.5f};
  // The picture changes while the gift's window is still up, as its end is awaited only
  // afterwards.
  const bool has_switched = SwitchPart(milestone);
  co_await end.Comes();
  co_await Seconds{1.1f};
  SetTrigger(Owner(), "progressbar");
  if (!has_switched) {  // else its place is that of a gift still to come
    Label(milestone).SetActive(true);
    PlayState(Label(milestone), "open");
  }
  // Runs after a switch alone. If milestone 2 of 7 ended the first picture, boxes 3 to 6 drop in,
  // half a second apart.
  for (std::int32_t i = milestone + 1; has_switched && i < std::ssize(jigsaw->conf.milestones); ++i) {
    co_await Seconds{0.5f};
    PlayState(Box(i), "drop");
  }
  ShowContinue(true);
}

}  // namespace game
