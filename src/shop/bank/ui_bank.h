// UIBank is the small bank that every way to it opens: two packs, three heaps of coins, and a link to all the others.
#pragma once

#include "shop/bank/ui_base_bank.h"

namespace game {

struct AdShowResult;

class UIBank : public UIBaseBank {
 public:
  static constexpr const char* ANALYTICS_UI_NAME = "bank";

  using OnPurchase = PurchaseFlowCallback;

  // Exactly one of the two is called; either may be empty.
  static void Show(OnPurchase on_success, std::function<void()> on_cancel, EnumWndType opened_from = EnumWndType::None);
  static const WindowClass& ResolveType();  // with a link to the offerwall if that can be shown

 protected:
  virtual void FillExternalLinkSlots() = 0;
  void FillMorePacksSlot(int number);

 private:
  const char* GetMonitoringOfferStrid() const override { return "@marketing/offer/fake_bank_ui_small"; }
  const char* GetSlotRootName() const override { return "plate_anchor/plate_anim"; }
  void DoStart() override;
  void UpdateOfferWidgetPosition() override;
  void ShowExtendedBank();
};

class UIBankNoOfferwall final : public UIBank {
 public:
  static constexpr const char* NAME = "UIBankNoOfferwall";

 private:
  void FillExternalLinkSlots() override { FillMorePacksSlot(5); }
};

class UIBankWithOfferwall final : public UIBank {
 public:
  static constexpr const char* NAME = "UIBankWithOfferwall";

 private:
  void FillExternalLinkSlots() override;
  void ShowOfferwall();
  static void OnOfferwallComplete(const AdShowResult& result);
};

}  // namespace game
