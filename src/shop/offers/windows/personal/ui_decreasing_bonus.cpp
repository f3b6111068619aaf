/*
 * Shows up to two packs with the bonus of the interval that the offer's remaining time falls in,
 * and a bar of the intervals. The window has a clock of its own: GetOfferFullTimeLeft gives the
 * saved time until check_saved_time_left is set, and the real time after that. Fill loads the
 * saved time before it draws anything; Update draws that state, waits until the animations rest,
 * then moves to the present. UpdateBar compares the interval with the one shown last and starts
 * the drop when they differ.
 */
#include "shop/offers/windows/personal/ui_decreasing_bonus.h"

#include <algorithm>

#include "common/g.h"
#include "common/l.h"
#include "core/text/format.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "script/nodes/flow_nodes.h"
#include "shop/offers/personal/special_offer_for_you_decreasing_bonus.h"
#include "ui/motion/ui_appear_animations.h"
#include "ui/place.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/numbered_places.h"
#include "ui/widgets/smooth_progress_bar.h"

namespace game {

namespace {

constexpr NameHash AnimShowBonus{"show_bonus"}, AnimCrushBonus{"crush_bonus"};
// BONUS_BAR is built from BONUS_ROOT and must stay after it, since these strings are initialized
// in the order in which they are declared.
const std::string BONUS_ROOT = "action_decriasing_bonus_anchor/action_decriasing_bonus_anim/",
                  BONUS_BAR = BONUS_ROOT + "progressbar_anchor/progressbar_anim/progressbar/";

constexpr const char* BONUS_REWARDS[] = {
    "pivot/panel_01_anchor/panel_01_pivot/panel_01",  "pivot/pivot_02_anchor/pivot_01/panel_02_anchor",
    "pivot/pivot_02_anchor/pivot_01/panel_03_anchor", "pivot/pivot_02_anchor/pivot_01/panel_03_anchor (1)",
    "pivot/pivot_03_anchor/pivot_02/panel_04_anchor", "pivot/pivot_03_anchor/pivot_02/panel_05_anchor",
    "pivot/pivot_03_anchor/pivot_02/panel_06_anchor", "pivot/pivot_04_anchor/pivot_02/panel_04_anchor",
    "pivot/pivot_04_anchor/pivot_02/panel_05_anchor"};

}  // namespace

SpecialOfferForYouDecreasingBonus& UIDecreasingBonus::offer() const {
  return OfferAs<SpecialOfferForYouDecreasingBonus>();
}

void UIDecreasingBonus::Fill() {
  const auto& conf = offer().sale_conf();
  MakeCloseButton(OnTopPanel("close_btn"));
  Part(OnTopPanel("title_text")).Write(conf.title());
  SetupTimer(Part(BONUS_ROOT + "time_counter"), conf.timer_format());
  Part(BONUS_ROOT + "message_text").Write(conf.sub_title());
  bar = &LinearSmoothProgressBar::Setup(Part(BONUS_BAR + "progressbar"));
  SetupAvatar(BONUS_ROOT + "texture_render/pivot");
  LoadSavedTime();
  FillPlates();
  FillBarLabels();
  // The real time is saved, not the window's, so that the next opening starts from what was left
  // at this close. Without a time item nothing is kept.
  AddCloseCb([sale = &offer()] {
    if (const std::uint32_t item = sale->sale_conf().time_item)
      G::self->player_inventory->SetTotalAmount(item, sale->GetOfferFullTimeLeft());
  });
}

void UIDecreasingBonus::LoadSavedTime() {
  const std::uint32_t item = offer().sale_conf().time_item;
  saved_time_left = item == 0 ? 0 : G::self->player_inventory->GetTotalAmount(item);
  // A total of zero counts as nothing saved. The window then starts from the present, and setting
  // the flag means that no old state is shown and no catching up is played.
  if (saved_time_left != 0) return;
  saved_time_left = offer().GetOfferFullTimeLeft();
  if (item != 0) G::self->player_inventory->SetTotalAmount(item, saved_time_left);
  check_saved_time_left = true;
}

std::int64_t UIDecreasingBonus::GetOfferFullTimeLeft() const {
  return check_saved_time_left ? offer().GetOfferFullTimeLeft() : saved_time_left;
}

// The packs

void UIDecreasingBonus::FillPlates() {
  for (std::size_t number = 1; number <= 2; ++number) FillPack(number);
}

void UIDecreasingBonus::FillPack(std::size_t number) {
  const std::string anchor = BONUS_ROOT + Format("plate_0{0}_anchor", {number});
  const Place mark = Part(BONUS_ROOT + Format("bonus_mark_0{0}", {number}));
  const auto& refs = offer().GetPackRefs();
  // number counts from 1. An offer with a single pack hides the second plate together with its
  // mark.
  const OfferPtr pack = number <= refs.size() ? offer().GetOffer(refs[number - 1]) : nullptr;
  Part(anchor).Show(pack != nullptr);
  mark.Show(pack != nullptr);
  if (!pack) return;
  const auto& interval = offer().GetIntervalReward(refs[number - 1], GetOfferFullTimeLeft());
  mark["text_01"].Write(L::T("+{0}%", {interval.bonus}));
  mark["text_02"].Write(L::T("Бонус!"));
  const Place plate = Part(anchor + "/plate_01_anim/plate_01");
  FillPlate(plate, pack, {BONUS_REWARDS}, [this, pack] {
    ReportClick();
    BuyIfStoreAnswers(pack);
  });
  // These rewards depend on the interval and go into the same places that FillPlate was given, so
  // they are written after it.
  PackRewards::FillPackRewards(plate, SeparateAvailableItems(interval.rewards), BONUS_REWARDS);
}

// The bar. Each interval has an equal part of it, the last one the first part.

void UIDecreasingBonus::FillBarLabels() {
  const auto& intervals = offer().GetFirstPackRef().interval2reward;
  const std::vector<SceneObject*> labels =
      FillPlaces(Part(BONUS_BAR + "progressbar")->Parent(), "counter_0{0}", intervals.size(), true);
  const Rect area = Part(BONUS_BAR + "progressbar").As<RectTransform>().LocalRect();
  const float part = area.width / float(labels.size());
  for (std::size_t i = 0; i < labels.size(); ++i) {
    // The labels run against the intervals: with three, the first label shows intervals[2]. In an
    // area 300 wide that starts at -150, each part is 100 wide and the labels stand at -100, 0 and
    // 100.
    Place(labels[i]).Write(L::T("+{0}%", {intervals[labels.size() - 1 - i].bonus}));
    UIExtensions::SetX(*labels[i], area.x + part * (float(i) + 0.5f));
  }
}

std::size_t UIDecreasingBonus::FindInterval() const {
  const auto& ref = offer().GetFirstPackRef();
  // The index is the distance from the start of the vector, which holds only while
  // GetIntervalReward returns a reference to an element of this very ref.interval2reward, not to a
  // copy.
  return std::size_t(&offer().GetIntervalReward(ref, GetOfferFullTimeLeft()) - ref.interval2reward.data());
}

void UIDecreasingBonus::Update() {
  if (!bar) return;
  const bool is_at_rest = !anims->helper->IsPlayingAnything();
  // The first call draws the bar even during the opening animation. Later ones wait for rest, so
  // that they don't cut a running animation short.
  if (current_interval_index == -1 || is_at_rest) UpdateBar(false);
  if (check_saved_time_left || !is_at_rest) return;
  check_saved_time_left = true;
  UpdateBar(true);
}

void UIDecreasingBonus::UpdateBar(bool animated) {
  const auto& intervals = offer().GetFirstPackRef().interval2reward;
  const std::int64_t time = GetOfferFullTimeLeft();
  const std::size_t index = FindInterval();
  std::int64_t duration = intervals[index].duration, left = offer().GetOfferIntervalLeft(time);
  // An interval without a duration, or the last one, lasts as long as the offer does. With an
  // offer of 100 and intervals of 40, 30 and 0, the last gets 100 - 40 - 30 = 30, and 15 left fill
  // half of its part.
  if (duration == 0 || index + 1 == intervals.size()) {  // to the end of the offer
    duration = offer().conf->duration;
    for (std::size_t i = 0; i < index; ++i) duration -= intervals[i].duration;
    left = time;
  }
  const int parts = int(intervals.size());
  // Taking the largest of the three keeps the share from exceeding 1 when more time is left than
  // the duration says, and avoids division by zero.
  const float share = float(left) / float(std::max<std::int64_t>({duration, left, 1}));
  bar->SetNonlinearProgress(share, parts - int(index), parts, animated, TWEEN_TIME);

  if (current_interval_index != std::int32_t(index)) {
    if (current_interval_index == -1)
      FillPlates();
    else
      PlayDrop();
  } else if (animated) {
    // The wait keeps the helper busy while the bar moves; otherwise the next Update would find it
    // at rest and set the bar without animation.
    anims->helper->SchedulePlayback(RunnableNode(MakeNode<SysScript::WaitForSec>(TWEEN_TIME)));
  }
  // Stored as soon as the drop is scheduled, so that later frames don't schedule it again.
  current_interval_index = std::int32_t(index);
}

void UIDecreasingBonus::PlayDrop() {
  UIAnimHelper::Clip show(AnimShowBonus);
  // The plates are refilled with the second clip, so the old bonus stays on them while it is being
  // crushed.
  show.prepare_action = [this] { FillPlates(); };
  anims->helper->SchedulePlayback(UIAnimHelper::Playback::Seq({AnimCrushBonus, show}));
}

}  // namespace game
