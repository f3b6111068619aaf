/*
 * Looks up packs in the billing's offers and works on lists of them, for the offers that sell
 * packs. Refs are resolved first; the packs that come out are then told apart by sku, so two
 * objects with the same sku count as one pack. No state is kept here between calls.
 */
#include "shop/offers/kinds/store_packs.h"

#include <algorithm>

#include "common/g.h"
#include "core/collections.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/find_item.h"
#include "records/shop/shop.h"
#include "save/configs.h"
#include "shop/billing/billing.h"

namespace game {

bool StorePacks::IsReady() {
  return G::self->billing->IsReady();
}

OfferPtr StorePacks::Resolve(const ConfBillingItemRef& ref) {
  return G::self->billing->offers->ResolveRef(ref);
}

OfferList StorePacks::Resolve(std::span<const ConfBillingItemRef> refs) {
  OfferList packs;
  // Refs that don't resolve are dropped and the order is kept, so an index here may differ from
  // that in refs.
  for (const ConfBillingItemRef& ref : refs)
    if (OfferPtr pack = Resolve(ref)) packs.push_back(std::move(pack));
  return packs;
}

std::shared_ptr<OfferLocalized> StorePacks::Copy(const Offer& pack) {
  // The pack must be an OfferLocalized, or the cast throws std::bad_cast.
  auto copy = std::make_shared<OfferLocalized>(dynamic_cast<const OfferLocalized&>(pack));
  copy->origin_table = pack.origin_table;
  copy->discount_percent = pack.discount_percent;
  copy->profit_accessor = pack.profit_accessor;
  copy->group = pack.group;
  return copy;
}

OfferPtr StorePacks::FindBySKU(const OfferList& packs, const Offer& pack) {
  const auto found = std::ranges::find(packs, pack.sku, &Offer::sku);
  return found != packs.end() ? *found : nullptr;
}

bool StorePacks::Contains(const OfferList& packs, const Offer& pack) {
  return FindBySKU(packs, pack) != nullptr;
}

std::int32_t StorePacks::IndexOf(const OfferList& packs, const Offer* pack) {
  // A null pack matches nothing and gives -1.
  const auto found = std::ranges::find_if(packs, [=](const OfferPtr& own) { return pack && own->sku == pack->sku; });
  return found != packs.end() ? std::int32_t(found - packs.begin()) : -1;
}

OfferPtr StorePacks::Add(const OfferPtr& own, const OfferPtr& pack, const ConfBillingItemRef& listed) {
  // If pack gives just what is listed, own is returned as it is. Otherwise own's rewards are added
  // to a copy, so that pack itself stays unchanged.
  if (pack->rewards == Resolve(listed)->rewards) return own;
  const auto both = Copy(*pack);
  AddRange(both->rewards, own->rewards);
  return both;
}

OfferPtr StorePacks::FindDearest(const OfferList& packs) {
  // Of equal prices the first wins: 5, 10, 10 gives the pack at index 1.
  const auto dearest = std::ranges::max_element(packs, {}, &Offer::usd_price);
  return dearest != packs.end() ? *dearest : nullptr;
}

bool StorePacks::IsOfUseAlone(const Offer& pack) {
  // One reward is enough if it is available and not a ticket; a pack of tickets alone fails.
  return std::ranges::any_of(pack.rewards, [](const ItemAmount& item) {
    return IsAvailableByCondition(item) && !G::self->conf->Find<ProtoTicket>(item.proto_id);
  });
}

const ProtoTicket* StorePacks::FindTicket(const SettledItems& goods) {
  return FindItem<ProtoTicket>(goods, *G::self->conf);
}

EnumBillingTableGrade StorePacks::GetTableGrade() {
  return G::self->billing->offers->GetTableGrade();
}

}  // namespace game
