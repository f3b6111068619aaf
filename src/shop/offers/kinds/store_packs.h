// Helpers for the store's packs that offers use.
#pragma once

#include <memory>
#include <span>

#include "records/shop/billing.h"
#include "shop/billing/offer.h"

namespace game {
struct ProtoTicket;
}

namespace game::StorePacks {

bool IsReady();                                               // the store can be asked, and sells
OfferPtr Resolve(const ConfBillingItemRef& ref);              // none: the player's table lacks it
OfferList Resolve(std::span<const ConfBillingItemRef> refs);  // without those
std::shared_ptr<OfferLocalized> Copy(const Offer& pack);      // with all that its table says of it
OfferPtr FindBySKU(const OfferList& packs, const Offer& pack);
bool Contains(const OfferList& packs, const Offer& pack);
std::int32_t IndexOf(const OfferList& packs, const Offer* pack);  // -1: it isn't there
bool IsOfUseAlone(const Offer& pack);  // without an offer that makes more of it, as that of a ticket does
const ProtoTicket* FindTicket(const SettledItems& goods);  // the first of them; or none
OfferPtr FindDearest(const OfferList& packs);              // the first of several; none of none

// One payment may be for several offers. Add puts an offer's own pack in the place of the one that the store lists, or
// its goods beside what another offer has put there.
OfferPtr Add(const OfferPtr& own, const OfferPtr& pack, const ConfBillingItemRef& listed);

// FindForGrade returns the entry for the grade of the player's table, or else the first entry.
template <class Entry, class Grade>
const Entry* FindForGrade(const std::vector<Entry>& entries, Grade Entry::*grade);
EnumBillingTableGrade GetTableGrade();

template <class Entry, class Grade>
const Entry* FindForGrade(const std::vector<Entry>& entries, Grade Entry::*grade) {
  for (const Entry& entry : entries)
    if (entry.*grade == GetTableGrade()) return &entry;
  return entries.empty() ? nullptr : &entries.front();
}

}  // namespace game::StorePacks
