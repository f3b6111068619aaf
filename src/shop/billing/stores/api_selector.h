// The choice of the payment service that a device uses.
#pragma once

#include <string>

#include "core/pref.h"
#include "records/shop/bank.h"

namespace game {

class UserGeo;
enum class EnumQAUserRole : std::int32_t;

struct BillingAPIInfo {
  EnumBillingAPI api = EnumBillingAPI::Undefined;
  const ConfBillingAPIExtra* extra = nullptr;
};

class IBillingAPISwitch {
 public:
  virtual ~IBillingAPISwitch() = default;
  virtual BillingAPIInfo GetAPIToUse() const = 0;
};

class BillingAPISwitchDebug final : public IBillingAPISwitch {
 public:
  BillingAPIInfo GetAPIToUse() const override { return {EnumBillingAPI(selected_api.Get()), &no_extra}; }

  mutable PrefInt selected_api{"BillingAPISwitchDebug"};

 private:
  ConfBillingAPIExtra no_extra;
};

struct BillingAPISelectorInfo {
  static BillingAPISelectorInfo OfThisDevice();

  EnumPlatform platform{};
  EnumQAUserRole qa_role{};
  bool is_ad_hoc_build = false;
};

// The first option of the configuration that fits the device and the player.
class BillingAPISelectorConfigBased final : public IBillingAPISwitch {
 public:
  BillingAPISelectorConfigBased(const ConfBillingAPISelector& conf, BillingAPISelectorInfo info, const UserGeo& geo)
      : conf(conf), info(info), geo(geo) {}

  BillingAPIInfo GetAPIToUse() const override;

 private:
  std::string WhyRejected(std::size_t index, const std::string& country) const;  // empty if it fits

  const ConfBillingAPISelector& conf;
  const BillingAPISelectorInfo info;
  const UserGeo& geo;
};

}  // namespace game
