/*
 * Ties an offer with gifts to the remote offers service, which can launch it, change its
 * configuration and take it away. OnFirstRun notes the id of the remote offer behind the run;
 * IsRunning and the statistics go by that id. TryOverrideConf points conf at a changed copy, while
 * own_conf stays as it was. The packs come from the first group whose range holds the sum of the
 * player's recent payments.
 */
#include "shop/offers/kinds/special_offer_gift_for_payment.h"

#include <algorithm>

#include "core/log.h"
#include "core/text/format.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/remote/remote_gift_for_payment.h"
#include "shop/offers/remote/remote_offers_bridge.h"

namespace game {

namespace {

constexpr auto REMOTE_TYPE = loom::EnumRemoteOfferType::gift_for_payment;

RemoteOffersBridge* Bridge() {
  return G::self->remote_offers.Get();  // none in previews
}

class RemoteGiftScheduler final : public OfferSchedulerRelaunch {
 public:
  // A replaced offer ends even where the relaunch rules would keep it, as its state alone still
  // says Running.
  bool ShouldEndOffer(const SpecialOffer& offer) override {
    return OfferSchedulerRelaunch::ShouldEndOffer(offer) ||
           dynamic_cast<const SpecialOfferGiftForPayment&>(offer).IsReplaced();
  }
};

}  // namespace

std::shared_ptr<OfferScheduler> SpecialOfferGiftForPayment::MakeScheduler() const {
  return std::make_shared<RemoteGiftScheduler>();
}

std::int32_t SpecialOfferGiftForPayment::GetRemoteOfferType() const {
  return std::int32_t(REMOTE_TYPE);
}

bool SpecialOfferGiftForPayment::CanBeStarted() const {
  return GiftsOffer::CanBeStarted() && FindPackGroup();
}

bool SpecialOfferGiftForPayment::IsRunning() const {
  if (state != EnumSpecialOfferState::Running) return false;
  // Id 0 marks a run begun without a remote offer, which the service can't stop. Any other id must
  // still be held by the bridge, so this can turn false while state stays Running.
  return remote_offer_id == 0 || (Bridge() && Bridge()->GetOfferById(remote_offer_id));
}

bool SpecialOfferGiftForPayment::IsReplaced() const {
  return state == EnumSpecialOfferState::Running && !IsRunning() && Bridge() &&
         Bridge()->GetActiveOfferByType(REMOTE_TYPE, own_conf.uid);
}

// Choice of the packs

const SpecialOfferGiftForPayment::PackGroup* SpecialOfferGiftForPayment::FindPackGroup() const {
  constexpr std::uint32_t UNIT = 60;  // seconds, whatever the field is called
  for (const PackGroup& group : sale_conf().pack_refs) {
    const auto& range = group.latest_payments_sum;
    // A group without a time window takes everybody, so groups listed after it are never reached.
    if (range.last_hours == 0) return &group;
    // The window ends at start_stamp, so what is paid later doesn't move the player to another
    // group. With last_hours 1440 it is 1440 * 60 = 86400 seconds long, one day.
    const std::uint32_t sum =
        G::self->billing_history->GetLatestPaymentsSum(start_stamp - range.last_hours * UNIT, start_stamp);
    if (range.include_min <= sum && sum <= range.include_max) return &group;
  }
  return nullptr;
}

const SpecialOfferGiftForPayment::PackRefs& SpecialOfferGiftForPayment::GetPackRefs() const {
  const PackGroup* const group = FindPackGroup();
  // The result is a reference and can't be none, so the last group stands in when no range fits;
  // pack_refs must not be empty.
  return (group ? *group : sale_conf().pack_refs.back()).pack_refs;
}

// Changes by the remote offers service

const loom::RemoteOffer* SpecialOfferGiftForPayment::FindRemoteOffer() const {
  if (!Bridge()) return nullptr;
  return IsRunning() ? Bridge()->GetOfferById(remote_offer_id)
                     : Bridge()->GetActiveOfferByType(REMOTE_TYPE, own_conf.uid);
}

void SpecialOfferGiftForPayment::TryOverrideConf() {
  const loom::RemoteOffer* const remote = FindRemoteOffer();
  if (!remote && state != EnumSpecialOfferState::Running) {  // the service has taken it back before it began
    conf = &own_conf;
    overriding_id = 0;
  }
  // The remote offer already applied is skipped; repeated calls would otherwise pile up copies in
  // overrides.
  if (!remote || remote->id == overriding_id) return;
  auto changed = RemoteGiftForPayment::Apply(*remote, own_conf);
  // overriding_id still has its old value here, so the next call tries again.
  if (!changed) return;
  overriding_id = remote->id;
  // Each copy has its own allocation, so conf stays valid when the vector grows.
  conf = overrides.emplace_back(std::make_unique<ConfSpecialOfferGiftForPayment>(std::move(*changed))).get();
}

std::vector<std::string> SpecialOfferGiftForPayment::GetRequireBundles() const {
  const loom::RemoteOffer* const remote = Bridge() ? Bridge()->GetActiveOfferByType(REMOTE_TYPE, conf->uid) : nullptr;
  std::vector<std::string> bundles;
  if (remote)
    for (const Data& name : remote->GetSpec("require_bundles").Items()) bundles.push_back(name.Text());
  return bundles.empty() ? conf->require_bundles : bundles;
}

void SpecialOfferGiftForPayment::OnFirstRun() {
  const loom::RemoteOffer* const remote = Bridge() ? Bridge()->GetActiveOfferByType(REMOTE_TYPE, conf->uid) : nullptr;
  remote_offer_id = remote ? remote->id : 0;
  if (remote)
    Bridge()->IncOfferLimit(remote->id);
  else if (Bridge() && Bridge()->IsEnabled())
    Log::Error(Format("Don't find remote offer for {0} {1}", {conf->strid, GetRemoteOfferType()}));
  overriding_id = 0;  // its files have come since, perhaps
  // remote_offer_id has to be set by now, since FindRemoteOffer looks a running offer up by it.
  TryOverrideConf();
  if (Bridge()) Bridge()->SendStats(remote_offer_id, loom::StatsEventType::START);
  ShowStartUIIfInteractive();
}

void SpecialOfferGiftForPayment::ShowWindowImpl(bool wait_other_ui) {
  if (Bridge()) Bridge()->SendStats(remote_offer_id, loom::StatsEventType::VIEWED);
  OpenWindow(wait_other_ui);
}

void SpecialOfferGiftForPayment::OnPurchase(const PurchaseRequest& request) {
  if (Bridge() && request.offer)
    Bridge()->SendStats(remote_offer_id, loom::StatsEventType::PURCHASE, request.offer->usd_price);
  GiftsOffer::OnPurchase(request);
}

}  // namespace game
