// The windows of the shop that other features open or wait for.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "engine/base/engine_ns.h"
#include "records/analytics/window_kinds_enums.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/offer.h"
#include "shop/billing/purchase_request.h"
#include "ui/ui.h"

namespace game {

class AdsSurpriseBoxReward;
class UIWindowBase;

// BankVisit opens the bank. One of the two actions is called when the bank closes; either may be empty.
struct BankVisit {
  PurchaseFlowCallback on_success;  // when the player has seen the goods
  std::function<void()> on_cancel;
  EnumWndType opened_from = EnumWndType::None;
  std::optional<OfferList> priority_offers;  // these first
  bool reminds_of_offer = false;             // shows a payer the window of one personal offer
};
void OpenBank(PurchaseFlowCallback on_success, std::function<void()> on_cancel,
              EnumWndType opened_from = EnumWndType::None);
void OpenBank(const BankVisit& visit, std::function<void()> on_close);
void OpenBankOver(UIWindowBase& window, PurchaseFlowCallback on_success = {});  // it comes back when the bank closes
bool CloseBankOnTop();                                                          // whether it was there

// Hides the caller's window and tells the player; the action follows when they have read it.
void TellThatNothingIsSold(BillingAvailability status, SceneObject* window, std::function<void()> close_action);
bool PurchaseIsShown(std::int32_t state_mask = UI::Any);  // what was bought, or why it was not

bool OfferIsShown();

// Coins that the player has just got.
void ShowMoneyReward(std::int64_t coins, std::function<void()> on_close);
void FlowIntoMoneyReward(UIWindowBase& window, std::int64_t coins, const std::string& sorting_layer);

// Advertisements
void OfferSurpriseBox(AdsSurpriseBoxReward& box, std::function<void()> on_close);
void ShowChestCoins(std::int64_t coins);
void ShowFullChest(std::int64_t coins, const ItemAmount& booster, std::function<void()> on_close);

}  // namespace game
