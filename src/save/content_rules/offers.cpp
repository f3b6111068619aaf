/*
 * Checks special offers, the plans that enable them and the limits that count their steps.
 * CheckOffers builds one OfferRules and runs it over the records kind by kind, with generic
 * lambdas that let the static type of the record pick the overload or template. A record can pass
 * through several rules, first as a plain ConfSpecialOffer and again as its own kind. The checks
 * share the limits looked up at the start and change nothing, so their order decides only the
 * order of the refusals.
 */
#include <algorithm>

#include "core/text/format.h"
#include "records/offers/multipliers.h"
#include "records/offers/packs.h"
#include "records/offers/personal.h"
#include "records/progression/rewards.h"
#include "records/shared/limits.h"
#include "save/content_rules/rules.h"

namespace game {
namespace {

template <class... Kinds>
bool IsAny(const ConfSpecialOffer& offer) {
  // A cast also succeeds for classes derived from the kind named. The fold stops at the first
  // match.
  return (dynamic_cast<const Kinds*>(&offer) || ...);
}

template <class... Kinds>
bool Repeats(const ConfSpecialOffer& offer) {
  // Each kind is read through its own type, so the lambda is generic. The cast gives null for the
  // other kinds, and the test for null has to come before the read of repeat.
  const auto repeats = [](const auto* own) { return own && own->repeat != 0; };
  return (repeats(dynamic_cast<const Kinds*>(&offer)) || ...);
}

// Offers that begin again may run without end, and some last as long as what they belong to. Any other is over at once.
bool NeedsDuration(const ConfSpecialOffer& offer) {
  // Periods excuse only a treasury from having a duration. Another kind of offer with run_periods
  // still needs one, unless it is excused below.
  const bool has_periods = IsAny<ConfSpecialOfferTreasury>(offer) && !offer.run_periods.empty();
  return !has_periods &&
         !Repeats<ConfSpecialOfferSinglePackSale, ConfSpecialOfferTwoPackSale, ConfSpecialOfferTreasury>(offer) &&
         !IsAny<ConfSpecialOfferSofa, ConfSpecialOfferGoldXMultiply, ConfSpecialOfferGiftForPayment,
                ConfSpecialOfferAdventBuyCurrency, ConfSpecialOfferGoldenTicket, ConfSpecialOfferProtractedFail>(offer);
}

class OfferRules {
 public:
  // The record of limits is looked up once and may be missing. FindLimit then finds nothing, which
  // CheckCounter lets pass and CheckSwitches refuses.
  OfferRules(Configs& content, const Refuse& refuse)
      : content(content), refuse_(refuse), limits(content.Find<ConfLimits>("@limits")) {}

  void Check(const ConfSpecialOffer& offer) const {
    // A window may come from the offer itself, from a test, or from being one of the kinds listed.
    // One of these is enough.
    const bool has_window = !offer.window.ui_class.empty() || !offer.window_ab_test.empty() ||
                            IsAny<ConfSpecialOfferGoldenBox, ConfSpecialOfferForYouGoldenBox,
                                  ConfSpecialOfferBattlePassMultiply>(offer);  // whose icon only tells that it runs
    if (!offer.panel_icon.empty() && !has_window) refuse_(offer, "needs a window for its panel_icon");
  }

