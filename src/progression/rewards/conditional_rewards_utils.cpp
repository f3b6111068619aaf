#include "progression/rewards/conditional_rewards_utils.h"

#include "common/object_tree.h"
#include "records/progression/rewards.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui_extensions.h"

namespace game::ConditionalRewardsUtils {

bool TrySetupRewardToSlot(const std::function<SceneObject*()>& get_slot,
                          const std::function<ConditionalRewards::Result()>& get_reward, EnumIconDisplayMode mode,
                          SceneObject* effect, bool was_active) {
  SceneObject* const slot = get_slot();
  if (!slot) return false;
  const ConditionalRewards::Result reward = get_reward();
  const bool is_shown = reward && SetupRewardToSlot(*slot, *reward, mode, was_active);
  slot->SetActive(is_shown);
  if (effect) effect->SetActive(is_shown);
  return is_shown;
}

bool SetupRewardToSlot(SceneObject& slot, const SettledItems& reward, EnumIconDisplayMode mode, bool was_active) {
  Image* const image = GetFirstComponent<Image>(slot);
  slot.SetActive(image != nullptr);
  if (!image) return false;
  if (was_active) return true;

  const ItemAmount& item = reward.at(0);
  const auto* const proto = dynamic_cast<const ProtoConditionalReward*>(UIRewardUtils::GetConf(item));
  if (mode == EnumIconDisplayMode::InstantiatePrefab && proto && !proto->conditional_reward_icon.empty())
    UIExtensions::SetPrefab(*image, proto->conditional_reward_icon, SpriteFit::FitInto);
  else
    UIExtensions::SetImage(*image, UIRewardUtils::GetIcon(item, true), SpriteFit::FitInto);
  if (Label* const label = GetFirstComponent<Label>(slot)) {
    label->text = UIRewardUtils::GetRewardName(item, false);
    label->Owner().SetActive(item.amount > 1);
  }
  return true;
}

}  // namespace game::ConditionalRewardsUtils
