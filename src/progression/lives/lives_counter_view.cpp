/*
 * Shows the state of a StockRegenerator, which must be set before Start. Start finds the parts of
 * the widget and gives the timer callbacks that ask the regenerator; Update then only switches the
 * icon for unlimited lives. Rewards fly to whichever heart is showing.
 */
#include "progression/lives/lives_counter_view.h"

#include "common/fmt.h"
#include "common/object_tree.h"
#include "core/log.h"
#include "progression/inventory/stock_regenerators.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/timer_view.h"

namespace game {

double AnimatedLivesCounterLabel::GetValue() const {
  return static_cast<double>(lives->GetCurrentValue());
}

void LivesCounterView::Start() {
  auto& timer = AddComponentOnce<TimerView>(Place(Owner())[lives_timer_path]);
  timer.format = TimerView::Format::Custom;
  timer.custom_formatter = [this](std::uint32_t interval) { return TimerFormatter(interval); };
  timer.Init([this] { return GetTimeToDisplay(); });

  heart_icon = Place(Owner())[heart_icon_path];
  unlim_icon = Place(Owner()).Find(unlim_icon_path);
  if (!unlim_icon) {
    Log::Error(Format("No 'Unlimited lives' icon '{0}' in '{1}'", {unlim_icon_path, Owner().Name()}));
    // Update uses this icon without a check, so a copy of the heart stands in for a missing one.
    unlim_icon = &CloneTpl(*heart_icon);
  }

  counter = &AddComponentOnce<AnimatedLivesCounterLabel>(Place(Owner())[lives_count_path]);
  counter->lives = lives_mgr;
  // A time set before Start was only remembered, as there was no counter to take it yet.
  counter->ANIM_TIME = amin_time;
}

void LivesCounterView::Update() {
  unlim_icon->SetActive(lives_mgr->IsUnlimited());
}

void LivesCounterView::SetAnimTime(float value) {
  amin_time = value;
  if (counter) counter->ANIM_TIME = value;
}

std::uint32_t LivesCounterView::GetTimeToDisplay() const {
  return lives_mgr->IsUnlimited() ? lives_mgr->SecondsLeftUnlimited() : lives_mgr->SecondsUntilNextRegen();
}

std::string LivesCounterView::TimerFormatter(std::uint32_t interval) const {
  // The interval is ignored while lives are full, when it would be 0.
  return ShouldDisplayMaxText() ? max_lives_text : fmt::FmtInterval(static_cast<float>(interval), true);
}

bool LivesCounterView::ShouldDisplayMaxText() const {
  return !lives_mgr->IsUnlimited() && lives_mgr->IsMax();
}

SceneObject* LivesCounterView::GetRewardTransform() {
  if (unlim_icon && unlim_icon->IsActiveSelf()) return unlim_icon.Get();
  if (!heart_icon) Log::ErrorRemote(Format("Missing reward transform: '{0}'", {Owner().Name()})).Forget();
  return heart_icon.Get();
}

void LivesCounterView::OnRewardFlightComplete(const ItemAmount&, SceneObject*, std::function<void()> on_done) {
  // The view may be gone before the flight ends. Then nothing bounces, but on_done is still
  // called, so whoever waits for it can go on.
  if (SceneObject* icon = IsGone() ? nullptr : GetRewardTransform()) UIRewardUtils::Bounce(*icon, 1.2f);
  if (on_done) on_done();
}

}  // namespace game
