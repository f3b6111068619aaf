// Offer is one pack that is sold for money. Windows and special offers keep theirs while the store builds new ones.
#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "common/settled_items.h"
#include "records/shared/shared.h"
#include "records/shop/billing_enums.h"

namespace game {

class Offer {
 public:
  static constexpr std::uint32_t HARD_CURRENCY_ID = 250952865;

  Offer(std::string sku, std::uint32_t usd_price, std::uint32_t usual_usd_price, std::string local_price,
        std::vector<ItemAmount> rewards, bool allow_empty_reward);
  Offer(const Offer& other);  // the goods and their price, without what the table says of them
  virtual ~Offer() = default;

  virtual std::string GetTitle() const { return {}; }
  std::string profit() const { return profit_accessor ? profit_accessor() : ""; }
  SettledItems GetGoods() const;               // what this player would get now of the rewards
  ItemAmount GetMainReward() const;            // its coins, or else its first reward
  std::int64_t GetCoins() const;               // all of them, whether they count as bought or not
  std::int64_t GetHardCurrencyAmount() const;  // those that do
  std::uint32_t GetUsualUsdPrice() const { return usual_usd_price != 0 ? usual_usd_price : usd_price; }
  std::string GetSKUShortName() const { return sku.substr(sku.rfind('.') + 1); }

  const std::string sku;
  const std::string local_price;
  const std::uint32_t usd_price;        // whole dollars
  const std::uint32_t usual_usd_price;  // 0: it is not reduced
  std::vector<ItemAmount> rewards;
  std::string origin_table = "none";
  std::uint32_t discount_percent = 0;
  bool allow_empty_reward;
  std::function<std::string()> profit_accessor;
  EnumBillingGoodsGroup group{};
};

class OfferLocalized final : public Offer {
 public:
  using Offer::Offer;

  std::string GetTitle() const override { return localized_title ? localized_title->text() : ""; }

  const ConfLocalizableString* localized_title = nullptr;
  std::uint32_t special_offer_proto_id = 0;  // of the special offer whose copy this is
};

using OfferPtr = std::shared_ptr<const Offer>;
using OfferList = std::vector<OfferPtr>;

}  // namespace game
