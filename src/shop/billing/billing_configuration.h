// BillingConfiguration puts billing together for this device, and says in the player's words how a purchase went.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "records/save/shop_enums.h"
#include "records/shop/bank_enums.h"

namespace game {

class Billing;
class Configs;
class IAPIWithTransformableSKU;
class IBillingAPISwitch;
class IPKITBank;
class Ledger;
class PaymentAPI;
class PaymentsHistory;
class UserCurrency;
class UserDossier;
class UserGeo;
class UserRFM;
struct ConfBillingAPIExtra;
struct ConfBillingUI;

enum class BillingAvailability : std::int32_t { Available = 0, NoInternet = 1, InitInProgress = 2 };

class BillingConfiguration {
 public:
  static std::unique_ptr<PaymentsHistory> CreateHistory();
  static std::unique_ptr<Billing> Configure(PaymentsHistory& history);
  static const ConfBillingUI& GetBillingUISpecs(Configs& configs);
  static std::vector<std::string> GetAllBillingSkus();

  static BillingAvailability CheckAvailability(const Billing& billing);  // before a purchase is offered

  static std::string GetResultTitle(EnumBillingPaymentResult result);
  static std::string GetErrorMessage(EnumBillingPaymentResult result);
  static std::string GetResultDescription(EnumBillingPaymentResult result);

  // A device gives both before the start. A desktop has none, and its purchases are simulated.
  inline static IPKITBank* store_bank = nullptr;
  inline static IPKITBank* market_bank = nullptr;

  inline static EnumBillingAPI api_in_use = EnumBillingAPI::Undefined;  // as Configure has chosen

 private:
  static std::unique_ptr<PaymentAPI> PickBillingAPI(const IBillingAPISwitch& api_selector,
                                                    const PaymentsHistory& history);
  static void SetupSKUTransformation(IAPIWithTransformableSKU& api);
  static bool CheckWebViewAPICondition(const ConfBillingAPIExtra* extra, const std::string& currency);
  static Ledger BuildLedger(PaymentsHistory& history);
  static UserDossier BuildPlayerDossier(const PaymentAPI& api, const UserRFM& rfm, std::unique_ptr<UserGeo> geo);
  static std::unique_ptr<UserCurrency> PickCurrencyProvider(const PaymentAPI& api);
};

}  // namespace game
