// SpecialOffersSubManagerRegular runs the offers that the plan lists, each by its own scheduler; several may run at
// once.
#pragma once

#include <memory>
#include <vector>

#include "records/save/shop.h"
#include "shop/offers/core/special_offers_sub_manager.h"

namespace game {

class SpecialOffersSubManagerRegular final : public SpecialOffersSubManagerBase {
 public:
  SpecialOffersSubManagerRegular(const ConfSpecialOffersPlan& plan, SpecialOffersShared& shared);
  ~SpecialOffersSubManagerRegular() override;

  void ForceStart(SpecialOffer& offer);   // whatever its scheduler says
  void ForceFinish(SpecialOffer& offer);  // the same
  SpecialOffer& Adopt(std::unique_ptr<SpecialOffer> offer);

  bool Check(bool can_start_offers) override;
  void Load(DataGame& state) override;
  void Save(DataGame& state) override;
  SpecialOffer* OfferByProtoId(std::uint32_t id) override { return Find(id); }
  std::vector<SpecialOffer*> GetOffers() const override;
  std::vector<SpecialOffer*> GetActiveOffers() const override { return active_offers; }
  SpecialOffer* FindBegun(std::uint32_t id) const override { return Find(id); }
  void ResetOffer(std::uint32_t id) override;
  OfferSchedulerDebug& GetDebugScheduler(SpecialOffer& offer) override;
  void RefreshActiveList() override;

 private:
  SpecialOffer* Find(std::uint32_t id) const;
  void InitOffersList();
  bool CheckFinish();
  bool CheckStart();

  const std::shared_ptr<OfferScheduler> scheduler;    // of offers that need none of their own
  std::vector<std::unique_ptr<SpecialOffer>> offers;  // in the plan's order
  std::vector<SpecialOffer*> active_offers;           // as of the last refresh
  // Rows of offers that this version doesn't know, or can't show though the plan lists them. After the game's update,
  // or on the player's other device, they go on.
  std::vector<DataSpecialOffer> of_later_versions;
};

}  // namespace game
