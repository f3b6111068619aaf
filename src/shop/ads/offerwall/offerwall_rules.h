// The rules of which offerwall a player gets, by their prices and by what they have paid, and of when it pays more than
// usual.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <utility>

#include "shop/ads/offerwall/offerwall.h"

namespace game {

class OffersStore;
class UserRFM;
struct ConfAdOfferwallBehaviour;
struct ConfRewardedAdsSettings;

class OfferwallRules final : public IOfferwallRules {
 public:
  OfferwallRules(const ConfRewardedAdsSettings& conf, std::function<const UserRFM&()> GetRFM,
                 std::function<const OffersStore&()> GetOffers, std::function<std::uint32_t()> time_getter)
      : conf(conf), GetRFM(std::move(GetRFM)), GetOffers(std::move(GetOffers)), time_getter(std::move(time_getter)) {}

  EnumAdPlacementStatus CheckLimitations(EnumAdPlacement placement) override;  // only one store allows offerwalls
  std::uint32_t GetRemainingLimitsTime(EnumAdPlacement) override { return 0; }
  void TrackImpression(EnumAdPlacement) override {}
  std::string GetSDKPlacement(EnumAdPlacement placement) override;
  EnumAdPlacement GetInGamePlacement(const std::string& sdk_placement) override;
  bool IsPromoActive(EnumAdPlacement placement) override;

  // An empty one when there is none.
  const ConfAdOfferwallBehaviour& LookupOfferwallSpec(EnumAdPlacement placement) const;
  const ConfAdOfferwallBehaviour& LookupOfferwallSpec(const std::string& sdk_placement) const;
  void SetVerboseLogging(bool verbose) { verbose_logs = verbose; }

 private:
  const ConfRewardedAdsSettings& conf;
  const std::function<const UserRFM&()> GetRFM;
  const std::function<const OffersStore&()> GetOffers;
  const std::function<std::uint32_t()> time_getter;  // may be none
  bool verbose_logs = false;
};

}  // namespace game
