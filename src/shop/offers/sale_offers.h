// The special offers that sell packs, as far as the bank and the windows of purchases know them.
#pragma once

#include <cstdint>
#include <vector>

#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "shop/billing/offer.h"
#include "shop/offers.h"

namespace game {

class BattlePass;

template <class Conf>
class SpecialOfferOf : public SpecialOffer {
 public:
  const Conf& sale_conf() const { return dynamic_cast<const Conf&>(*conf); }
};

// Adds gifts to the bank's packs.
class SpecialOfferBlackFriday : public SpecialOfferOf<ConfSpecialOfferBlackFriday> {
 public:
  virtual std::vector<ItemAmount> GetRewardsFor(const Offer&) const { return {}; }  // stub: by the table's grade
  virtual OfferPtr ReplaceOffer(const OfferPtr& pack) const { return pack; }  // stub: its own copy, with the gifts
};

class SpecialOfferGiftForPayment : public SpecialOfferOf<ConfSpecialOfferGiftForPayment> {
 public:
  virtual std::vector<ItemAmount> GetRewardsFor(const Offer&) const { return {}; }  // stub: by the table's grade
  std::vector<ItemAmount> GetOriginalRewardsFor(const Offer& pack) const { return pack.rewards; }
  virtual const ConfSpecialOfferBlackFridayBillingItemRef* GetConfForReward(const Offer&) const {
    return nullptr;  // stub: by what the player has paid lately
  }

  OfferList pack_offers;  // stub: the same
};

class SpecialOfferGoldXMultiply : public SpecialOfferOf<ConfSpecialOfferGoldXMultiply> {};  // stub: the offer itself
class SpecialOfferGvntProlong : public SpecialOfferOf<ConfSpecialOfferGvntProlong> {};      // stub: the offer itself

// Sells the ticket of one battle pass season; special_offer_golden_ticket.cpp.
class SpecialOfferGoldenTicket : public SpecialOfferOf<ConfSpecialOfferGoldenTicket> {
 public:
  void OnPurchase();  // what comes with the ticket is granted, and the season knows of it
  void OnSuccessfulPurchase() override { OnPurchase(); }
  void OnFinishSeason(const BattlePass& season);  // what was lent for the season is taken back

  OfferPtr pack_offer;  // none while the store doesn't have it. stub: by the player's test group
};

class SpecialOfferDressSale : public SpecialOfferOf<ConfSpecialOfferDressSale> {
 public:
  const ConfBillingItemRef* GetRelevantBillingItemRef(const Offer&) const { return nullptr; }  // stub: of its packs

  OfferList pack_offers;  // stub: from its record
};

class SpecialOfferForYouDecreasingBonus : public SpecialOfferOf<ConfSpecialOfferForYouDecreasingBonus> {
 public:
  // stub: its intervals
  virtual std::uint32_t GetOfferIntervalLeft() const { return 0; }
  virtual std::uint32_t GetOfferFullTimeLeft() const { return 0; }
  virtual std::uint32_t GetIntervalBonus() const { return 0; }  // GetIntervalReward of GetFirstPackRef, now; in percent
};

}  // namespace game
