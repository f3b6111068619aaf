#include "shop/shop_windows.h"

#include <utility>

#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "shop/ads/windows/ui_ads_surprise_box_reward.h"
#include "shop/ads/windows/ui_chest_reward.h"
#include "shop/bank/ui_bank.h"
#include "shop/offers/special_offer_window.h"
#include "shop/results/billing_result_base.h"
#include "shop/ui_money_reward.h"
#include "ui/ui.h"
#include "ui/ui_extensions.h"
#include "ui/windows/notices.h"

namespace game {

void OpenBank(PurchaseFlowCallback on_success, std::function<void()> on_cancel, EnumWndType opened_from) {
  UIBank::Show(std::move(on_success), std::move(on_cancel), opened_from);
}

void OpenBank(const BankVisit& visit, std::function<void()> on_close) {
  const auto init = UI::Untyped<UIBaseBank>([visit](UIBaseBank& bank) {
    bank.OnPurchaseFlowSuccess = visit.on_success;
    bank.OnPurchaseFlowCancel = visit.on_cancel;
    bank.source_from_which_opened = visit.opened_from;
    bank.priority_offers = visit.priority_offers;
    if (visit.reminds_of_offer) bank.RemindAboutActiveSpecialOffer();
  });
  UI::OpenAsync(UIBank::ResolveType(), {.init = init, .and_then = std::move(on_close), .wait_other_ui = false})
      .Forget();
}

void OpenBankOver(UIWindowBase& window, PurchaseFlowCallback on_success) {
  const auto init = [on_success = std::move(on_success)](UIBaseBank& bank) { bank.OnPurchaseFlowSuccess = on_success; };
  UIExtensions::YieldTempTo(window, UIBank::ResolveType(), UI::Untyped<UIBaseBank>(init));
}

bool CloseBankOnTop() {
  auto* const bank = dynamic_cast<UIBaseBank*>(UI::FindTopWindowWithTint());
  if (!bank) return false;
  bank->CloseSelf();
  return true;
}

void TellThatNothingIsSold(BillingAvailability status, SceneObject* window, std::function<void()> close_action) {
  UIBaseBank::HandleUnavailableBilling(status, window, std::move(close_action));
}

bool PurchaseIsShown(std::int32_t state_mask) {
  return UI::Exists<UIBillingResultBase>(state_mask);
}

bool OfferIsShown() {
  return UI::Exists<UISpecialOfferWindow>();
}

void ShowMoneyReward(std::int64_t coins, std::function<void()> on_close) {
  UI::OpenAsync<UIMoneyReward>(
      {.init = [coins](UIMoneyReward& window) { window.Init(coins); }, .and_then = std::move(on_close)})
      .Forget();
}

void FlowIntoMoneyReward(UIWindowBase& window, std::int64_t coins, const std::string& sorting_layer) {
  UIExtensions::FlowInto<UIMoneyReward>(window, [=](UIMoneyReward& reward) { reward.Init(coins, sorting_layer); });
}

void OfferSurpriseBox(AdsSurpriseBoxReward& box, std::function<void()> on_close) {
  UI::OpenAsync<UIAdsSurpriseBoxReward>(
      {.init = [&box](UIAdsSurpriseBoxReward& window) { window.Init(box, *G::self->player_inventory); },
       .and_then = std::move(on_close)})
      .Forget();
}

void ShowChestCoins(std::int64_t coins) {
  OpenNotice<UIChestReward>().amount_money = coins;
}

void ShowFullChest(std::int64_t coins, const ItemAmount& booster, std::function<void()> on_close) {
  UIOpenChest& chest = OpenNotice<UIOpenChest>();
  chest.Init(coins, booster);
  chest.AddCloseCb(std::move(on_close));
}

}  // namespace game