  void Check(const ConfSpecialOffersPlan& plan) const {
    for (const std::uint32_t id : plan.enabled_offers) {
      const auto* const offer = content.Find<ConfSpecialOffer>(id);
      // A duration is asked only of offers that some plan enables, so one that lies unused may
      // stay at 0.
      if (offer && offer->duration == 0 && NeedsDuration(*offer)) refuse_(*offer, "needs duration");
    }
    for (const std::uint32_t id : plan.enabled_offers) {
      const auto* const more_time = content.Find<ConfSpecialOfferGvntProlong>(id);
      // The id stays 0 if the offer is of another kind or names nothing to follow, and the next
      // line skips both cases.
      const std::uint32_t next = more_time ? more_time->x_multiply_special_offer : 0;
      if (next != 0 && std::ranges::count(plan.enabled_offers, next) == 0)
        refuse_(plan, "needs " + NameIn(content)(next) + ", which follows " + more_time->strid);
    }
    for (const std::uint32_t id : plan.surprise_boxes) {
      const auto* const box = content.Find<ConfSpecialOffersSurpriseBox>(id);
      if (box && std::ranges::count(plan.enabled_offers, box->offer) == 0)
        refuse_(*box, "needs its offer among enabled_offers of " + plan.strid);
    }
  }

  // The offer that a player has had last tells in which chain he is.
  void Check(const ConfSpecialOfferPlanForYou& plan) const {
    // The steps of all chains go into one list. That way an offer that stands in two chains is
    // found as a duplicate, and a step may lead over into another chain.
    std::vector<ConfSpecialOfferForYouMap> steps;
    for (const ConfSpecialOfferPlayByRFMGroup& chain : plan.offers)
      steps.insert(steps.end(), chain.offers.begin(), chain.offers.end());
    const auto name = [&](const ConfSpecialOfferForYouMap& step) { return NameIn(content)(step.offer); };
    RefuseTwice(plan, "offers", steps, name, refuse_);
    for (const ConfSpecialOfferForYouMap& step : steps) {
      // Unlike in the plan above, 0 isn't skipped here. Both follow-ups must name an offer that
      // has a step, so a chain can't simply end.
      for (const std::uint32_t next : {step.offer_pay, step.offer_ignore})
        if (std::ranges::count(steps, next, &ConfSpecialOfferForYouMap::offer) == 0)
          refuse_(plan, "has no step for " + NameIn(content)(next) + ", which follows " + name(step));
      const auto* const offer = content.Find<ConfSpecialOffer>(step.offer);
      // NeedsDuration isn't asked here: in these chains every offer needs a duration, whatever its
      // kind.
      if (offer && offer->duration == 0) refuse_(*offer, "needs duration");
    }
  }

  template <class Box>
  void CheckBox(const Box& box) const {
    if (box.points_stock == 0) refuse_(box, "needs points_stock");
    if (box.unlock > box.points_max) refuse_(box, "has unlock above points_max");
    // Only the stock of points has to differ from the other two. Those may be the same as each
    // other.
    for (const std::uint32_t other : {box.window_stock, box.reward_stock})
      if (other == box.points_stock) refuse_(box, "needs an item for its points alone, not " + NameIn(content)(other));
  }

  template <class Treasury>
  void CheckTreasury(const Treasury& treasury) const {
    CheckCounter(treasury, treasury.reward_counter_limits, treasury.rewards.size());
    for (const ConfSPecialOfferTreasuryReward& step : treasury.rewards)
      if (step.free.empty() == step.pack_ref.empty()) refuse_(treasury, "needs steps that are either free or sold");
  }

  // A counter of steps that stops or starts anew on the way would give the same ones again.
  void CheckCounter(const ConfSpecialOffer& offer, EnumLimit counter, std::size_t steps) const {
    const ConfLimit* const limit = FindLimit(counter);
    if (!limit) return;
    // The counter has to reach the number of steps: for 6 steps a max of 6 passes, and 5 is
    // refused.
    if (limit->max < steps)
      refuse_(offer, Format("has {0} steps, and {1} counts to {2}", {steps, ToKeyName(counter), limit->max}));
    if (Expires(*limit, offer)) refuse_(offer, "runs longer than its counter " + ToKeyName(counter));
  }

