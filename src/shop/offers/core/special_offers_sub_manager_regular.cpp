#include "shop/offers/core/special_offers_sub_manager_regular.h"

#include <algorithm>
#include <ranges>

#include "common/g.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/kinds/regular_kinds.h"

namespace game {

SpecialOffersSubManagerRegular::SpecialOffersSubManagerRegular(const ConfSpecialOffersPlan& plan,
                                                               SpecialOffersShared& shared)
    : SpecialOffersSubManagerBase(plan, shared), scheduler(std::make_shared<OfferSchedulerRunOnce>()) {}

SpecialOffersSubManagerRegular::~SpecialOffersSubManagerRegular() = default;

void SpecialOffersSubManagerRegular::InitOffersList() {
  active_offers.clear();
  offers.clear();
  for (const std::uint32_t id : plan.enabled_offers)
    if (!IsMissing(id)) WrapSchedulerWithDLCCheck(Adopt(CreateRegularOffer(G::self->conf->Get<ConfSpecialOffer>(id))));
}

SpecialOffer& SpecialOffersSubManagerRegular::Adopt(std::unique_ptr<SpecialOffer> offer) {
  offer->shared = &shared;
  if (!offer->scheduler) offer->scheduler = scheduler;
  return *offers.emplace_back(std::move(offer));
}

void SpecialOffersSubManagerRegular::ForceStart(SpecialOffer& offer) {
  if (offer.state == EnumSpecialOfferState::Running)
    offer.Prolong();
  else
    offer.Start(G::self->special_offer_reminder.Get());
  RefreshActiveList();
}

void SpecialOffersSubManagerRegular::ForceFinish(SpecialOffer& offer) {
  offer.Finish();
  RefreshActiveList();
}

bool SpecialOffersSubManagerRegular::Check(bool can_start_offers) {
  for (const auto& offer : offers) {
    offer->TryOverrideConf();
    FollowTheClockBack(*offer);
  }
  // Some offers end by themselves.
  const bool has_finished = CheckFinish() || !std::ranges::all_of(active_offers, &SpecialOffer::IsRunning);
  const bool has_started = can_start_offers && CheckStart();
  if (has_finished || has_started) RefreshActiveList();
  return has_started;
}

// CheckFinish spares an offer that is being paid for: the player gets what it has promised.
bool SpecialOffersSubManagerRegular::CheckFinish() {
  bool has_finished = false;
  for (const auto& offer : offers | std::views::reverse) {
    if (offer->state != EnumSpecialOfferState::Running || shared.IsBeingBought(*offer)) continue;
    if (!offer->scheduler->ShouldEndOffer(*offer)) continue;
    offer->SetState(offer->GetFinishedState());
    has_finished = true;
  }
  return has_finished;
}

bool SpecialOffersSubManagerRegular::CheckStart() {
  bool has_started = false;
  for (const auto& offer : offers) {
    if (!offer->scheduler->ShouldStartOffer(*offer)) continue;
    offer->scheduler->Start(*offer, G::self->special_offer_reminder.Get());
    has_started = true;
  }
  return has_started;
}

void SpecialOffersSubManagerRegular::RefreshActiveList() {
  for (const auto& offer : offers) offer->TryOverrideConf();
  active_offers = GetOffers();
  std::erase_if(active_offers, [](const SpecialOffer* offer) { return !offer->IsRunning(); });
  shared.OnOffersRefreshed();
}

SpecialOffer* SpecialOffersSubManagerRegular::Find(std::uint32_t id) const {
  const auto found = std::ranges::find(offers, id, [](const auto& offer) { return offer->conf->id; });
  return found != offers.end() ? found->get() : nullptr;
}

std::vector<SpecialOffer*> SpecialOffersSubManagerRegular::GetOffers() const {
  std::vector<SpecialOffer*> all;
  for (const auto& offer : offers) all.push_back(offer.get());
  return all;
}

void SpecialOffersSubManagerRegular::ResetOffer(std::uint32_t id) {
  if (SpecialOffer* const offer = OfferByProtoId(id)) offer->Reset();
}

OfferSchedulerDebug& SpecialOffersSubManagerRegular::GetDebugScheduler(SpecialOffer& offer) {
  return MakeDebugScheduler(offer.scheduler);
}

void SpecialOffersSubManagerRegular::Load(DataGame& state) {
  InitOffersList();
  of_later_versions.clear();
  for (const DataSpecialOffer& row : state.special_offers) {
    SpecialOffer* const offer = OfferByProtoId(row.proto_id);
    if (!offer) {
      const bool is_known = G::self->conf->Find<ConfSpecialOffer>(row.proto_id) != nullptr;
      if (!is_known || std::ranges::count(plan.enabled_offers, row.proto_id) != 0) of_later_versions.push_back(row);
      continue;
    }
    offer->Load(row);
    if (offer->IsRunning()) offer->MakeReminder(G::self->special_offer_reminder.Get());
  }
  RefreshActiveList();
}

void SpecialOffersSubManagerRegular::Save(DataGame& state) {
  state.special_offers = of_later_versions;
  for (const auto& offer : offers) state.special_offers.push_back(offer->Save());
}

}  // namespace game
