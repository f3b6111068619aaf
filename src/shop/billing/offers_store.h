// OffersStore is what the player can buy now: the packs of one billing table, with the store's prices.
#pragma once

#include <map>
#include <memory>
#include <string>

#include "shop/billing/offer.h"

namespace game {

class ABTesting;
class Configs;
class PaymentAPI;
class UserDossier;
struct ConfBillingForGeo;
struct ConfBillingItemRef;
struct ConfBillingMapping;
struct ConfBillingTable;
struct ConfBillingUI;

class OffersStore {
 public:
  virtual ~OffersStore() = default;

  void Init(const PaymentAPI& api, const UserDossier& user);
  void Clear();
  bool IsReady() const { return !offers.empty(); }

  const OfferList& AllOffers() const { return offers; }
  const std::map<std::string, OfferPtr>& OffersBySKU() const { return offers_by_sku; }
  OfferPtr FindBySKU(const std::string& sku) const;
  virtual OfferPtr ResolveRef(const ConfBillingItemRef& ref) const;  // none: not on sale
  virtual EnumBillingTableGrade GetTableGrade() const { return EnumBillingTableGrade::UNKNOWN; }
  virtual EnumBillingTableGrade GetOfferwallGrade() const { return EnumBillingTableGrade::UNKNOWN; }
  virtual std::string ToString() const = 0;

  // An asterisk marks a price that the store has not confirmed.
  static std::string FmtPrice(const std::string& sku, std::uint32_t usd_price, const PaymentAPI& api);

 protected:
  virtual void BuildOffersList(const PaymentAPI& api, const UserDossier& user) = 0;

  OfferList offers;  // in the table's order

 private:
  std::map<std::string, OfferPtr> offers_by_sku;
};

class OfferStoreTableBased final : public OffersStore {
 public:
  OfferStoreTableBased(const ConfBillingTable& table, const ConfBillingUI& ui_specs)
      : table(table), ui_specs(ui_specs) {}

  OfferPtr ResolveRef(const ConfBillingItemRef& ref) const override;
  EnumBillingTableGrade GetTableGrade() const override;
  EnumBillingTableGrade GetOfferwallGrade() const override;
  std::string ToString() const override;

 private:
  void BuildOffersList(const PaymentAPI& api, const UserDossier& user) override;

  const ConfBillingTable& table;
  const ConfBillingUI& ui_specs;
};

// Chooses the table by the player's currency, country and test groups.
class OfferStoreGeoMapped final : public OffersStore {
 public:
  OfferStoreGeoMapped(Configs& configs, const ABTesting& ab_testing) : configs(configs), ab_testing(ab_testing) {}

  static const ConfBillingForGeo* FindEntry(const ConfBillingMapping& mapping, const std::string& currency,
                                            const std::string& country);

  OfferPtr ResolveRef(const ConfBillingItemRef& ref) const override;
  EnumBillingTableGrade GetTableGrade() const override;
  EnumBillingTableGrade GetOfferwallGrade() const override;
  std::string ToString() const override;

 private:
  void BuildOffersList(const PaymentAPI& api, const UserDossier& user) override;
  const ConfBillingMapping& mapping_conf() const;  // asked anew: a restart may bring another configuration
  const ConfBillingTable& ChooseTable(const std::string& currency, const std::string& country) const;

  Configs& configs;
  const ABTesting& ab_testing;
  std::unique_ptr<OfferStoreTableBased> current_table;
  std::string dbg_last_currency, dbg_last_country;
};

}  // namespace game
