// SpecialOfferAdventBuyCurrency sells exactly the currency that an advent calendar still asks of the player. The pack
// depends on how much that is; the currency itself is added when the payment has come.
#pragma once

#include <utility>

#include "engine/base/engine_ns.h"
#include "engine/base/event.h"
#include "records/offers/multipliers.h"
#include "shop/offers/core/special_offer.h"

namespace game {

class MesaAdvent;

class SpecialOfferAdventBuyCurrency final : public SpecialOfferOf<ConfSpecialOfferAdventBuyCurrency> {
 public:
  explicit SpecialOfferAdventBuyCurrency(const ConfSpecialOfferAdventBuyCurrency& conf);
  static SpecialOfferAdventBuyCurrency* FindRunning(const MesaAdvent& advent);  // that has a pack for the player

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  OfferPtr GetOffer() const;  // as the window shows it; none: nothing fits what is missing
  OfferList GetPackOffers() const override;
  OfferPtr GetBillingOffer() const override;
  bool PurchaseIsRelevant(const Offer& pack) const override;
  std::optional<ItemList> TryGetRewardsForPurchase(const Offer& pack) const override;
  bool CanHonour() const override;
  bool IsInteractive() const override { return GetOffer() != nullptr; }
  std::int32_t GetPurchasePackIndex(const Offer* pack) const;
  void ShowOfferWindow(std::function<void()> and_then) override;  // it doesn't call back

  MesaAdvent* const advent;  // none: there is no such calendar, and it never runs
  Event<> OnRemainingCurrencyChange;

 private:
  using Range = ConfSpecialOfferAdventBuyCurrencyReward;  // of missing currency
  std::int64_t GetRemaining() const;
  const Range* GetRewardSpecByCurrencyAmount(std::int64_t amount) const;
  OfferPtr PackWith(std::int64_t currency, bool and_its_own) const;
  std::uint32_t GetRewardSpecIdWithRemainingCurrency() const;  // 0: no range holds it
  std::uint32_t GetSpecId(EnumLimit limit) const;
  void RememberSpecId(EnumLimit limit) const;
  void OnCurrencyEarned();
  void FinishUnlessBought();

  void OnFirstRun() override;
  void OnPurchaseIntention(const Offer& pack) override;
  void OnPurchase(const PurchaseRequest&) override { SetState(EnumSpecialOfferState::FinishedPurchased); }
  void OnFinish() override;
  void ShowStartUI() override;
  bool CheckShouldShowUI() override { return IsInteractive(); }
  void ShowWindowImpl(bool wait_other_ui) override { OpenWindow(wait_other_ui, std::exchange(is_first_run, false)); }
  bool AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer* pack) const override;

  bool is_first_run = false;  // its window hasn't opened since it began
  std::vector<Subscription> advent_events;
};

}  // namespace game
