/*
 * Fills the slots of a shared reward window with merged items and draws avatars in its own way,
 * with layouts that it borrows.
 */
#include "battlepass/windows/ui_battle_pass_all_rewards.h"

#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/item_lists.h"
#include "records/battlepass/battle_pass.h"
#include "save/configs.h"
#include "ui/rewards/item_pictures.h"

namespace game {

// Merging comes first, so that an item handed out by several steps takes one slot with the sum.
void UIBattlePassAllRewards::Open(const SettledItems& raw_rewards, std::function<void()> on_collect) {
  UIConditionalReward::Open(MergeItems(raw_rewards), std::move(on_collect), NAME);
}

void UIBattlePassAllRewards::OnRelease() {
  // Borrowed layouts go back before the base releases the slots that hold them.
  lent_layouts.GiveBack();
  UIConditionalReward::OnRelease();
}

// An avatar may be a small layout, which has no icon.
void UIBattlePassAllRewards::FillSlot(Place slot, const ItemAmount& reward) {
  const auto* const avatar = G::self->conf->Find<ProtoBattlePassPlayerAvatar>(reward.proto_id);
  if (!avatar) return UIConditionalReward::FillSlot(slot, reward);
  slot["counter_txt"].Write(L::T("Аватар"));
  SetPlayerAvatarImage(slot["icon_placeholder"], *avatar, PlayerAvatarVariant::SmallIcon, SpriteFit::SyncImage,
                       lent_layouts.Adder());
}

}  // namespace game
