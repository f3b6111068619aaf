#include "records/shop/shop.h"

#include <algorithm>
#include <map>
#include <set>

#include "core/text/format.h"
#include "records/match3/boosters.h"
#include "records/offers/packs.h"
#include "records/progression/stock_enums.h"
#include "records/shop/bank.h"
#include "records/shop/billing.h"
#include "records/world/characters.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

const ConfBillingItem* FindPack(const ConfBillingTable& table, const ConfBillingItemRef& ref) {
  for (const ConfBillingGroup& group : table.groups)
    for (std::size_t i = 0; i < group.items.size(); ++i) {
      const bool is_meant = ref.explicit_sku.empty() ? group.id == ref.group_id && std::int32_t(i) == ref.index
                                                     : group.items[i].id == ref.explicit_sku;
      if (is_meant) return &group.items[i];
    }
  return nullptr;
}

bool HasCoins(const ConfBillingItem& pack) {
  return std::ranges::any_of(pack.reward, [](const ItemAmount& item) {
    return item.proto_id == std::uint32_t(EnumStock::MONEY_PAID) || item.proto_id == std::uint32_t(EnumStock::MONEY);
  });
}

class PackRules {
 public:
  PackRules(Configs& content, const Refuse& refuse) : content(content), refuse(refuse) {
    content.Foreach<ConfBillingTable>([&](const ConfBillingTable& table) { tables.push_back(&table); });
    content.Foreach<ConfSpecialOfferBlackFriday21>([&](const ConfSpecialOfferBlackFriday21& ladder) {
      for (const ConfBillingTable* const table : tables)
        for (const ConfBillingItemRef& ref : ladder.pack_refs) steps.insert(FindPack(*table, ref));
    });
  }

  void Check() const {
    for (const ConfBillingTable* const table : tables) CheckTable(*table);
    content.Foreach<ConfSpecialOffer>([this](const ConfSpecialOffer& offer) {
      WalkValues(offer, [&](const Field& field, const void* value) {
        if (field.record == &ConfBillingItemRef::TABLE)
          CheckSale(offer, *static_cast<const ConfBillingItemRef*>(value));
      });
    });
  }

 private:
  // A purchase is known by its SKU alone.
  void CheckTable(const ConfBillingTable& table) const {
    std::map<std::string, const ConfBillingItem*> known;
    for (const ConfBillingGroup& group : table.groups)
      for (const ConfBillingItem& pack : group.items) {
        const auto [same, is_new] = known.emplace(pack.id, &pack);
        if (!is_new && same->second->reward != pack.reward)
          refuse(table, "has " + pack.id + " twice, with different goods");
        CheckPack(table, pack);
        if (group.id == EnumBillingGoodsGroup::BankCoinsOffers && !HasCoins(pack))
          refuse(table, "needs coins in " + pack.id);
      }
  }

  // Only a step of a ladder may be free.
  void CheckPack(const ConfBillingTable& table, const ConfBillingItem& pack) const {
    if (pack.usd_price == 0 && !steps.contains(&pack)) refuse(table, "needs a price of " + pack.id);
    if (pack.reward.empty() && !pack.allow_empty_reward) refuse(table, "needs goods in " + pack.id);
    if (pack.usual_usd_price != 0 && pack.usual_usd_price < pack.usd_price)
      refuse(table, "has usual_usd_price below usd_price for " + pack.id);
  }

  // An offer may leave a pack for its A/B test out, and a table may do without some offers.
  void CheckSale(const ConfSpecialOffer& offer, const ConfBillingItemRef& ref) const {
    if (ref == ConfBillingItemRef()) return;
    if (std::ranges::any_of(tables, [&](const ConfBillingTable* table) { return FindPack(*table, ref); })) return;
    refuse(offer,
           "sells " +
               (ref.explicit_sku.empty() ? Format("{0} {1}", {ToKeyName(ref.group_id), ref.index}) : ref.explicit_sku) +
               ", which no billing table has");
  }

  Configs& content;
  const Refuse& refuse;
  std::vector<const ConfBillingTable*> tables;
  std::set<const ConfBillingItem*> steps;  // of ladders
};

// Each booster is sold in one way: by the first offer that is for this player.
void CheckBoosters(Configs& content, const ConfShopBooster& shop, const Refuse& refuse) {
  std::set<std::uint32_t> sold;
  for (const ConfShopItemBooster& offer : shop.items) {
    const std::string name = NameIn(content)(offer.item.proto_id);
    if (!content.Find<M3ConfBooster>(offer.item.proto_id)) refuse(shop, "sells " + name + ", which is no booster");
    if (sold.contains(offer.item.proto_id)) refuse(shop, "never comes to its next offer of " + name);
    if (offer.item.condition.fn == 0) sold.insert(offer.item.proto_id);
  }
}

void CheckWidgets(Configs& content, const ConfUIBankWidgets& record, const Refuse& refuse) {
  for (const auto* const offers : {&record.offers_to_payer, &record.offers_to_non_payer})
    for (const ConfUIBankWidgetItem& item : *offers) {
      const auto* const offer = content.Find<ConfSpecialOffer>(item.offer);
      const bool has_own = offer && !offer->bank_widget_prefab.empty();
      if (!has_own && std::ranges::count(record.widgets, item.type, &ConfUIBankWidget::type) == 0)
        refuse(record, "needs a widget of the type " + ToKeyName(item.type));
    }
}

}  // namespace

void CheckShop(Configs& content, const Refuse& refuse) {
  PackRules(content, refuse).Check();
  content.Foreach<ConfBillingMapping>([&](const ConfBillingMapping& record) {
    const auto place = [](const ConfBillingForGeo& entry) {
      return entry.country.empty() ? entry.currency_code : entry.currency_code + " in " + entry.country;
    };
    RefuseTwice(record, "mapping", record.mapping, place, refuse);
  });
  content.Foreach<ConfUIBankWidgets>([&](const ConfUIBankWidgets& record) { CheckWidgets(content, record, refuse); });
  content.Foreach<ConfShopBooster>([&](const ConfShopBooster& shop) { CheckBoosters(content, shop, refuse); });
  content.Foreach<ConfShopDecor>([&](const ConfShopDecor& shop) {
    for (const ConfShopItemDecor& style : shop.items)
      if (style.price > 0 && style.item.proto_id == 0)
        refuse(shop, "has a price for " + style.showcase_image + ", and needs an item that the player keeps for it");
  });
  content.Foreach<ConfShopClothing>([&](const ConfShopClothing& shop) {
    for (const ConfShopItemClothing& item : shop.items)
      if (!content.Find<ProtoDress>(item.item.proto_id))
        refuse(shop, "sells " + NameIn(content)(item.item.proto_id) + ", which is no dress");
  });
}

}  // namespace game
