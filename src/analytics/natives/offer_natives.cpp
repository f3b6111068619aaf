// Script functions by which the conditions of special offers ask about other offers.
#include <algorithm>

#include "analytics/game_analytics.h"
#include "analytics/natives/analytics_natives.h"
#include "analytics/stats_util.h"
#include "common/settings.h"
#include "core/log.h"
#include "net/content/dlc_dependencies.h"
#include "progression/inventory/limits.h"
#include "records/offers/base.h"
#include "save/settings_of.h"
#include "script/binding/native.h"
#include "shop/offers.h"
#include "shop/offers/personal/special_offer_for_you.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"
#include "shop/offers/remote/remote_offers_bridge.h"

namespace game {
namespace {

// Gives null when no game is running, so each caller tests the pointer before reading it and turns
// null into 0 or false for the script.
const SpecialOffer* FindOfferForScript(std::uint32_t proto_id) {
  return G::InGame() ? G::self->special_offers->OfferByProtoId(proto_id) : nullptr;
}

// The test for a running game comes first, so the manager isn't touched without one. The answer is
// then false for whatever state is expected, None included, so false alone doesn't tell a script
// that the offer is in some other state.
bool Script_MarketingOfferByGropCheckState(EnumSpecialOfferGroup group, EnumSpecialOfferState expected_state) {
  return G::InGame() && G::self->special_offers->OfferByGroupCheckState(group, expected_state);
}

bool Script_MarketingOfferByIDCheckState(std::uint32_t id, EnumSpecialOfferState expected_state) {
  return G::InGame() && G::self->special_offers->OfferByIDCheckState(id, expected_state);
}

std::uint32_t Script_MarketingTimeSinceOffer(std::uint32_t offer_id) {
  const SpecialOffer* const offer = FindOfferForScript(offer_id);
  // Three cases share the answer 0: no offer, an offer without a finish stamp, and one that
  // finished in this very second.
  if (!offer || offer->finish_stamp == 0) return 0;
  // The result is unsigned, so a finish stamp ahead of the clock would come out as a huge number;
  // min caps it at the present. Finish 1000 and now 1060 give 60, while finish 1100 and now 1060
  // give 1060 - 1060 = 0.
  return G::time_stamp() - std::min(offer->finish_stamp, G::time_stamp());
}

// With no active offer the answer is false, even when the expected state is None.
bool Script_MarketingOfferForYouState(EnumSpecialOfferState expected_state) {
  if (!G::InGame()) return false;
  const SpecialOffer* const offer =
      G::self->special_offers->GetSubManager<SpecialOffersSubManagerForYou>()->GetActiveOffer();
  return offer && offer->state == expected_state;
}

void Script_MarketingOffersCheck() {
  if (G::InGame()) G::self->special_offers->Tick(true);
}

std::uint32_t Script_MarketingOfferByIDGetCurrentAttempt(std::uint32_t id) {
  const SpecialOffer* const offer = FindOfferForScript(id);
  return offer ? offer->current_attempt : 0;
}

bool Script_HaveSeenMarketingOffers() {
  // The fallback here is true, so a condition that wants a player who has seen no offers stays
  // unmet until the manager exists.
  if (!G::InGame() || !G::self->special_offers) {
    Log::Error("Don't use HaveSeenMarketingOffers if special_offers system don't ready");
    return true;
  }
  const SpecialOffersManager& offers = *G::self->special_offers;
  // Any state but None counts, so an offer that is no longer active still makes the answer true
  // while it is listed and its state isn't back at None.
  const auto has_begun = [](const SpecialOffer* offer) { return offer->state != EnumSpecialOfferState::None; };
  return !offers.GetActiveOffers().empty() || std::ranges::any_of(offers.GetOffers(), has_begun);
}

bool RemoteOffersAreOn() {
  const EnumRemoteOfferState mode =
      SettingsOf<ConfSpecialOffersPlan>(*G::self->conf, "@marketing/offer/plan").remote_offer;
  // OFF shuts out everybody and QA lets in QA users alone. Any other mode is on for all, so a mode
  // added to the enum counts as on unless it is handled here.
  return mode != EnumRemoteOfferState::OFF && (mode != EnumRemoteOfferState::QA || StatsUtil::IsQAUser());
}

loom::EnumRemoteOfferType TypeOf(const SpecialOffer& offer) {
  return loom::EnumRemoteOfferType(offer.GetRemoteOfferType());
}

bool RemoteServiceAllows(const SpecialOffer& offer) {
  // Type 0 needs no leave from the remote service, and the bridge isn't asked about it. Other
  // types need an active remote offer for this uid.
  return offer.GetRemoteOfferType() == 0 ||
         G::self->remote_offers->GetActiveOfferByType(TypeOf(offer), offer.conf->uid);
}

// ContentIsThere asks for all bundles that are missing.
bool ContentIsThere(const SpecialOffer& offer) {
  if (!Settings::USE_DLC) return true;
  const std::vector<std::string> bundles = offer.GetRequireBundles();
  // An empty list is taken as a mistake in the offer, not as nothing to load, so the offer is held
  // back.
  if (bundles.empty()) {
    Log::Error("Not found require bundles for offer: " + offer.conf->strid);
    return false;
  }
  bool is_there = true;
  for (const std::string& bundle : bundles) {
    // A bundle in any other status is requested again on every call, until it reaches
    // DownloadedOK.
    if (G::self->dlc_dependencies->GetCurrentStatus(bundle) == EnumDLCBundleStatus::DownloadedOK) continue;
    G::self->dlc_dependencies->RequestExplicitly(bundle);
    is_there = false;
  }
  return is_there;
}

bool Script_MarketingRemoteOffer(std::uint32_t offer_id) {
  const SpecialOffer* const offer = RemoteOffersAreOn() ? FindOfferForScript(offer_id) : nullptr;
  // The order matters: ContentIsThere can start downloads, so it comes last, for offers that the
  // mode, the lookup and the remote service have already let through.
  if (!offer || !RemoteServiceAllows(*offer) || !ContentIsThere(*offer)) return false;
  if (offer->GetRemoteOfferType() == 0) return true;
  // RemoteServiceAllows kept just a yes or no; this lookup fetches the record, whose id is needed
  // below.
  const auto* const remote = G::self->remote_offers->GetOfferByType(TypeOf(*offer), offer->conf->uid);
  if (!remote) return false;
  // The limit is counted per remote id, so the debug event stops once that id's counter is full.
  // The script gets true either way.
  if (G::self->limits->IncIfNotMax({EnumLimit::remote_offer_load_dlc, remote->id}, G::time_stamp()))
    GameAnalytics::Event(GameAnalytics::MakeEventRemoteOfferDebug(remote->id, "dlc"));
  return true;
}

}  // namespace

const NativeList& OfferNatives() {
  static const NativeList natives{
      Fn("MarketingOfferByGropCheckState", Script_MarketingOfferByGropCheckState, {"group", "expected_state"}),
      Fn("MarketingOfferByIDCheckState", Script_MarketingOfferByIDCheckState, {"id", "expected_state"}),
      Fn("MarketingTimeSinceOffer", Script_MarketingTimeSinceOffer, {"offer_id"}),
      Fn("MarketingOfferForYouState", Script_MarketingOfferForYouState, {"expected_state"}),
      Fn("MarketingOffersCheck", Script_MarketingOffersCheck),
      Fn("MarketingOfferByIDGetCurrentAttempt", Script_MarketingOfferByIDGetCurrentAttempt, {"id"}),
      Fn("HaveSeenMarketingOffers", Script_HaveSeenMarketingOffers),
      Fn("MarketingRemoteOffer", Script_MarketingRemoteOffer, {"offer"}),
  };
  return natives;
}

}  // namespace game
