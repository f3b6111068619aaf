// SpecialOfferGiftForPayment adds gifts to packs that are chosen by what the player has paid lately. The remote offers
// service may launch it, and say what it is made of.
#pragma once

#include <memory>
#include <vector>

#include "records/offers/multipliers.h"
#include "shop/offers/kinds/gifts_offer.h"

namespace game {

namespace loom {
struct RemoteOffer;
}

class SpecialOfferGiftForPayment final : public SpecialOfferOf<ConfSpecialOfferGiftForPayment, GiftsOffer> {
 public:
  explicit SpecialOfferGiftForPayment(const ConfSpecialOfferGiftForPayment& conf)
      : SpecialOfferOf(conf), own_conf(conf) {}

  bool CanBeStarted() const override;
  std::shared_ptr<OfferScheduler> MakeScheduler() const override;
  bool IsRunning() const override;  // only while the service holds the remote offer behind it
  bool IsReplaced() const;          // the service has taken that back, and has another one
  std::int32_t GetRemoteOfferType() const override;
  std::vector<std::string> GetRequireBundles() const override;
  void TryOverrideConf() override;

 private:
  using PackGroup = ConfSpecialOfferGiftForPaymentLPS2PackRefs;
  const PackGroup* FindPackGroup() const;  // none: the player has paid too much or too little
  const PackRefs& GetPackRefs() const override;
  const loom::RemoteOffer* FindRemoteOffer() const;

  void OnFirstRun() override;
  void OnPurchase(const PurchaseRequest& request) override;
  void ShowWindowImpl(bool wait_other_ui) override;

  const ConfSpecialOfferGiftForPayment& own_conf;                          // as the configuration has it
  std::uint32_t overriding_id = 0;                                         // of the remote offer that changes it now
  std::vector<std::unique_ptr<ConfSpecialOfferGiftForPayment>> overrides;  // windows may still read the older ones
};

}  // namespace game
