/*
 * Translates the game's offerwall placements into the names that the services know and back, using
 * the offerwalls listed in the settings. Both lookups return a shared empty entry when nothing
 * fits, so callers read its default fields and need no test for failure. Where an offerwall has
 * segments, the name depends on the player's billing grade and payments at the moment of the call,
 * so it can change while the game runs.
 */
#include "shop/ads/offerwall/offerwall_rules.h"

#include <algorithm>

#include "common/platform.h"
#include "core/log.h"
#include "core/text/format.h"
#include "records/shop/ads.h"
#include "shop/billing/offers_store.h"
#include "shop/billing/user_rfm.h"

namespace game {
namespace {

// The lookups return references, so the empty entry has to outlive the call.
const ConfAdOfferwallBehaviour NO_OFFERWALL;

}  // namespace

EnumAdPlacementStatus OfferwallRules::CheckLimitations(EnumAdPlacement) {
  const bool is_allowed = Platform::Get() == EnumPlatform::GPLAY || Platform::IsEditor();
  return is_allowed ? EnumAdPlacementStatus::OK : EnumAdPlacementStatus::LockedByCondition;
}

const ConfAdOfferwallBehaviour& OfferwallRules::LookupOfferwallSpec(EnumAdPlacement placement) const {
  const auto found = std::ranges::find(conf.offerwalls, placement, &ConfAdOfferwallBehaviour::placement);
  return found != conf.offerwalls.end() ? *found : NO_OFFERWALL;
}

const ConfAdOfferwallBehaviour& OfferwallRules::LookupOfferwallSpec(const std::string& sdk_placement) const {
  if (sdk_placement.empty()) return NO_OFFERWALL;
  // The fallback and every segment are searched, whichever of them the player would get now. If
  // two offerwalls share a name, the earlier one wins.
  for (const ConfAdOfferwallBehaviour& spec : conf.offerwalls)
    if (spec.fallback_sdk_placement == sdk_placement ||
        std::ranges::count(spec.segments, sdk_placement, &ConfAdOfferwallSegment::sdk_placement) != 0)
      return spec;
  return NO_OFFERWALL;
}

std::string OfferwallRules::GetSDKPlacement(EnumAdPlacement placement) {
  const ConfAdOfferwallBehaviour& spec = LookupOfferwallSpec(placement);
  if (spec.segments.empty()) return spec.fallback_sdk_placement;
  const EnumBillingTableGrade grade = GetOffers().GetOfferwallGrade();
  const std::uint32_t paid = GetRFM().GetGrossPaymentsSum();
  if (verbose_logs) Log::Info(Format("Choosing an offerwall for grade {0}, payments {1}", {std::int32_t(grade), paid}));
  // The first segment that fits wins, so the order in the settings matters. With minimums of 0 and
  // then 100 for the same grade, a player who has paid 500 gets the first; the higher minimum has
  // to come earlier to be reached.
  for (const ConfAdOfferwallSegment& segment : spec.segments)
    if (std::ranges::count(segment.billing_grades, grade) != 0 && segment.payments_sum_min <= paid)
      return segment.sdk_placement;
  return spec.fallback_sdk_placement;
}

EnumAdPlacement OfferwallRules::GetInGamePlacement(const std::string& sdk_placement) {
  return LookupOfferwallSpec(sdk_placement).placement;
}

bool OfferwallRules::IsPromoActive(EnumAdPlacement placement) {
  const ConfAdOfferwallBehaviour& spec = LookupOfferwallSpec(placement);
  // The end is exclusive: with a start of 100 and an end of 200, a promo is on at 199 and off at
  // 200. Without a clock the time counts as 0.
  const std::uint32_t now = time_getter ? time_getter() : 0;
  return spec.promo_start_stamp <= now && now < spec.promo_end_stamp;
}

}  // namespace game
