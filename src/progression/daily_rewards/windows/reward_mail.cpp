#include "progression/daily_rewards/windows/reward_mail.h"

#include <algorithm>

#include "common/l.h"
#include "common/object_tree.h"
#include "engine/motion/animator.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game {

void CanvasSortingOrder::Setup(SceneObject& part, Canvas& root_canvas, int offset) {
  auto& sorting = AddComponentOnce<CanvasSortingOrder>(part);
  sorting.root_canvas = &root_canvas;
  sorting.canvas = &AsComponent<Canvas>(part);
  sorting.offset = offset;
}

void CanvasSortingOrder::LateUpdate() {
  canvas->order = root_canvas->order + offset + 1;
  canvas->sorting_layer = root_canvas->sorting_layer;
}

void RewardMail::AddReward(std::string_view icon_path, std::string_view count_path) {
  reward_icons.push_back(&GetChild(*root, icon_path));
  reward_count.push_back(&GetChild(*root, count_path));
}

void RewardMail::Setup(Canvas& root_canvas) {
  CanvasSortingOrder::Setup(*root, root_canvas, 0);
  UIExtensions::ChildText(*root, "image_01/text", L::T("День"));
  if (day.state == EnumDailyRewardState::CLAIMED) AsComponent<Animator>(*root).Play("opened");
  if (day.state == EnumDailyRewardState::CLAIMED || IsDue()) ShowMark();
  if (day.items.size() == reward_icons.size()) ShowItems();
}

void RewardMail::ShowMark() {
  GetChild<Animator>(*root, "mark").SetTrigger("open");
}

void RewardMail::ShowItems() {
  for (std::size_t i = 0; i < day.items.size(); ++i) {
    const ItemAmount& item = day.items[i];
    UIExtensions::SetImage(*reward_icons[i], UIRewardUtils::GetIcon(item, true),
                           UIExtensions::SpriteFit::PreserveHeight);
    reward_count[i]->SetActive(item.amount > 0);
    UIExtensions::SetText(reward_count[i], UIExtensions::FmtAmount(item));
  }
}

void RewardMail::BreakSeal() {
  AsComponent<Animator>(*root).SetTrigger("destroy");
}

void RewardMail::ShowWithoutSeal() {
  AsComponent<Animator>(*root).Play("opened_no_seal");
}

void RewardMail::Mark(std::vector<SceneObject*>& slots, std::vector<ItemAmount>& items) {
  AsComponent<Animator>(*root).SetTrigger("open_env");
  for (std::size_t i = 0; i < std::min(reward_icons.size(), day.items.size()); ++i) {
    slots.push_back(reward_icons[i]);
    items.push_back(day.items[i]);
  }
}

}  // namespace game
