/*
 * Shows a player what the golden row would hand over at once. Fill asks how many steps are
 * unlocked as if the ticket were there, then runs three parts that share the set shown. FillCards
 * and FillDecor enter the steps that they display, and FillRemainder counts the reached ones that
 * are missing from it. That order has to stay, or the line about further prizes would count what
 * is already on view.
 */
#include "battlepass/tickets/ui_golden_ticket_advertise.h"

#include <algorithm>

#include "battlepass/battle_pass.h"
#include "battlepass/battle_pass_hub.h"
#include "battlepass/tickets/ticket_contents.h"
#include "battlepass/track/ui_battle_pass_reward_card.h"
#include "common/l.h"
#include "engine/canvas/scroll_view.h"
#include "ui/place.h"

namespace game {

void UIGoldenTicketAdvertise::Fill() {
  const int unlocked = int(battle_pass->GetProgress().rewards.GetUnlockProgress(0, true));
  PanelPart("window/title/text").Write(Texts().title.empty() ? conf->name() : L::T(Texts().title));
  PanelPart("window/text_description")
      .Write(OnDark(L::T("Купите <b>Королевскую карту</b> и получите все эти награды прямо сейчас:")));
  FillCards(unlocked);
  FillDecor(unlocked);
  FillRemainder(unlocked);
}

// Reached steps are listed however many there are, and later ones only until five cards are there.
// With nothing left out, 3 unlocked steps give cards for 2 to 6, while 8 unlocked steps give cards
// for 2 to 7.
void UIGoldenTicketAdvertise::FillCards(int unlocked) {
  const Place list = PanelPart("window/window_hole/cards_scroll");
  list.As<engine::ScrollView>().horizontal = unlocked > REWARDS_FOR_SHOW_COUNT;
  const Place pattern = list["viewport/content/card"];
  Configs& configs = battle_pass->GetHub().configs;
  BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  for (BattlePassReward& reward : track.vip_rewards) {
    const std::uint32_t item = reward.item().proto_id;
    if (reward.index < FIRST_REWARD || reward.reopen || reward.item().amount == 0) continue;
    if (std::ssize(shown) >= REWARDS_FOR_SHOW_COUNT && reward.index >= unlocked) break;
    // Decors have their own plate and avatars get no card. Neither enters shown here, so
    // FillRemainder can still count them.
    if (configs.Find<ProtoBattlePassCutsceneItem>(item) || configs.Find<ProtoBattlePassPlayerAvatar>(item)) continue;
    SceneObject& card = CloneTpl(pattern);
    card.SetActive(true);
    AddComponentOnce<UIBattlePassRewardCard>(card).Init(*battle_pass, reward, nullptr, nullptr);
    shown.insert(reward.index);
  }
  pattern.Hide();
}

// The last of the decors that are within reach, or else the first.
void UIGoldenTicketAdvertise::FillDecor(int unlocked) {
  // With decors at steps 4 and 9, 12 unlocked steps choose 9, while 6 or 2 unlocked steps choose
  // 4.
  const ProtoBattlePassCutsceneItem* decor = nullptr;
  int index = 0;
  for (const BattlePassReward& reward : battle_pass->GetProgress().rewards.vip_rewards) {
    const auto* found = battle_pass->GetHub().configs.Find<ProtoBattlePassCutsceneItem>(reward.item().proto_id);
    if (!found || (decor && reward.index >= unlocked)) continue;
    decor = found;
    index = reward.index;
  }
  const Place plate = PanelPart("window/window_hole/reward_final");
  plate.Show(decor != nullptr);
  if (!decor) return;
  // Keeps the decor on the plate out of the remainder. One beyond reach does no harm there, as
  // only steps below unlocked are counted.
  shown.insert(index);
  plate["icon"].Draw(decor->icon, SpriteFit::PreserveHeight);
  plate["counter_plate/text"].Write(decor->name().empty() ? L::T("Декор") : decor->name());
}

void UIGoldenTicketAdvertise::FillRemainder(int unlocked) {
  const Place label = PanelPart("window/text_limit");
  const BattlePassPartRewards& track = battle_pass->GetProgress().rewards;
  // FillCards lists the reached steps from FIRST_REWARD on, so what is left are the ones before
  // it, avatars and decors that are not on the plate.
  const auto more = std::ranges::count_if(track.vip_rewards, [&](const BattlePassReward& reward) {
    return reward.index < unlocked && !reward.reopen && reward.item().amount != 0 && !shown.contains(reward.index);
  });
  label.Show(unlocked >= UNLOCKED_REWARDS_LIMIT && more > 0);
  // Beyond this point more is above 0, so the row has at least one reward and back() is valid.
  if (!label->IsActiveSelf()) return;
  // A super box that can be won again and again costs medals each time.
  const BattlePassReward& last = track.vip_rewards.back();
  const bool opens_last = !last.reopen || last.price.amount <= track.GetMedalAmount();
  label.Write(track.HasSuperBox() && track.IsAllRewardsUnlocked(0, true) && opens_last
                  ? L::P("И еще {0} награда и супер-приз!", "И еще {0} награды и супер-приз!", more)
                  : L::P("И еще {0} приз!", "И еще {0} приза!", more));
}

}  // namespace game
