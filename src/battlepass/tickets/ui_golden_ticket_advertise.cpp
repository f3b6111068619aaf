#include "battlepass/tickets/ui_golden_ticket_advertise.h"

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ticket_contents.h"
#include "battlepass/track/ui_battle_pass_reward_card.h"
#include "common/l.h"
#include "engine/canvas/scroll_view.h"
#include "ui/ui_extensions.h"

namespace game {

void UIGoldenTicketAdvertise::Fill() {
  const int unlocked = int(battle_pass->GetProgress().rewards.GetUnlockProgress(0, true));
  UIExtensions::SetText(&Part("window/title/text"), Texts().title.empty() ? conf->name() : L::T(Texts().title));
  UIExtensions::SetText(&Part("window/text_description"),
                        OnDark(L::T("Купите <b>Королевскую карту</b> и получите все эти награды прямо сейчас:")));
  FillCards(unlocked);
  FillDecor(unlocked);
  FillRemainder(unlocked);
}

void UIGoldenTicketAdvertise::FillCards(int unlocked) {
  SceneObject& list = Part("window/window_hole/cards_scroll");
  AsComponent<engine::ScrollView>(list).horizontal = unlocked > REWARDS_FOR_SHOW_COUNT;
  SceneObject& pattern = game::GetChild(list, "viewport/content/card");
  Configs& configs = battle_pass->GetHub().configs;
  BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  int shown = 0;
  for (BattlePassReward& reward : track.vip_rewards) {
    const std::uint32_t item = reward.item().proto_id;
    if (reward.index < FIRST_REWARD || reward.reopen || reward.item().amount == 0) continue;
    if (shown >= REWARDS_FOR_SHOW_COUNT && reward.index >= unlocked) break;
    if (configs.Find<ProtoBattlePassCutsceneItem>(item) || configs.Find<ProtoBattlePassPlayerAvatar>(item)) continue;
    SceneObject& card = CloneTpl(pattern);
    card.SetActive(true);
    AddComponentOnce<UIBattlePassRewardCard>(card).Init(*battle_pass, reward, nullptr, nullptr);
    ++shown;
  }
  pattern.SetActive(false);
}

// The last of the decors that are within reach, or else the first.
void UIGoldenTicketAdvertise::FillDecor(int unlocked) {
  const ProtoBattlePassCutsceneItem* decor = nullptr;
  for (const BattlePassReward& reward : battle_pass->GetProgress().rewards.vip_rewards) {
    const auto* found = battle_pass->GetHub().configs.Find<ProtoBattlePassCutsceneItem>(reward.item().proto_id);
    if (found && (!decor || reward.index < unlocked)) decor = found;
  }
  SceneObject& plate = Part("window/window_hole/reward_final");
  plate.SetActive(decor != nullptr);
  if (!decor) return;
  UIExtensions::SetImage(game::GetChild(plate, "icon"), decor->icon, UIExtensions::SpriteFit::PreserveHeight);
  UIExtensions::ChildText(plate, "counter_plate/text", decor->name().empty() ? L::T("Декор") : decor->name());
}

void UIGoldenTicketAdvertise::FillRemainder(int unlocked) {
  SceneObject& label = Part("window/text_limit");
  label.SetActive(unlocked >= UNLOCKED_REWARDS_LIMIT);
  const int more = unlocked - UNLOCKED_REWARDS_LIMIT + 1;
  const bool is_all = battle_pass->GetProgress().rewards.IsAllRewardsUnlocked(0, true);
  UIExtensions::SetText(&label, is_all
                                    ? L::P("И еще {0} награда и супер-приз!", "И еще {0} награды и супер-приз!", more)
                                    : L::P("И еще {0} приз!", "И еще {0} приза!", more));
}

}  // namespace game
