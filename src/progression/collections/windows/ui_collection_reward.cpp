/*
 * Shows one reward of a completed collection with its icon, its amount and an avatar. Open stores
 * the reward in the window before Start reads it, and Start draws the general icon first so that
 * certain boosters can replace it.
 */
#include "progression/collections/windows/ui_collection_reward.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/rewards/reward_icons.h"
#include "records/progression/items.h"
#include "records/progression/stock.h"
#include "save/configs.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "world/characters/avatars/avatars.h"

namespace game {

void UICollectionReward::Open(const ItemAmount& reward, std::function<void()> and_then) {
  // The reward is captured by value because the window opens asynchronously, when the caller's
  // reference may no longer be valid.
  const auto init = [reward](UICollectionReward& window) { window.reward = reward; };
  UI::OpenAsync<UICollectionReward>({.init = init, .and_then = std::move(and_then), .wait_other_ui = false}).Forget();
}

void UICollectionReward::Start() {
  Part("title").Write(L::T("Вы собрали коллекцию!"));
  const auto* const furniture = G::self->conf->Find<ProtoDecor>(reward.proto_id);
  Part("bottom_text")
      .Write(furniture ? L::T("Новая мебель: {0}", {furniture->name()}) : L::T("Награда за собранную коллекцию"));
  ShowAmount();
  RewardIcons::Show(Part("reward_icons"), reward);
  ShowBoosterLevel();
  SetupContinueButton();
  UIExtensions::SetAvatar(Part("texture_render/pivot"), GetAvatarSpec());
}

void UICollectionReward::ShowAmount() {
  const std::string name = UIRewardUtils::GetRewardName(reward, true);
  const bool is_money = EnumStock(reward.proto_id) == EnumStock::MONEY;
  Part("text_counter").Show(!is_money);
  Part("text_counter_gold").Show(is_money);
  // A lone "1" is left out, so a single item stands without a counter, while "5" is written.
  Part(is_money ? "text_counter_gold" : "text_counter").Write(name == "1" ? "" : name);
}

void UICollectionReward::ShowBoosterLevel() {
  constexpr std::pair<EnumStock, const char*> LEVELS[] = {{EnumStock::M3_BOOSTER_SUPER_RAINBOW_UP1, "4/4"},
                                                          {EnumStock::M3_BOOSTER_SUPER_RAINBOW_UP2, "5/5"},
                                                          {EnumStock::M3_BOOSTER_SUPER_RAINBOW_UP3, "6/6"}};
  // This must follow RewardIcons::Show, whose icon it hides in favour of the double rainbow with
  // its level. For a reward outside the table the loop changes nothing.
  for (const auto& [stock, level] : LEVELS) {
    if (EnumStock(reward.proto_id) != stock) continue;
    SetActiveAllChildren(Part("reward_icons"), false);
    Part("reward_icons/reward_double_rainbow_up").Show();
    Part("reward_icons/reward_double_rainbow_up/counter_plate_01/text").Write(level);
  }
}

}  // namespace game
