#include "shop/bank/pack_rewards.h"

#include <algorithm>

#include "common/g.h"
#include "common/object_tree.h"
#include "progression/inventory/item_lists.h"
#include "records/progression/items.h"
#include "shop/billing/billing.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/place.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/widgets/sprite_variants.h"

namespace game {

void PackRewards::FillPackRewards(Place slot, const SettledItems& rewards, Paths paths, const SettledItems& old_rewards,
                                  std::string_view single_path) {
  std::vector<SceneObject*> panels;
  for (const char* path : paths) panels.push_back(slot.Find(path));
  Fill(rewards, panels,
       {.old_rewards = old_rewards, .single_panel = single_path.empty() ? nullptr : slot.Find(single_path)});
}

void PackRewards::Fill(const SettledItems& rewards, const std::vector<SceneObject*>& panels,
                       const PackRewardsOptions& options) {
  const auto& [old_rewards, single_panel, replace_gold_icon] = options;
  const bool is_single = single_panel && rewards.size() == 1;
  if (single_panel) single_panel->SetActive(is_single);
  for (std::size_t i = 0; i < panels.size(); ++i) {
    if (!panels[i]) continue;
    if (!is_single && i < rewards.size())
      FillReward(rewards, old_rewards, i, *panels[i], replace_gold_icon);
    else
      panels[i]->SetActive(false);
  }
  if (is_single) FillReward(rewards, old_rewards, 0, *single_panel, replace_gold_icon);
}

void PackRewards::FillReward(const SettledItems& rewards, const SettledItems& old_rewards, std::size_t i,
                             SceneObject& panel, bool replace_gold_icon) {
  const ItemAmount& reward = rewards[i];
  const ConfBase* const conf = UIRewardUtils::GetConf(reward);
  panel.SetActive(true);
  if (const Place label = FindRecursive(panel, "text")) label.Write(UIRewardUtils::GetRewardName(reward, true));

  SceneObject* const infinity_sign = FindRecursive(panel, "infinity_sign");
  if (infinity_sign) infinity_sign->SetActive(dynamic_cast<const ProtoInfinityStock*>(conf) != nullptr);
  const bool has_layouts_coins = i == 0 && IsMoney(reward.proto_id) && !replace_gold_icon;
  if (const Place image = FindRecursive(panel, "image"); image && !has_layouts_coins)
    image.Draw(UIRewardUtils::GetIcon(reward, !infinity_sign), SpriteFit::PreserveHeight);

  if (old_rewards.size() == rewards.size())
    if (const Place label = FindRecursive(panel, "text_bot"))
      label.Write(UIRewardUtils::GetRewardName(old_rewards[i], true));
}

void PackRewards::DrawGoods(SceneObject& place, const Offer& goods) {
  static constexpr std::int32_t PACKS = 6, HEAPS = 6;
  const bool is_pack = goods.group == EnumBillingGoodsGroup::BankPacks;
  auto* const pictures = place.Get<SpriteVariants>();
  if (!pictures || !(is_pack || goods.group == EnumBillingGoodsGroup::BankCoinsOffers)) return;
  OfferList alike = G::self->billing->offers->AllOffers();
  std::erase_if(alike, [&](const OfferPtr& offer) { return offer->group != goods.group; });
  const std::int32_t index = StorePacks::IndexOf(alike, &goods);
  pictures->SetVariant(is_pack ? std::min(index, PACKS - 1) : PACKS + std::min(index, HEAPS - 1));
}

}  // namespace game
