#include "ui/rewards/reward_slots.h"

#include <algorithm>

#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"

namespace game::RewardSlots {

static constexpr std::size_t BESIDE_CHARACTER = 4;  // that many find room as they are

std::vector<SceneObject*> Choose(Place reward_layouts, std::size_t count) {
  const auto& specs = UIRewardUtils::layout_specs;
  const auto spec =
      std::ranges::find(specs, static_cast<std::int32_t>(std::min(count, MOST)), &UIRewardUtils::LayoutSpec::rewards);
  reward_layouts.Show();
  SetActiveAllChildren(reward_layouts, false);
  if (spec == specs.end()) return {};

  const Place row = reward_layouts[spec->name];
  row.Show();
  for (int i = 0; i < row->ChildCount(); ++i) Place(row->Child(i))["reward_01"].Hide();
  std::vector<SceneObject*> slots;
  for (const std::string& place : spec->children) {
    slots.push_back(row[place + "/reward_01"]);
    slots.back()->SetActive(true);
  }
  return slots;
}

void Fill(Place slot, const ItemAmount& reward) {
  slot["counter_txt"].Write(UIRewardUtils::GetRewardName(reward, false));
  slot["icon_placeholder"].Draw(UIRewardUtils::GetIcon(reward, true), SpriteFit::PreserveHeight);
}

std::vector<SceneObject*> Show(Place reward_layouts, const SettledItems& rewards, Place character) {
  const std::vector<SceneObject*> slots = Choose(reward_layouts, rewards.size());
  if (character && slots.size() > BESIDE_CHARACTER) {
    engine::Transform& row = slots.front()->Parent()->Parent()->transform;
    row.SetLocalScale(Vec3::One() * 0.8f);
    row.SetLocalPosition({150 - reward_layouts->transform.LocalPosition().x, 0, 0});
  }
  for (std::size_t i = 0; i < slots.size(); ++i) Fill(*slots[i], rewards[i]);
  return slots;
}

}  // namespace game::RewardSlots
