// UIExtendedBank has all packs and all heaps of coins in a row that scrolls. It takes the small bank's place.
#pragma once

#include "shop/bank/ui_base_bank.h"

namespace game {

class UIExtendedBank final : public UIBaseBank {
 public:
  static constexpr const char* NAME = "UIExtendedBank";

  static void Show(EnumWndType source, std::optional<OfferList> priority_offers, PurchaseFlowCallback on_success,
                   std::function<void()> on_cancel, std::function<void()> on_close);

 private:
  const char* GetMonitoringOfferStrid() const override { return "@marketing/offer/fake_bank_ui_full"; }
  const char* GetSlotRootName() const override { return "scroll_view/viewport/icons/content"; }
  void DoStart() override;
  void AfterStart() override;
  void MakeRoom(SlotTable& table, EnumBillingGoodsGroup group);
  Task<void> ScrollToBeginning();

  int last_slot = 12;
};

}  // namespace game
