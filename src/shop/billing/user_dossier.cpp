/*
 * Supplies the facts about the player that billing decides by and prints. The country is saved
 * when a lookup succeeds and the currency when it is asked for, so both have an answer while their
 * sources are silent. Coins and level are read from the running game at each call.
 */
#include "shop/billing/user_dossier.h"

#include "analytics/analytics_extensions.h"
#include "analytics/stats_util.h"
#include "common/fmt.h"
#include "common/g.h"
#include "common/object_tree.h"
#include "core/text/format.h"
#include "progression/inventory/inventory_hooks.h"
#include "services/publisher/geo_info_request.h"
#include "shop/billing/stores/payment_api.h"

namespace game {

UserGeoPKITBased::UserGeoPKITBased(GeoInfoRequestPKIT& request)
    : request(request), on_complete(request.OnComplete.Subscribe([this] { OnCountryRetrieved(); })) {
  // The lookup may have finished before the subscription, and its event would then be missed.
  OnCountryRetrieved();
}

void UserGeoPKITBased::OnCountryRetrieved() {
  // A failed or empty lookup leaves the country saved earlier.
  if (request.IsSuccess() && !request.country_code.empty()) pref_str.Update(request.country_code);
}

std::string UserCurrency::ToString() const {
  // typeid of the object yields the derived class, so the text shows which source the currency
  // came from.
  return GetUserCurrency() + " (" + BareName(typeid(*this)) + ")";
}

std::string UserCurrencyAPIBased::GetUserCurrency() const {
  if (const std::string currency = api.currency(); !currency.empty()) last_known.Update(currency);
  return last_known.Get();
}

bool UserInventoryStateHooked::IsReady() {
  return G::InGame() && G::self->paid_coins;
}

std::uint32_t UserInventoryStateHooked::GetPaidCurrencyAmount() const {
  // 0 can also mean that the game is not ready yet.
  return IsReady() ? std::uint32_t(G::self->paid_coins->GetPaidAmount()) : 0;
}

std::uint32_t UserInventoryStateHooked::GetBonusCurrencyAmount() const {
  return IsReady() ? std::uint32_t(G::self->paid_coins->GetBonusAmount(*G::self->player_inventory)) : 0;
}

std::uint32_t UserInGameProgressStatHooked::GetPlayerLevel() const {
  return StatsUtil::GetMetricUint(EnumAnalyticsUserMetric::M3LevelsComplete);
}

std::string UserDossier::FmtRecentPaymentDate() const {
  const std::int32_t seconds = rfm->GetTimeSinceMostRecentPayment();
  // The sentinel is tested before the cast, which would turn it into 2147483648 seconds.
  return seconds == UserRFM::NO_RECENT_PAYMENTS ? "Never" : fmt::FmtInterval(std::uint32_t(seconds)) + " ago";
}

// geo, currency, rfm and inventory are dereferenced unchecked and must be set; progress is not
// used.
std::string UserDossier::ToString() const {
  return Format("Country: {0}, Currency: {1},\n", {geo->GetUserCountry(), currency->ToString()}) +
         Format("Total USD paid: {0} (last time: {1}), ", {rfm->GetGrossPaymentsSum(), FmtRecentPaymentDate()}) +
         Format("RFM category: {0},\n", {StatsName(rfm->GetCategory())}) +
         Format("Paid currency amount: {0}, Bonus currency amount: {1}",
                {inventory->GetPaidCurrencyAmount(), inventory->GetBonusCurrencyAmount()});
}

}  // namespace game
