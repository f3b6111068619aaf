#include "ui/rewards/reward_slots.h"

#include <algorithm>

#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game::RewardSlots {

std::vector<SceneObject*> Choose(SceneObject& reward_layouts, std::size_t count) {
  const auto& specs = UIRewardUtils::layout_specs;
  const auto spec = std::ranges::find(specs, static_cast<std::int32_t>(count), &UIRewardUtils::LayoutSpec::rewards);
  reward_layouts.SetActive(true);
  SetActiveAllChildren(reward_layouts, false);
  if (spec == specs.end()) return {};

  SceneObject& row = GetChild(reward_layouts, spec->name);
  row.SetActive(true);
  for (int i = 0; i < row.ChildCount(); ++i) GetChild(row.Child(i), "reward_01").SetActive(false);
  std::vector<SceneObject*> slots;
  for (const std::string& place : spec->children) {
    slots.push_back(&GetChild(row, place + "/reward_01"));
    slots.back()->SetActive(true);
  }
  return slots;
}

void Fill(SceneObject& slot, const ItemAmount& reward) {
  UIExtensions::ChildText(slot, "counter_txt", UIRewardUtils::GetRewardName(reward, false));
  UIExtensions::SetImage(GetChild(slot, "icon_placeholder"), UIRewardUtils::GetIcon(reward, true),
                         UIExtensions::SpriteFit::PreserveHeight);
}

std::vector<SceneObject*> Show(SceneObject& reward_layouts, const std::vector<ItemAmount>& rewards) {
  const std::vector<SceneObject*> slots = Choose(reward_layouts, rewards.size());
  for (std::size_t i = 0; i < slots.size(); ++i) Fill(*slots[i], rewards[i]);
  return slots;
}

}  // namespace game::RewardSlots
