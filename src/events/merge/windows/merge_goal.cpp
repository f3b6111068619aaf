/*
 * Shows one wanted item with its counter and plays the animation that fits what has changed since
 * the last look. SetItem fills or empties the slot, and Update then compares the present amount
 * and completion with those it remembered last time. Both amounts come from the callback given at
 * construction, so Update has to be called again after the field changes.
 */
#include "events/merge/windows/merge_goal.h"

#include <algorithm>

#include "core/text/format.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game {
namespace {

constexpr NameHash AnimTriggerIncrement{"increment"}, AnimTriggerDecrement{"decrement"},
    AnimTriggerComplete{"complete"}, AnimTriggerIdleComplete{"idle_completed"};

}  // namespace

MergeGoal::MergeGoal(Place root, GetItemsAmount get_items_amount, std::function<void(std::uint32_t item)> show_info)
    : root(root),
      goal_icon(root["goal_icon"]),
      animator(root.As<Animator>()),
      get_items_amount(std::move(get_items_amount)) {
  root["help_btn"].OnQuietPress([this, show_info = std::move(show_info)] { show_info(item ? item->proto_id : 0); });
}

void MergeGoal::SetItem(const ItemAmount* new_item) {
  item = new_item ? std::optional(*new_item) : std::nullopt;
  if (!item) first_update = true;  // hidden, it forgets how it looked
  root.Show(item.has_value());
  if (item) goal_icon.Draw(UIRewardUtils::GetIcon(*item, true), SpriteFit::PreserveHeight);
}

std::int64_t MergeGoal::GetLeftAmount() const {
  return item ? std::max<std::int64_t>(item->amount - get_items_amount(item->proto_id), 0) : 0;
}

bool MergeGoal::IsPlayingAnim() const {
  // Reads was_completed, which Update sets, so a completion counts as playing only once Update has
  // noticed it.
  return was_completed && root->IsActive() && !animator.IsIn(AnimTriggerIdleComplete);
}

void MergeGoal::Update() {
  if (!item) return;
  const std::uint32_t have = get_items_amount(item->proto_id);
  const bool is_complete = IsCompleted();
  // Having more than is wanted reads as just enough: 7 of 5 is written as 5/5.
  for (const char* counter : {"text_counter", "text_counter_done"})
    root[counter].Write(Format("{0}/{1}", {std::min<std::int64_t>(have, item->amount), item->amount}));
  // The first look has nothing to compare with, so a goal already met goes straight to its idle
  // state without celebrating.
  if (std::exchange(first_update, false)) {
    if (is_complete) animator.SetTrigger(AnimTriggerIdleComplete);
  } else if (is_complete != was_completed) {
    animator.SetTrigger(is_complete ? AnimTriggerComplete : AnimTriggerDecrement);
  } else if (!is_complete && have != last_amount) {
    animator.SetTrigger(AnimTriggerIncrement);
  }
  was_completed = is_complete;
  last_amount = have;
}

}  // namespace game
