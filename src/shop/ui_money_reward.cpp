/*
 * The window holds its coins back from the counter and then counts them in. Init takes the amount
 * and listens for animation events, so it has to run before Start, which shows that amount and
 * starts the closing timer. The animation event starts the count-up, and the timer closes the
 * window unless the player goes to the bank first.
 */
#include "shop/ui_money_reward.h"

#include "core/text/format.h"
#include "engine/canvas/canvas.h"
#include "script/nodes/animation_event_listener.h"
#include "shop/bank/ui_bank.h"
#include "shop/stock_counter.h"
#include "ui/ui_extensions.h"
#include "ui/widgets/continue_button.h"

namespace game {

static constexpr const char* COUNTERS = "ui_safe_area/top_panel_anchor/top_panel_anim/pivot";

void UIMoneyReward::Init(std::int64_t coins, const std::string& sorting_layer) {
  amount = coins;
  NewComponentOnce<AnimationEventListner>().on_event.Add([window = Ref(this)](const std::string& name) {
    if (window) window->OnEvent(name);
  });
  if (sorting_layer.empty()) return;
  EnsureComponent<Canvas>().sorting_layer = SortingLayer(sorting_layer);
  Part(COUNTERS)["coins_counter/plate/plus"].Hide();  // the bank would open below that layer, unseen
}

void UIMoneyReward::Start() {
  Part("coin_counter_anchor/coin_counter_anim/text_counter").Write(Format("{0:N0}", {amount}));
  const Place counters = Part(COUNTERS);
  money = &UIExtensions::SetupMoneyCounter(counters["coins_counter/plate"], [this] { FlowIntoBank(); });
  // With 100 new coins the offset is -100, so the counter starts without them and CountUp has
  // something left to show.
  money->offset = -amount;
  money->RefreshValue();
  UIExtensions::MakeStockCounter(counters["star_counter/plate/text_counter"], EnumStock::M3_STAR);
  MakeContinueButton(Part("continue_btn_anchor/continue_btn_anim/continue_btn"), [this] { CloseSelf(); });
  closing = StartRoutine(CloseLater());
}

// Who waits for the end of this window brings back the house's buttons: they would lie over the bank.
void UIMoneyReward::FlowIntoBank() {
  // Stopped first, or the timer would close this window while the player is in the bank.
  closing.Stop();
  UIExtensions::FlowInto(*this, UIBank::ResolveType());
}

void UIMoneyReward::OnEvent(const std::string& event_name) {
  if (event_name == "finish_fly_coins") StartRoutine(AnimatedStockCounterLabel::CountUp(money, 0.5f));
}

Task<void> UIMoneyReward::CloseLater() {
  co_await Seconds{CLOSE_DELAY_SEC};
  CloseSelf();
}

}  // namespace game
