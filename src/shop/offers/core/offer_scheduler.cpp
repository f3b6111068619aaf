#include "shop/offers/core/offer_scheduler.h"

#include <algorithm>

#include "minievents/advent/mesa_advent.h"
#include "minievents/mesa_manager.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/find_item.h"
#include "progression/inventory/inventory.h"
#include "records/world/characters.h"
#include "shop/offers/core/special_offer.h"
#include "ui/widgets/timer_view.h"

namespace game {

namespace {

bool TakeOut(std::vector<std::uint32_t>& ids, std::uint32_t id) {
  const auto found = std::ranges::find(ids, id);
  if (found == ids.end()) return false;
  ids.erase(found);
  return true;
}

bool HasItsDresses(const SpecialOffer& offer) {
  const OfferList packs = offer.GetPackOffers();
  return !packs.empty() && std::ranges::all_of(packs, [](const OfferPtr& pack) {
    const ProtoDressFestive* const dress = FindItem<ProtoDressFestive>(pack->GetGoods(), *G::self->conf);
    return dress && G::self->player_inventory->Has(dress->id, 1);
  });
}

}  // namespace

bool OfferScheduler::MayStartAgain(const SpecialOffer& offer) {
  return offer.state != EnumSpecialOfferState::Running && offer.CanBeStarted();
}

std::uint32_t OfferScheduler::GetOfferTimeLeft(const SpecialOffer& offer) const {
  const std::int64_t end = std::int64_t{offer.start_stamp} + offer.conf->duration;
  return std::uint32_t(std::max<std::int64_t>(end - offer.GetTimeStamp(), 0));
}

void OfferScheduler::Start(SpecialOffer& offer, SpecialOfferReminder* reminder) {
  offer.Start(reminder);
}

void FollowTheClockBack(SpecialOffer& offer) {
  const std::uint32_t now = offer.GetTimeStamp();
  const std::uint32_t latest = offer.IsFinished() ? offer.finish_stamp : offer.start_stamp;
  if (latest <= now) return;
  const std::uint32_t ahead = latest - now;
  offer.start_stamp -= std::min(offer.start_stamp, ahead);
  offer.finish_stamp -= std::min(offer.finish_stamp, ahead);
}

bool OfferSchedulerRunOnce::ShouldStartOffer(const SpecialOffer& offer) {
  return offer.state == EnumSpecialOfferState::None && offer.CanBeStarted();
}

std::uint32_t OfferSchedulerRelaunch::GetOfferTimeLeft(const SpecialOffer& offer) const {
  return offer.conf->duration == 0 ? TimerView::NO_TIME : OfferScheduler::GetOfferTimeLeft(offer);
}

std::shared_ptr<OfferScheduler> OfferSchedulerRepeat::After(std::uint32_t repeat) {
  return repeat != 0 ? std::make_shared<OfferSchedulerRepeat>(repeat) : nullptr;
}

bool OfferSchedulerRepeat::ShouldStartOffer(const SpecialOffer& offer) {
  const bool has_rested = offer.finish_stamp == 0 || offer.finish_stamp + repeat < offer.GetTimeStamp();
  return has_rested && MayStartAgain(offer);
}

// Dresses

bool OfferSchedulerDress::ShouldStartOffer(const SpecialOffer& offer) {
  return OfferSchedulerRunOnce::ShouldStartOffer(offer) && !HasItsDresses(offer);
}

bool OfferSchedulerDress::ShouldEndOffer(const SpecialOffer& offer) {
  return OfferSchedulerRunOnce::ShouldEndOffer(offer) || HasItsDresses(offer);
}

// The advent calendar

OfferSchedulerAdvent::OfferSchedulerAdvent(std::uint32_t advent_id, const MesaManager& mini_events)
    : advent(dynamic_cast<const MesaAdvent*>(mini_events.FindById(advent_id))) {}

bool OfferSchedulerAdvent::IsWanted() const {
  return advent && advent->IsActive() && advent->m3_gameplay->GetRemainingCurrencyToComplete() > 0;
}

bool OfferSchedulerAdvent::ShouldStartOffer(const SpecialOffer& offer) {
  return IsWanted() && MayStartAgain(offer);
}

bool OfferSchedulerAdvent::ShouldEndOffer(const SpecialOffer& offer) {
  return offer.state == EnumSpecialOfferState::Running && (!IsWanted() || GetOfferTimeLeft(offer) == 0);
}

std::uint32_t OfferSchedulerAdvent::GetOfferTimeLeft(const SpecialOffer&) const {
  return advent && advent->IsActive() ? advent->GetTimeLeft() : 0;
}

void OfferSchedulerAdvent::Start(SpecialOffer& offer, SpecialOfferReminder* reminder) {
  OfferScheduler::Start(offer, reminder);
  if (advent) offer.ScheduleFinish(advent->GetExpectedFinishStamp());
}

// Schedulers that stand before another

bool OfferSchedulerDebug::ShouldStartOffer(const SpecialOffer& offer) {
  return TakeOut(ids_to_force_start, offer.conf->id) || origin_scheduler->ShouldStartOffer(offer);
}

bool OfferSchedulerDebug::ShouldEndOffer(const SpecialOffer& offer) {
  return TakeOut(ids_to_force_finish, offer.conf->id) || origin_scheduler->ShouldEndOffer(offer);
}

std::uint32_t OfferSchedulerDebug::GetOfferTimeLeft(const SpecialOffer& offer) const {
  return origin_scheduler->GetOfferTimeLeft(offer);
}

void OfferSchedulerDebug::Start(SpecialOffer& offer, SpecialOfferReminder* reminder) {
  origin_scheduler->Start(offer, reminder);
}

bool SchedulerDecoratorDLCCheck::ShouldStartOffer(const SpecialOffer& offer) {
  if (!original->ShouldStartOffer(offer)) return false;
  if (dlcs.CheckSpecialOfferDependencies(offer.conf->id)) return true;
  dlcs.RequestSpecialOfferDependencies(offer.conf->id);
  return false;
}

}  // namespace game