  // Each step is taken once, in any order.
  void CheckSwitches(const ConfSpecialOffer& offer, const std::vector<EnumLimit>& switches, std::size_t steps) const {
    if (switches.size() != steps) refuse_(offer, Format("has {0} steps and {1} limits", {steps, switches.size()}));
    for (const EnumLimit id : switches) {
      const ConfLimit* const limit = FindLimit(id);
      // A switch has to exist, unlike the counter in CheckCounter. A max above 1 would let its
      // step be taken again, and so would a limit that is removed while the offer still runs.
      if (!limit || limit->max != 1 || Expires(*limit, offer))
        refuse_(offer, "needs a limit that is reached with 1, and lasts as long, in place of " + ToKeyName(id));
    }
  }

 private:
  const ConfLimit* FindLimit(EnumLimit id) const {
    if (!limits) return nullptr;
    const auto found = std::ranges::find(limits->items, id, &ConfLimit::id);
    // The pointer leads into limits->items and is good only as long as that record stays as it is.
    return found == limits->items.end() ? nullptr : &*found;
  }

  static bool Expires(const ConfLimit& limit, const ConfSpecialOffer& offer) {
    // An offer with duration 0 counts as outlasting any ttl. With a ttl of 86400, an offer of
    // 172800 outlasts its limit and one of 86400 doesn't. The ttl is tested for being positive
    // before the cast, which would turn a negative one into a huge number.
    return limit.auto_removed && limit.ttl > 0 && (offer.duration == 0 || std::uint32_t(limit.ttl) < offer.duration);
  }

  Configs& content;
  const Refuse& refuse_;
  const ConfLimits* const limits;
};

}  // namespace

void CheckOffers(Configs& content, const Refuse& refuse) {
  const OfferRules rules(content, refuse);
  const auto check = [&rules](const auto& record) { rules.Check(record); };
  const auto check_box = [&rules](const auto& box) { rules.CheckBox(box); };
  const auto check_treasury = [&rules](const auto& treasury) { rules.CheckTreasury(treasury); };
  content.Foreach<ConfSpecialOffer>(check);
  content.Foreach<ConfSpecialOffersPlan>(check);
  content.Foreach<ConfSpecialOfferPlanForYou>(check);
  content.Foreach<ConfSpecialOfferGoldenBox>(check_box);
  content.Foreach<ConfSpecialOfferForYouGoldenBox>(check_box);
  content.Foreach<ConfSpecialOfferTreasury>(check_treasury);
  content.Foreach<ConfSpecialOfferForYouTreasury>(check_treasury);
  content.Foreach<ConfSpecialOfferBlackFriday21>([&](const ConfSpecialOfferBlackFriday21& ladder) {
    rules.CheckCounter(ladder, ladder.reward_counter_limits, ladder.pack_refs.size());
  });
  content.Foreach<ConfSpecialOfferForYouThreeSteps>([&](const ConfSpecialOfferForYouThreeSteps& offer) {
    // One step comes on top of those in packs_ref, so two packs need three limits.
    rules.CheckSwitches(offer, offer.limits, offer.packs_ref.size() + 1);
    if (content.Find<ProtoBoosterBox>(offer.good1.item.proto_id)) refuse(offer, "sells a box that nobody opens");
  });
  content.Foreach<ConfSpecialOfferForYouGiftsForPay>([&](const ConfSpecialOfferForYouGiftsForPay& offer) {
    rules.CheckSwitches(offer, offer.limits, offer.packs_ref.size());
  });
  content.Foreach<ConfSpecialOfferGvntXMultiply>([&](const ConfSpecialOfferGvntXMultiply& offer) {
    // A multiplier of 0 or less is accepted if the map has entries.
    if (offer.multiplier <= 0 && offer.multiplication_map.empty()) refuse(offer, "needs multiplier");
  });
  content.Foreach<ConfSpecialOfferAdventBuyCurrency>([&](const ConfSpecialOfferAdventBuyCurrency& offer) {
    for (const ConfSpecialOfferAdventBuyCurrencyReward& range : offer.rewards)
      if (range.min_currency > range.max_currency) refuse(offer, "has min_currency above max_currency");
  });
}

}  // namespace game
