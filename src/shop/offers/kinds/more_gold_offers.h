// Offers that raise the paid coins in packs of the bank.
#pragma once

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/offers/multipliers.h"
#include "shop/offers/kinds/bank_packs_offer.h"

namespace game {

// SpecialOfferGoldXMultiply is for everybody, for a while. It tells of itself, and the bank sells.
class SpecialOfferGoldXMultiply final : public SpecialOfferOf<ConfSpecialOfferGoldXMultiply, BankPacksOffer> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  static ItemList ApplyXBonus(const ConfSpecialOfferGoldXMultiplyBillingItemRef& ref, ItemList rewards);
  static OfferPtr MultiplyGold(const ConfSpecialOfferGoldXMultiplyBillingItemRef& ref);  // a copy; none without a pack

  OfferList GetPackOffers() const override;
  bool IsInteractive() const override;
  void ShowOfferWindow(std::function<void()> and_then) override;  // which runs when it has closed

 private:
  void OnFirstRun() override { ResetItem(); }
  void OnPurchase(const PurchaseRequest& request) override;
  void OnFinish() override;
  void ShowWindowImpl(bool wait_other_ui) override;
  void ResetItem() const;
  static void CheckBankMarketingActions();

  std::function<void()> ui_close_pending_cb;
};

// SpecialOfferProtractedFail is for players who fail a level again and again, as long as the level is played. It has no
// window but a last word.
class SpecialOfferProtractedFail final : public SpecialOfferOf<ConfSpecialOfferProtractedFail, BankPacksOffer> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  OfferList GetPackOffers() const override;
  std::uint32_t GetBonus(const Offer& pack) const;  // in percent
  bool ShowConfirmationWindow();                    // false: there is none, or it was shown often enough
  bool CanBeStarted() const override;               // only where it improves a pack
  bool IsInteractive() const override;
  void ShowOfferWindow(std::function<void()> and_then) override;
  void OnHUDIconClick(bool) override {}
  void MakeReminder(SpecialOfferReminder*) override {}  // there is no window to remind with

 private:
  using PackRefs = std::vector<ConfSpecialOfferGoldXMultiplyBillingItemRef>;
  PackRefs GetPackRefs() const;  // for the grade of the player's table
  void OnFirstRun() override;
  void OnFinish() override { level_events.Leave(); }
  void OnEnterIdle() override { EndWithLevel(); }
  void EndWithLevel();

  Subscription level_events;
};

}  // namespace game
