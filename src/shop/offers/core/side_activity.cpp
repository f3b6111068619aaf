#include "common/side_activities.h"
#include "net/content/dlc_resolvers.h"
#include "records/offers/base.h"
#include "save/saved_rows.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/core/special_offers_manager.h"
#include "shop/offers/kinds/golden_box.h"

namespace game {
namespace {

class SpecialOfferDeps final : public ISideActivityDLCResolver {
 public:
  SpecialOfferDeps(std::shared_ptr<const GlobalDLCDeps> global_registry, const SpecialOffersManager& mgr)
      : global_registry(std::move(global_registry)), mgr(mgr) {}
  void ResolveDependencies(BundleNames& out_list) const override;

 private:
  const std::shared_ptr<const GlobalDLCDeps> global_registry;
  const SpecialOffersManager& mgr;
};

void SpecialOfferDeps::ResolveDependencies(BundleNames& out_list) const {
  for (const SpecialOffer* offer : mgr.GetActiveOffers()) global_registry->Resolve(offer->conf->id, out_list);
}

void FillGoldenBoxes(const SpecialOffersManager& offers, const M3GameSession& session) {
  for (SpecialOffer* offer : offers.GetActiveOffers())
    if (auto* const box = dynamic_cast<IGoldenBox*>(offer)) box->Fill(session);
}

}  // namespace

SideActivity MakeSideActivity(SpecialOffersManager& offers) {
  return {.name = "special offers",
          .saved = {{&offers,
                     {Rows<&DataGame::special_offers>(), Rows<&DataGame::special_offer_for_you>(),
                      Rows<&DataGame::special_offer_for_you_reward>(), Rows<&DataGame::special_offer_payments>()}}},
          .check = [&offers](const SideActivityFrame&) { offers.Tick(false); },
          .before_summary = [&offers](const M3GameSession& session) { FillGoldenBoxes(offers, session); },
          .on_victory = [&offers](UIQueue& queue, M3GameSession& session) { offers.OnM3Win(queue, session); },
          .turn_after_level = 1,
          .bundles_of = DLCActivity::SpecialOffer,
          .bundles = [&offers](const auto& deps) { return std::make_shared<SpecialOfferDeps>(deps, offers); }};
}

}  // namespace game
