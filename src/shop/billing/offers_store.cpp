/*
 * Builds the packs on sale from a billing table and finds them by SKU or by a reference from other
 * configs. The geo-mapped store picks the table by the player's currency and country, has a
 * table-based store build the offers, and passes references and grades on to it. Init must run
 * before anything can be found, and each run replaces the whole list. Whoever still holds an old
 * offer keeps it alive.
 */
#include "shop/billing/offers_store.h"

#include <algorithm>

#include "analytics/ab_testing.h"
#include "analytics/game_analytics.h"
#include "analytics/stats_util.h"
#include "common/platform.h"
#include "core/text/format.h"
#include "records/shop/billing.h"
#include "save/configs.h"
#include "shop/billing/billing_configuration.h"
#include "shop/billing/stores/payment_api.h"
#include "shop/billing/user_dossier.h"

namespace game {

void OffersStore::Init(const PaymentAPI& api, const UserDossier& user) {
  Clear();
  BuildOffersList(api, user);
  // If two offers share a SKU, both stay in the list, but the later one is found here.
  for (const OfferPtr& offer : offers) offers_by_sku[offer->sku] = offer;
}

void OffersStore::Clear() {
  offers.clear();
  offers_by_sku.clear();
}

OfferPtr OffersStore::FindBySKU(const std::string& sku) const {
  const auto found = offers_by_sku.find(sku);
  return found != offers_by_sku.end() ? found->second : nullptr;
}

// Without a table only a reference that names its SKU can be resolved.
OfferPtr OffersStore::ResolveRef(const ConfBillingItemRef& ref) const {
  return FindBySKU(ref.explicit_sku);
}

// Prefers the store's own price text. Failing that, a price of 5 becomes $5 if the store takes
// dollar prices, and $5* if not.
std::string OffersStore::FmtPrice(const std::string& sku, std::uint32_t usd_price, const PaymentAPI& api) {
  const std::string price = api.GetLocalizedPrice(sku);
  if (price != PaymentAPI::LOCAL_PRICE_UNAVAILABLE) return price;
  return Format(api.TakesUsdPrices() ? "${0}" : "${0}*", {usd_price});
}

// Offers of a single table

void OfferStoreTableBased::BuildOffersList(const PaymentAPI& api, const UserDossier&) {
  for (const ConfBillingGroup& group : table.groups) {
    for (std::size_t position = 0; position < group.items.size(); ++position) {
      const ConfBillingItem& item = group.items[position];
      std::vector<ItemAmount> rewards = item.reward;
      std::erase_if(rewards, [](const ItemAmount& reward) { return reward.proto_id == 0; });  // an update removed it
      auto offer = std::make_shared<OfferLocalized>(item.id, item.usd_price, item.usual_usd_price,
                                                    FmtPrice(item.id, item.usd_price, api), std::move(rewards),
                                                    item.allow_empty_reward);
      offer->discount_percent = item.discount_percent;
      // Refers to the item in the table and formats its text at each call. The table must
      // therefore outlive the offers, even those that windows keep after a rebuild.
      offer->profit_accessor = [&item] { return Format(item.profit_str(), {item.profit_str_mult}); };
      offer->group = group.id;
      offer->origin_table = table.strid;
      // Titles go by the place in the bank group. A pack beyond the end of the list keeps a null
      // title, which GetTitle turns into an empty text.
      if (group.id == EnumBillingGoodsGroup::BankPacks && position < ui_specs.pack_titles.size())
        offer->localized_title = &ui_specs.pack_titles[position];
      offers.push_back(std::move(offer));
    }
  }
}

// An explicit SKU wins over group and index. The index counts from zero, so a group of three packs
// takes 0 to 2; anything else, or an unknown group, gives null.
OfferPtr OfferStoreTableBased::ResolveRef(const ConfBillingItemRef& ref) const {
  if (!ref.explicit_sku.empty()) return OffersStore::ResolveRef(ref);
  const auto group = std::ranges::find(table.groups, ref.group_id, &ConfBillingGroup::id);
  if (group == table.groups.end() || ref.index < 0 || ref.index >= std::ssize(group->items)) return nullptr;
  return FindBySKU(group->items[std::size_t(ref.index)].id);
}

EnumBillingTableGrade OfferStoreTableBased::GetTableGrade() const {
  return table.generic_grade;
}

EnumBillingTableGrade OfferStoreTableBased::GetOfferwallGrade() const {
  return table.offerwall_grade;
}

std::string OfferStoreTableBased::ToString() const {
  return "OfferStoreTableBased(" + table.strid + ")";
}

// The choice of a table

const ConfBillingMapping& OfferStoreGeoMapped::mapping_conf() const {
  return configs.Get<ConfBillingMapping>(Platform::IsAmazon() ? "@billing/mapping/amazon"
                                                              : "@billing/mapping/google_play");
}

// Narrows the entries to the currency first. With EUR for DE and EUR without a country, a player
// in DE gets the first and one in FR the second. An empty currency matches nothing.
const ConfBillingForGeo* OfferStoreGeoMapped::FindEntry(const ConfBillingMapping& mapping, const std::string& currency,
                                                        const std::string& country) {
  std::vector<const ConfBillingForGeo*> options;
  for (const ConfBillingForGeo& entry : mapping.mapping)
    if (!currency.empty() && entry.currency_code == currency) options.push_back(&entry);
  // A currency with a single entry takes it, even if that entry names another country.
  if (options.size() == 1) return options.front();
  // The player's own country is tried before the entry that has none.
  for (const std::string& wanted : {country, std::string()})
    if (const auto found = std::ranges::find(options, wanted, &ConfBillingForGeo::country); found != options.end())
      return *found;
  return nullptr;
}

const ConfBillingTable& OfferStoreGeoMapped::ChooseTable(const std::string& currency,
                                                         const std::string& country) const {
  // An entry whose table is not in the configs is passed over, and the fallback table is used as
  // if no entry had matched.
  if (const ConfBillingForGeo* entry = FindEntry(mapping_conf(), currency, country))
    if (const auto* table = configs.Find<ConfBillingTable>(ab_testing.ResolveBillingTableId(*entry))) return *table;
  return configs.Get<ConfBillingTable>(ab_testing.ResolveBillingTableId(mapping_conf().fallback));
}

void OfferStoreGeoMapped::BuildOffersList(const PaymentAPI& api, const UserDossier& user) {
  // Kept for ToString, so that it shows what the choice was based on.
  dbg_last_currency = user.currency->GetUserCurrency();
  dbg_last_country = user.geo->GetUserCountry();
  const ConfBillingTable& table = ChooseTable(dbg_last_currency, dbg_last_country);
  current_table = std::make_unique<OfferStoreTableBased>(table, BillingConfiguration::GetBillingUISpecs(configs));
  current_table->Init(api, user);
  // Both stores share the same offer objects. Init of this store then indexes them by SKU, so
  // FindBySKU works here without asking the inner one.
  offers = current_table->AllOffers();
  // The processing log copies this id when a payment starts, so it has to follow each change of
  // table.
  StatsUtil::billing_table_id = table.id;
  GameAnalytics::SetCustomUserProperty("billing_table", StatsUtil::GetBillingTableName(table.id));
}

// Before the first build there is no inner store; references then give null and grades UNKNOWN.
OfferPtr OfferStoreGeoMapped::ResolveRef(const ConfBillingItemRef& ref) const {
  return current_table ? current_table->ResolveRef(ref) : nullptr;
}

EnumBillingTableGrade OfferStoreGeoMapped::GetTableGrade() const {
  return current_table ? current_table->GetTableGrade() : EnumBillingTableGrade::UNKNOWN;
}

EnumBillingTableGrade OfferStoreGeoMapped::GetOfferwallGrade() const {
  return current_table ? current_table->GetOfferwallGrade() : EnumBillingTableGrade::UNKNOWN;
}

std::string OfferStoreGeoMapped::ToString() const {
  return Format("{0}({1}, {2}, {3}) -> {4}", {"OfferStoreGeoMapped", mapping_conf().strid, dbg_last_currency,
                                              dbg_last_country, current_table ? current_table->ToString() : ""});
}

}  // namespace game
