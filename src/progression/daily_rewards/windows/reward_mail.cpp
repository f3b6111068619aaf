/*
 * Fills the envelope of one calendar day from a copy of that day's data and plays its animations.
 * AddReward has to register the item slots before Setup, which shows the texts, the mark and the
 * items; when the day is claimed, Mark opens the envelope and hands over what is to fly. Since the
 * copy never changes, a claim booked elsewhere does not alter what the envelope shows.
 */
#include "progression/daily_rewards/windows/reward_mail.h"

#include <algorithm>
#include <string>

#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

// A canvas with an order of its own would be drawn while its window, which starts a frame later, is still hidden.
void CanvasSortingOrder::Setup(Place part, Canvas& root_canvas, int offset) {
  auto& sorting = AddComponentOnce<CanvasSortingOrder>(part);
  sorting.root_canvas = &root_canvas;
  sorting.canvas = &part.As<Canvas>();
  sorting.canvas->override_sorting = true;
  sorting.offset = offset;
}

void CanvasSortingOrder::LateUpdate() {
  // Read anew each frame, since the window's own order may change: over a window of order 10, an
  // offset of 5 gives 16, and an offset of 0 still lies one above.
  canvas->order = root_canvas->order + offset + 1;
  canvas->sorting_layer = root_canvas->sorting_layer;
}

void RewardMail::AddReward(std::string_view icon_path, std::string_view count_path) {
  reward_icons.push_back(root[icon_path]);
  reward_count.push_back(root[count_path]);
}

void RewardMail::Setup(Canvas& root_canvas) {
  CanvasSortingOrder::Setup(*root, root_canvas, 0);
  root["image_01/text"].Write(L::T("День"));
  root["image_01/number"].Write(std::to_string(day.index + 1));
  if (day.state == EnumDailyRewardState::CLAIMED) root.As<Animator>().Play("opened");
  if (day.state == EnumDailyRewardState::CLAIMED || IsDue()) ShowMark();
  ShowItems();
}

// The mark of an envelope that is set up again stands there already.
void RewardMail::ShowMark() {
  auto& mark = root["mark"].As<Animator>();
  if (!mark.IsIn("opened")) mark.SetTrigger("open");
}

void RewardMail::ShowItems() {
  for (std::size_t i = 0; i < reward_icons.size(); ++i) {
    // Slots beyond the items are hidden: with three slots and two items, the third icon and its
    // text go.
    const bool has_item = i < day.items.size();
    for (SceneObject* part : {reward_icons[i], reward_count[i]}) part->SetActive(has_item);
    if (!has_item) continue;
    const ItemAmount& item = day.items[i];
    Place(*reward_icons[i]).Draw(UIRewardUtils::GetIcon(item, true), SpriteFit::PreserveHeight);
    // An item with no amount keeps its icon and loses only the number.
    reward_count[i]->SetActive(item.amount > 0);
    Place(reward_count[i]).Write(UIExtensions::FmtAmount(item));
  }
}

void RewardMail::BreakSeal() {
  root.As<Animator>().SetTrigger("destroy");
}

void RewardMail::ShowWithoutSeal() {
  root.As<Animator>().Play("opened_no_seal");
}

void RewardMail::Mark(std::vector<SceneObject*>& slots, SettledItems& items) {
  root.As<Animator>().SetTrigger("open_env");
  // Both lists grow by the same index, so a slot and its item stay paired.
  for (std::size_t i = 0; i < std::min(reward_icons.size(), day.items.size()); ++i) {
    slots.push_back(reward_icons[i]);
    items.push_back(day.items[i]);
  }
}

}  // namespace game
