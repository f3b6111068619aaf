// SpecialOfferGoldenTicket sells the golden ticket of one battle pass season. The windows of the season show it.
#pragma once

#include "records/offers/packs.h"
#include "shop/offers/core/special_offer.h"

namespace game {

class BattlePass;

class SpecialOfferGoldenTicket final : public SpecialOfferOf<ConfSpecialOfferGoldenTicket> {
 public:
  using SpecialOfferOf::SpecialOfferOf;

  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  std::int32_t GetGroupABTestPackRef() const;     // the player's; -1 without a test
  OfferPtr pack_offer() const;                    // by that group; none while the store doesn't have it
  void OnFinishSeason(const BattlePass& season);  // what was lent for the season is taken back

  OfferList GetPackOffers() const override;
  bool PurchaseIsRelevant(const Offer& pack) const override;
  bool IsInteractive() const override;
  bool CanHonour() const override { return FindSeason() != nullptr; }  // or it waits in the store for the next one
  void MakeReminder(SpecialOfferReminder*) override {}                 // there is no window to remind with
  EntityRoot* MakeBankPlate(SceneObject& anchor, const BuyInBank& buy) const override;

 private:
  const BattlePass* FindSeason() const;  // none when the ticket is for another one, or the season has none
  void OnFirstRun() override { ShowStartUIIfInteractive(); }
  bool CheckShouldShowUI() override { return false; }
  void OnPurchase(const PurchaseRequest& request) override;  // what comes with the ticket is granted
};

}  // namespace game
