/*
 * Runs a player's personal offers as a chain, one offer at a time. InitOffersList picks a plan,
 * whose groups list steps: an offer, its successors after a purchase or after being ignored, and
 * the pauses. offers_queue is the history, oldest first, and an offer that waits to start stands
 * at its end; all holds the offers created, offers has one per id, and active_offer is the running
 * one. Check moves the chain: it ends the running offer, then starts the waiting one or picks the
 * next. Purchases can raise player_rfm, which selects the group, and Save and Load turn the queue
 * into rows and back.
 */
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"

#include <algorithm>
#include <ranges>

#include "analytics/ab_testing.h"
#include "progression/inventory/limits.h"
#include "records/save/state.h"
#include "save/configs.h"
#include "script/runtime/conditions.h"
#include "shop/billing/payments_history.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/core/special_offers_shared.h"
#include "shop/offers/personal/personal_kinds.h"
#include "shop/offers/personal/personal_pack_sales.h"

namespace game {

namespace {

using enum EnumSpecialOfferState;

const ConfSpecialOfferPlanForYou NO_PLAN;  // nothing ever starts by it

std::uint32_t LongestPause(const ConfSpecialOfferPlanForYou& plan) {
  std::uint32_t longest = 0;
  for (const ConfSpecialOfferPlayByRFMGroup& group : plan.offers) {
    longest = std::max(longest, group.pause_after_free_purchase);
    for (const ConfSpecialOfferForYouMap& step : group.offers) {
      const std::uint32_t duration = G::self->conf->Get<ConfSpecialOfferForYou>(step.offer).duration;
      // The pause after an ignored offer counts from its calendar end, so the duration is added:
      // 3600 s of offer and 7200 s of pause make 10800.
      longest = std::max({longest, step.pause_after_pay, duration + step.pause_after_ignore});
    }
  }
  return longest;
}

}  // namespace

SpecialOffersSubManagerForYou::SpecialOffersSubManagerForYou(const ConfSpecialOffersPlan& plan,
                                                             SpecialOffersShared& shared)
    : SpecialOffersSubManagerBase(plan, shared),
      plan_for_you(&NO_PLAN),
      scheduler(std::make_shared<OfferSchedulerForYou>()) {}

SpecialOffersSubManagerForYou::~SpecialOffersSubManagerForYou() = default;

// The plan

// A plan would break off at an offer which this version lacks.
bool SpecialOffersSubManagerForYou::LeadsOn(const ConfSpecialOfferPlanForYou& plan) {
  return std::ranges::none_of(plan.offers, [](const Group& group) {
    return std::ranges::any_of(group.offers, IsMissing, &ConfSpecialOfferForYouMap::offer);
  });
}

const ConfSpecialOfferPlanForYou& SpecialOffersSubManagerForYou::ChoisePlan() const {
  // The first plan in the configured order that passes wins, so the order of the ids is a
  // priority.
  for (const std::uint32_t id : plan.plans_for_you) {
    const auto* const candidate = G::self->conf->Find<ConfSpecialOfferPlanForYou>(id);
    if (candidate && CheckVEXACondition(candidate->start_condition) && LeadsOn(*candidate)) return *candidate;
  }
  return NO_PLAN;
}

bool SpecialOffersSubManagerForYou::HasPlan() const {
  return plan_for_you != &NO_PLAN;
}

void SpecialOffersSubManagerForYou::InitOffersList() {
  // These hold plain pointers to offers that live in all, so they are emptied before it.
  active_offer = nullptr;
  offers_queue.clear();
  offers.clear();
  all.clear();
  // The plan must be set before the loop, because CreateOffer hands it to each offer.
  plan_for_you = &ChoisePlan();
  for (const Group& group : plan_for_you->offers)
    for (const ConfSpecialOfferForYouMap& step : group.offers)
      Replace(CreateOffer(G::self->conf->Get<ConfSpecialOfferForYou>(step.offer)));
}

std::optional<SpecialOffersSubManagerForYou::Step> SpecialOffersSubManagerForYou::FindStep(
    std::uint32_t offer_id) const {
  // An id that stands in several groups yields the first of them; a saved id may be in none of the
  // present plan.
  for (const Group& group : plan_for_you->offers)
    for (const ConfSpecialOfferForYouMap& step : group.offers)
      if (step.offer == offer_id) return Step{&group, &step};
  return std::nullopt;
}

EnumPlayerRFMCategory SpecialOffersSubManagerForYou::DefaultRFMBasedOnHistory() const {
  return rfm_calc.GetCategoryForHistory(*G::self->billing_history);
}

const ConfSpecialOfferForYou* SpecialOffersSubManagerForYou::GetFromPool(EnumPlayerRFMCategory category) const {
  if (category == EnumPlayerRFMCategory::Uncategorized) category = DefaultRFMBasedOnHistory();
  const auto group = std::ranges::find(plan_for_you->offers, category, &Group::rfm);
  if (group == plan_for_you->offers.end() || group->offers.empty()) return nullptr;
  return &G::self->conf->Get<ConfSpecialOfferForYou>(group->offers.front().offer);
}

// Offers

SpecialOfferForYou& SpecialOffersSubManagerForYou::CreateOffer(const ConfSpecialOfferForYou& conf) {
  SpecialOfferForYou& offer = *all.emplace_back(CreatePersonalOffer(conf));
  offer.shared = &shared;
  offer.scheduler = scheduler;
  if (HasPlan()) offer.plan = plan_for_you;
  if (auto* const whale = dynamic_cast<SpecialOfferForYouSuperWhale*>(&offer))
    whale->previous_offer = dynamic_cast<const SpecialOfferForYouSuperWhale*>(LastStarted());
  return offer;
}

void SpecialOffersSubManagerForYou::Replace(SpecialOfferForYou& offer) {
  // offers keeps one entry per id; the replaced offer stays in all, and in the queue if it was
  // there, so pointers to it remain valid.
  const auto known = std::ranges::find(offers, offer.conf->id, [](const auto* one) { return one->conf->id; });
  if (known != offers.end())
    *known = &offer;
  else
    offers.push_back(&offer);
}

SpecialOffer* SpecialOffersSubManagerForYou::OfferByProtoId(std::uint32_t id) {
  const auto known = std::ranges::find(offers, id, [](const auto* offer) { return offer->conf->id; });
  if (known != offers.end()) return *known;
  const auto* const conf = G::self->conf->Find<ConfSpecialOfferForYou>(id);
  return conf ? offers.emplace_back(&CreateOffer(*conf)) : nullptr;
}

SpecialOffer* SpecialOffersSubManagerForYou::FindBegun(std::uint32_t id) const {
  for (SpecialOfferForYou* offer : offers_queue | std::views::reverse)
    if (offer->conf->id == id && offer->state != Incoming) return offer;
  return nullptr;
}

std::vector<SpecialOffer*> SpecialOffersSubManagerForYou::GetOffers() const {
  return {offers.begin(), offers.end()};
}

std::vector<SpecialOffer*> SpecialOffersSubManagerForYou::GetActiveOffers() const {
  return active_offer ? std::vector<SpecialOffer*>{active_offer} : std::vector<SpecialOffer*>();
}

OfferSchedulerDebug& SpecialOffersSubManagerForYou::GetDebugScheduler(SpecialOffer&) {
  return MakeDebugScheduler(scheduler);
}

SpecialOfferForYou* SpecialOffersSubManagerForYou::FindIncoming() const {
  return !offers_queue.empty() && offers_queue.back()->state == Incoming ? offers_queue.back() : nullptr;
}

const SpecialOfferForYou* SpecialOffersSubManagerForYou::LastStarted() const {
  // With A finished and B incoming, 2 is taken off the size and A is found; with B alone there is
  // none.
  const std::size_t ahead = FindIncoming() ? 2 : 1;
  return offers_queue.size() >= ahead ? offers_queue[offers_queue.size() - ahead] : nullptr;
}

// The chain

bool SpecialOffersSubManagerForYou::Check(bool can_start_offers) {
  // The finish comes before the start, so that the next offer can begin in the same check as the
  // last one ends.
  FollowTheClock();
  const bool has_finished = CheckFinish();
  const bool has_started = can_start_offers && CheckStart();
  if (has_finished || has_started) RefreshActiveList();
  return has_started;
}

// FollowTheClock knows that a pause beyond the longest began while the player's clock was ahead.
void SpecialOffersSubManagerForYou::FollowTheClock() const {
  if (active_offer) FollowTheClockBack(*active_offer);
  SpecialOfferForYou* const incoming = FindIncoming();
  if (!incoming || !HasPlan() || incoming->start_stamp <= incoming->GetTimeStamp()) return;
  // At time 1000 with a longest pause of 5000, a start at 90000 becomes 6000, while one at 4000
  // stays.
  incoming->start_stamp = std::min(incoming->start_stamp, incoming->GetTimeStamp() + LongestPause(*plan_for_you));
}

bool SpecialOffersSubManagerForYou::CheckFinish() {
  if (!active_offer) return false;
  if (active_offer->state == Running) {
    // A payment under way holds the offer open past its time.
    if (shared.IsBeingBought(*active_offer) || !scheduler->ShouldEndOffer(*active_offer)) return false;
    active_offer->SetState(active_offer->GetFinishedState());
  }
  active_offer = nullptr;
  return true;
}

bool SpecialOffersSubManagerForYou::CheckStart() {
  if (active_offer || !HasPlan() || !CheckVEXACondition(plan.plans_for_you_start_condition)) return false;
  if (SpecialOfferForYou* const incoming = FindIncoming()) return StartIncomingOffer(*incoming);
  const SpecialOfferForYou* const last = LastStarted();
  if (last && last->state == Running) return false;
  // When the last offer is not in the present plan, its successor is unknown and the player begins
  // again from the pool.
  const auto step = last ? FindStep(last->conf->id) : std::nullopt;
  if (!step) return StartFromPool();
  PrepareNextIncomingOffer(*step, *last, 0);
  SpecialOfferForYou* const incoming = FindIncoming();
  return incoming && StartIncomingOffer(*incoming);
}

bool SpecialOffersSubManagerForYou::StartFromPool() {
  MakeIncomingFromPool();
  SpecialOfferForYou* const incoming = FindIncoming();
  if (incoming) StartIncomingOffer(*incoming);
  return incoming != nullptr;
}

bool SpecialOffersSubManagerForYou::StartIncomingOffer(SpecialOfferForYou& offer) {
  // The order matters: the skip condition is asked only once the start time has come, and a
  // skipped offer never reaches the scheduler.
  return offer.GetTimeStamp() >= offer.start_stamp && !TrySkipIncomingOffer(offer) && StartOffer(offer);
}

// The next one is tried with the next check, or after the usual pause when the whole chain has been skipped.
bool SpecialOffersSubManagerForYou::TrySkipIncomingOffer(SpecialOfferForYou& offer) {
  const ConfVEXA& condition = offer.conf->skip_condition;
  const auto step = FindStep(offer.conf->id);
  if (VEXAExtensions::IsEmpty(condition) || !step || !CheckVEXACondition(condition)) return false;
  const std::uint32_t its_start = offer.start_stamp;
  // An earlier entry with the same id and the same start means that the whole chain was skipped in
  // a row: A, B and A again, each at 1000. The next one then keeps its pause, or the skipping
  // would go on at every check.
  const bool has_come_round = std::ranges::any_of(offers_queue, [&](const SpecialOfferForYou* one) {
    return one != &offer && one->conf->id == offer.conf->id && one->start_stamp == its_start;
  });
  // The state is set first, since ChooseNext and GetNextOfferStartStamp read it; a skipped offer
  // thus counts as ignored, also in IsBreakQueue.
  offer.SetState(FinishedIgnored);
  PrepareNextIncomingOffer(*step, offer, 0);
  SpecialOfferForYou* const next = FindIncoming();
  if (next && !has_come_round) next->Incoming(its_start);
  return true;
}

bool SpecialOffersSubManagerForYou::StartOffer(SpecialOfferForYou& offer) {
  if (!scheduler->ShouldStartOffer(offer)) return false;
  if (const auto step = FindStep(offer.conf->id)) player_rfm = step->group->rfm;
  // An incoming offer already stands at the end of the queue; a second entry would upset the
  // history that IsBreakQueue compares.
  if (offer.state != Incoming) offers_queue.push_back(&offer);
  offer.Start(G::self->special_offer_reminder.Get());
  active_offer = &offer;
  // Only starts for players with a payment count here, and MakeIncomingFromPool reads this limit
  // to decide on the pause.
  if (G::self->billing_history->GetPaymentsCount() > 0)
    G::self->limits->IncIfNotMax(EnumLimit::special_offer_for_you_first_start, offer.GetTimeStamp());
  return true;
}

// MakeIncomingFromPool shows the first offer of their life at once to players who have paid before.
void SpecialOffersSubManagerForYou::MakeIncomingFromPool() {
  const ConfSpecialOfferForYou* const conf = GetFromPool(EnumPlayerRFMCategory::Uncategorized);
  if (!conf) return;
  const Step step = FindStep(conf->id).value();
  player_rfm = step.group->rfm;
  SpecialOfferForYou& offer = CreateOffer(*conf);
  // With a pause of 3600 at time 10000, the offer starts at 10000 for a paying player below the
  // limit and at 13600 for others.
  const bool waits = G::self->limits->IsMax(EnumLimit::special_offer_for_you_first_start) ||
                     G::self->billing_history->GetPaymentsCount() == 0;
  Enqueue(offer, offer.GetTimeStamp() + (waits ? step.map->pause_after_pay : 0));
}

void SpecialOffersSubManagerForYou::PrepareNextIncomingOffer(const Step& step, const SpecialOfferForYou& last,
                                                             std::uint32_t earliest) {
  const ConfSpecialOfferForYou* const next = ChooseNext(step, last);
  if (!next) return;
  SpecialOfferForYou& offer = CreateOffer(*next);
  Enqueue(offer, std::max(GetNextOfferStartStamp(step, last), earliest));
}

// A player for whose category the plan has no chain stays in the present one.
const ConfSpecialOfferForYou* SpecialOffersSubManagerForYou::ChooseNext(const Step& step,
                                                                        const SpecialOfferForYou& last) const {
  if (!last.IsFinished()) return GetFromPool(EnumPlayerRFMCategory::Uncategorized);
  // A given-up chain leads to rfm_after_break, a changed category to the group of player_rfm; null
  // from the pool falls through to the step's own successors.
  const bool is_given_up = IsBreakQueue(*step.group);
  if (is_given_up || player_rfm != step.group->rfm)
    if (const auto* const other = GetFromPool(is_given_up ? step.group->rfm_after_break : player_rfm)) return other;
  return &G::self->conf->Get<ConfSpecialOfferForYou>(last.state == FinishedPurchased ? step.map->offer_pay
                                                                                     : step.map->offer_ignore);
}

std::uint32_t SpecialOffersSubManagerForYou::GetNextOfferStartStamp(const Step& step, const SpecialOfferForYou& last) {
  // After a purchase the pause runs from finish_stamp, after an ignored offer from the calendar
  // end: a finish at 5000 and a pause of 600 give 5600. For other states, 0 sets no wait.
  if (last.state == FinishedPurchased) return last.finish_stamp + step.map->pause_after_pay;
  return last.state == FinishedIgnored ? last.GetCalendarFinishStamp() + step.map->pause_after_ignore : 0;
}

bool SpecialOffersSubManagerForYou::IsBreakQueue(const Group& group) const {
  const auto& sequence = group.break_offer_sequence;
  if (sequence.empty() || offers_queue.size() < sequence.size()) return false;
  // For a sequence 7, 8 the last two entries must be 7 and 8, both ignored; one purchase among
  // them and the chain goes on. The finished offer has to be the last entry, so this is asked
  // before the next is queued.
  return std::equal(sequence.begin(), sequence.end(), offers_queue.end() - std::ssize(sequence),
                    [](std::uint32_t id, const SpecialOfferForYou* offer) {
                      return offer->conf->id == id && offer->state == FinishedIgnored;
                    });
}

void SpecialOffersSubManagerForYou::Enqueue(SpecialOfferForYou& offer, std::uint32_t start_stamp) {
  // No incoming offer may be in the queue at this point, because FindIncoming looks at the last
  // entry alone.
  offers_queue.push_back(&offer);
  Replace(offer);
  offer.Incoming(start_stamp);
  ClearHistory(offer);
}

void SpecialOffersSubManagerForYou::ClearHistory(const SpecialOfferForYou& offer) {
  constexpr std::size_t SHORTEST = 10;
  const auto step = FindStep(offer.conf->id);
  if (plan_for_you->infinity_history || !step) return;
  // A break sequence of 12 keeps 12 entries and one of 3 keeps 10, so IsBreakQueue can still see a
  // whole sequence.
  const std::size_t most = std::max(SHORTEST, step->group->break_offer_sequence.size());
  // The offers dropped here live on in all, where previous_offer may still point to them.
  if (offers_queue.size() > most) offers_queue.erase(offers_queue.begin(), offers_queue.end() - std::ptrdiff_t(most));
}

void SpecialOffersSubManagerForYou::RefreshActiveList() {
  active_offer = nullptr;
  // Going back from the newest, an incoming offer is passed over and the first finished one ends
  // the search, as what lies before it is history.
  for (auto offer = offers_queue.rbegin(); offer != offers_queue.rend() && !(*offer)->IsFinished(); ++offer) {
    if (!(*offer)->IsRunning()) continue;
    active_offer = *offer;
    break;
  }
  shared.OnOffersRefreshed();
}

// Purchases

void SpecialOffersSubManagerForYou::OnBillingPurchase(const PurchaseRequest& request) {
  if (!request.IsSuccess()) return;
  const EnumPlayerRFMCategory by_price = RFMBasedOnSpending::GetCategoryBySpending(request.offer->usd_price);
  // Categories are compared by their order in the enum, so a purchase only raises one; StarterPack
  // gives way to whatever the price says.
  if (player_rfm < by_price || player_rfm == EnumPlayerRFMCategory::StarterPack) {
    player_rfm = by_price;
    // The waiting offer was chosen for the old category; without it the next choice follows the
    // new one.
    if (SpecialOfferForYou* const incoming = FindIncoming()) {
      incoming->Reset();
      offers_queue.pop_back();
    }
  }
  ChangePauseForIncomingOffer();
  SpecialOffersSubManagerBase::OnBillingPurchase(request);
}

// Some players are left alone for a while when they have bought something by themselves.
void SpecialOffersSubManagerForYou::ChangePauseForIncomingOffer() {
  constexpr const char* AB_TEST = "@marketing/offer/ab_tests/pause_after_free_purchase";
  if (active_offer || G::self->ab_testing->GetGroupFromConf(AB_TEST) != 1) return;
  if (offers_queue.empty()) MakeIncomingFromPool();
  const auto step = offers_queue.empty() ? std::nullopt : FindStep(offers_queue.back()->conf->id);
  if (!step) return;
  const std::uint32_t earliest = G::GetTimeStamp() + step->group->pause_after_free_purchase;
  if (SpecialOfferForYou* const incoming = FindIncoming())
    incoming->Incoming(std::max(incoming->start_stamp, earliest));
  else
    PrepareNextIncomingOffer(*step, *offers_queue.back(), earliest);
}

// The save

void SpecialOffersSubManagerForYou::Save(DataGame& state) {
  state.special_offer_for_you.clear();
  auto& rewards = state.special_offer_for_you_reward;
  rewards.clear();
  for (std::size_t i = 0; i < offers_queue.size(); ++i) {
    // Rows are numbered from 1 in queue order, and offer_id ties the rewards to them, so Load gets
    // back both order and packs.
    const auto id = std::uint32_t(i + 1);
    state.special_offer_for_you.push_back(offers_queue[i]->SaveForYou(id));
    // GetOfferOffers is not const: an offer of two packs settles its choice here if it has none
    // yet.
    for (const ConfSpecialOfferForYouReward& pack : offers_queue[i]->GetOfferOffers()) {
      DataSpecialOfferForYouReward& row = rewards.emplace_back();
      row.id = std::uint32_t(rewards.size());
      row.offer_id = id;
      row.sku = pack.pack_ref.explicit_sku;
    }
  }
  for (const DataSpecialOfferForYou& row : of_later_versions) {
    state.special_offer_for_you.push_back(row);
    state.special_offer_for_you.back().id = std::uint32_t(state.special_offer_for_you.size());
  }
  state.player.rfm_category = GetRFMForPlayer();
}

EnumPlayerRFMCategory SpecialOffersSubManagerForYou::GetRFMForPlayer() const {
  using enum EnumPlayerRFMCategory;
  const SpecialOfferForYou* const last = LastStarted();
  const auto step = last ? FindStep(last->conf->id) : std::nullopt;
  const EnumPlayerRFMCategory of_the_chain = step ? step->group->rfm : Uncategorized;
  // The higher of the two is saved, except that StarterPack never overrides the chain.
  const EnumPlayerRFMCategory category =
      player_rfm != StarterPack && of_the_chain < player_rfm ? player_rfm : of_the_chain;
  return category == Uncategorized ? DefaultRFMBasedOnHistory() : category;
}

// Packs are known by their SKU: the store itself opens later.
void SpecialOffersSubManagerForYou::Load(DataGame& state) {
  InitOffersList();
  of_later_versions.clear();
  std::vector<std::pair<std::uint32_t, SpecialOfferForYou*>> by_id;
  for (const DataSpecialOfferForYou& row : state.special_offer_for_you) {
    const auto* const conf = G::self->conf->Find<ConfSpecialOfferForYou>(row.proto_id);
    if (!conf || IsMissing(row.proto_id)) {
      of_later_versions.push_back(row);
      continue;
    }
    SpecialOfferForYou& offer = CreateOffer(*conf);
    offer.LoadForYou(row);
    by_id.emplace_back(row.id, &offer);
    offers_queue.push_back(&offer);
    // A finished offer stays in the queue only, so offers keeps showing the fresh one made by
    // InitOffersList.
    if (!offer.IsFinished()) Replace(offer);
  }
  if (!offers_queue.empty()) ClearHistory(*offers_queue.back());
  // Rewards come after LoadForYou, which clears them; by_id also reaches offers that ClearHistory
  // has just dropped.
  for (const DataSpecialOfferForYouReward& row : state.special_offer_for_you_reward)
    for (const auto& [id, offer] : by_id)
      if (id == row.offer_id) offer->LoadReward(row);
  player_rfm = state.player.rfm_category;
  RefreshActiveList();
  // StartOffer does not run for an offer that was loaded as running, so its reminder is made here.
  if (active_offer) active_offer->MakeReminder(G::self->special_offer_reminder.Get());
}

}  // namespace game
