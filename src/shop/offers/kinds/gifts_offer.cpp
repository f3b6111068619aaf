#include "shop/offers/kinds/gifts_offer.h"

#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/kinds/store_packs.h"

namespace game {

ItemList GiftsOffer::GiftsOf(const ConfSpecialOfferBlackFridayBillingItemRef& ref, const Offer& pack) {
  ItemList gifts;
  const auto add = [&](const ItemList& items) { gifts.insert(gifts.end(), items.begin(), items.end()); };
  for (std::uint32_t times = 1; times < ref.x_bonus; ++times) add(pack.rewards);
  using OfGrade = ConfSpecialOfferBlackFridayGrade2Reward;
  if (const OfGrade* extra = StorePacks::FindForGrade(ref.rewards, &OfGrade::billing_grade)) add(extra->items);
  return gifts;
}

OfferList GiftsOffer::GetPackOffers() const {
  OfferList packs;
  for (const auto& ref : GetPackRefs()) {
    const OfferPtr pack = StorePacks::Resolve(ref.pack_ref);
    if (!pack) continue;
    const auto copy = StorePacks::Copy(*pack);
    const ItemList gifts = GiftsOf(ref, *pack);
    copy->rewards.insert(copy->rewards.end(), gifts.begin(), gifts.end());
    packs.push_back(copy);
  }
  return packs;
}

const ConfSpecialOfferBlackFridayBillingItemRef* GiftsOffer::GetConfForReward(const Offer& pack) const {
  for (const auto& ref : GetPackRefs())
    if (const OfferPtr own = StorePacks::Resolve(ref.pack_ref); own && own->sku == pack.sku) return &ref;
  return nullptr;
}

ItemList GiftsOffer::GetRewardsFor(const Offer& pack) const {
  const auto* const ref = GetConfForReward(pack);
  return ref ? GiftsOf(*ref, *StorePacks::Resolve(ref->pack_ref)) : ItemList();
}

ItemList GiftsOffer::GetOriginalRewardsFor(const Offer& pack) const {
  const auto* const ref = GetConfForReward(pack);
  return ref ? StorePacks::Resolve(ref->pack_ref)->rewards : ItemList();
}

void GiftsOffer::MakeReminder(SpecialOfferReminder* its_reminder) {
  reminder = its_reminder;
  if (reminder) reminder->AddRemind(*this, true);
}

}  // namespace game
