#include "testing/game/staged_offers.h"

#include "common/g.h"
#include "progression/inventory/inventory.h"
#include "save/configs.h"
#include "shop/billing/billing.h"
#include "shop/offers/sale_offers.h"

namespace game {

namespace {

std::vector<ItemAmount> StagedExtras(const SpecialOffer& offer, const Offer& pack) {
  const auto item = [](EnumStock id, std::int64_t amount) { return IInventory::MakeItem(std::uint32_t(id), amount); };
  using enum EnumSpecialOfferGroup;
  switch (offer.conf->group) {
    case GoldXMultiply: return {item(EnumStock::MONEY_PAID, pack.GetHardCurrencyAmount())};
    case ProtractedFail: return {item(EnumStock::MONEY_PAID, pack.GetHardCurrencyAmount() / 2)};
    case BlackFriday:
    case GiftForPayment:
      return {item(EnumStock::M3_BOOSTER_RAINBOW, 1), item(EnumStock::M3_BOOSTER_HAMMER, 2),
              item(EnumStock::M3_BOOSTER_GLOVE, 1)};
    case BlackFridayWithDressGift: return {IInventory::MakeItem(G::self->conf->ValidID("@item/dress/rire/festive"), 1)};
    default: return {};
  }
}

template <class Kind>
class Staged : public Kind {
 public:
  Staged(OfferPtr own_pack, std::uint32_t seconds) : own_pack(std::move(own_pack)) {
    this->finish_stamp = G::GetTimeStamp() + seconds;
  }

  std::uint32_t GetOfferTimeLeft() const override {
    return this->finish_stamp - std::min(G::GetTimeStamp(), this->finish_stamp);
  }
  bool IsRunning() const override { return GetOfferTimeLeft() > 0; }
  bool IsInteractive() const override { return IsRunning(); }
  OfferPtr GetBillingOffer() const override { return own_pack; }
  bool OfferIsRelevantForReplace(const Offer& pack) const override { return !own_pack && PurchaseIsRelevant(pack); }
  bool PurchaseIsRelevant(const Offer& pack) const override {
    return own_pack ? pack.sku == own_pack->sku : pack.group <= EnumBillingGoodsGroup::BankPacks;
  }

  const OfferPtr own_pack;
};

struct StagedSale final : Staged<SpecialOfferBlackFriday> {
  using Staged::Staged;
  std::vector<ItemAmount> GetRewardsFor(const Offer& pack) const override { return StagedExtras(*this, pack); }
  OfferPtr ReplaceOffer(const OfferPtr& pack) const override { return G::self->special_offers->ReplaceOffer(pack); }
};

struct StagedGift final : Staged<SpecialOfferGiftForPayment> {
  using Staged::Staged;
  std::vector<ItemAmount> GetRewardsFor(const Offer& pack) const override { return StagedExtras(*this, pack); }
};

struct StagedHelp final : Staged<SpecialOfferProtractedFail> {
  using Staged::Staged;
  bool ShowConfirmationWindow() override { return false; }
  std::uint32_t GetBonus(const Offer&) const override { return 50; }
};

struct StagedDecreasingBonus final : Staged<SpecialOfferForYouDecreasingBonus> {
  using Staged::Staged;
  std::uint32_t GetOfferIntervalLeft() const override { return GetOfferTimeLeft() % 3600; }
  std::uint32_t GetOfferFullTimeLeft() const override { return GetOfferTimeLeft(); }
  std::uint32_t GetIntervalBonus() const override { return 100 + GetOfferTimeLeft() / 3600 * 50; }
};

SpecialOffer* NewStagedOffer(EnumSpecialOfferGroup group, const OfferPtr& pack, std::uint32_t seconds) {
  using enum EnumSpecialOfferGroup;
  switch (group) {
    case BlackFriday:
    case BlackFridayWithDressGift: return new StagedSale(pack, seconds);
    case GiftForPayment: return new StagedGift(pack, seconds);
    case ProtractedFail: return new StagedHelp(pack, seconds);
    case DecreasingBonus: return new StagedDecreasingBonus(pack, seconds);
    case GoldXMultiply: return new Staged<SpecialOfferGoldXMultiply>(pack, seconds);
    case GoldenTicket: return new Staged<SpecialOfferGoldenTicket>(pack, seconds);
    case DressSale: return new Staged<SpecialOfferDressSale>(pack, seconds);
    default: return new Staged<SpecialOffer>(pack, seconds);
  }
}

}  // namespace

StagedOffers& StagedOffers::Install() {
  G::self->special_offers = std::make_unique<StagedOffers>();
  return static_cast<StagedOffers&>(*G::self->special_offers);
}

OfferPtr StagedOffers::Pack(const std::string& short_name) {
  return G::self->billing->offers->OffersBySKU().at("games.oakhollow.brellwick." + short_name);
}

SpecialOffer& StagedOffers::Run(const std::string& name, const std::string& own_pack, std::uint32_t seconds) {
  const auto& conf = G::self->conf->Get<ConfSpecialOffer>("@marketing/offer/" + name);
  const OfferPtr pack = own_pack.empty() ? nullptr : Pack(own_pack);
  SpecialOffer& offer = *offers.emplace_back(NewStagedOffer(conf.group, pack, seconds));
  offer.conf = &conf;
  if (auto* sale = dynamic_cast<SpecialOfferDressSale*>(&offer)) sale->pack_offers = {pack};
  if (auto* ticket = dynamic_cast<SpecialOfferGoldenTicket*>(&offer)) ticket->pack_offer = pack;
  return offer;
}

std::vector<SpecialOffer*> StagedOffers::GetActiveOffers() const {
  std::vector<SpecialOffer*> active;
  for (const auto& offer : offers)
    if (offer->IsRunning()) active.push_back(offer.get());
  return active;
}

SpecialOffer* StagedOffers::ActiveOfferById(std::uint32_t id) const {
  for (SpecialOffer* offer : GetActiveOffers())
    if (offer->conf->id == id) return offer;
  return nullptr;
}

SpecialOffer* StagedOffers::ActiveOfferFromGroup(EnumSpecialOfferGroup group) const {
  for (SpecialOffer* offer : GetActiveOffers())
    if (offer->conf->group == group) return offer;
  return nullptr;
}

SpecialOffersManager::PurchaseRewards StagedOffers::GetRewardsForPurchase(const Offer& pack) const {
  PurchaseRewards rewards;
  for (const SpecialOffer* offer : GetActiveOffers())
    if (offer->PurchaseIsRelevant(pack)) rewards.emplace_back(offer->conf->id, StagedExtras(*offer, pack));
  return rewards;
}

OfferPtr StagedOffers::ReplaceOffer(const OfferPtr& pack) const {
  auto copy = std::make_shared<OfferLocalized>(dynamic_cast<const OfferLocalized&>(*pack));
  copy->group = pack->group;
  for (const auto& [id, extras] : GetRewardsForPurchase(*pack))
    copy->rewards.insert(copy->rewards.end(), extras.begin(), extras.end());
  return copy;
}

}  // namespace game
