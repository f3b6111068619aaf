/*
 * Presents won coins, alone or with a booster, and sends the coins flying as the window closes.
 * The simple window shows the sum and may remove itself; the larger one also runs a money counter
 * that starts without the new coins and takes them in when its animation says so. Both end in
 * Remove, whoever asks for it. The amounts must be set before Start, which writes them out.
 */
#include "shop/ads/windows/ui_chest_reward.h"

#include <string>
#include <utility>

#include "common/g.h"
#include "common/l.h"
#include "progression/inventory/item_lists.h"
#include "script/nodes/animation_event_listener.h"
#include "shop/stock_counter.h"
#include "ui/rewards/coins_flight_animation.h"
#include "ui/rewards/ui_reward_utils.h"
#include "ui/sound/sound.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {

void UIChestRewardBase::Remove() {
  // The back key, the continue button and the automatic skip can each call this, and the coins
  // must fly once.
  if (std::exchange(is_removed, true)) return;
  // The flight is looked up while the window is still whole and is set off after CloseSelf, so it
  // does not depend on the window staying open.
  const Ref<CoinsFlightAnimation> flight = Owner().GetInChildren<CoinsFlightAnimation>();
  CloseSelf();
  flight->FireAndForget();
  Sound::PlayOnceAt("sound/ui/win_reward_fly");
}

bool UIChestRewardBase::OnAndroidBack() {
  Remove();
  return true;
}

void UIChestReward::Start() {
  Part("coins/text").Write("+" + UIExtensions::FmtCoins(amount_money));
  if (auto_skip) StartRoutine(RemoveLater());
}

Task<void> UIChestReward::RemoveLater() {
  co_await Seconds{0.2f};
  Remove();
}

void UIOpenChest::Init(std::int64_t coins, const ItemAmount& booster) {
  amount_money = coins;
  reward_booster = booster;
  NewComponentOnce<AnimationEventListner>().on_event.Add([this](const std::string& name) {
    if (name == "start") StartRoutine(CountCoinsLater());
  });
}

void UIOpenChest::Start() {
  ShowRewards();
  const Place plate = Part("ui_safe_area/top_panel_anchor/top_panel_anim/pivot/coins_counter/plate");
  money = &UIExtensions::SetupDefaultMoneyCounter(*this, plate);
  // The offset holds the won coins back: with a balance of 1500 that includes 200 won, the counter
  // starts at 1300 and reaches 1500 when CountCoinsLater clears the offset.
  money->offset = -amount_money;
  money->RefreshValue();
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { Remove(); });
}

void UIOpenChest::ShowRewards() {
  const auto times = [](std::int64_t amount) { return L::T("x{0} /note items amount", {amount}); };
  // The free mark takes the place of the amount, so it is for a single burning booster; two of
  // them show their number instead.
  const bool is_free = IsBurningBooster(reward_booster, *G::self->conf) && reward_booster.amount == 1;
  const Place prize = Part("reward_anchor/reward_anim/placeholder_130x130");
  prize.Draw(UIRewardUtils::GetIcon(reward_booster, true), SpriteFit::PreserveHeight);
  prize["free_mark"].Show(is_free);
  prize["text"].Show(!is_free);
  prize["text"].Write(times(reward_booster.amount));
  Part("reward_anchor/reward_anim/coin_icon/text").Write(times(amount_money));
}

// The event may come a second time, when the window is back from the bank.
Task<void> UIOpenChest::CountCoinsLater() {
  co_await Seconds{0.2f};
  // Setting the offset to 0, rather than adding the coins to it, makes a repeated event harmless.
  money->offset = 0;
}

}  // namespace game
