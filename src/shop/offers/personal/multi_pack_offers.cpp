/*
 * Keeps the progress of offers sold in several steps. It lives in G::self->limits, under a key
 * made of the step and the offer record's id, so nearly all questions here are answered by reading
 * those limits. A purchase is reported, its step is marked, and then OnStepDone lets the derived
 * offer decide whether to end. The marking has to come first, because that decision reads the
 * limits again. The three-step offer draws its last reward before it changes state, while the
 * gifts offer puts off its end as long as its window is open.
 */
#include "shop/offers/personal/multi_pack_offers.h"

#include <algorithm>

#include "analytics/game_analytics.h"
#include "core/random_sources.h"
#include "progression/inventory/available_items.h"
#include "progression/inventory/inventory.h"
#include "progression/inventory/limits.h"
#include "records/analytics/shop_events.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/kinds/store_packs.h"
#include "ui/rewards/ui_gift_box.h"
#include "ui/ui.h"

namespace game {

// The lookup is checked: an index outside the limits throws, and so does a negative one, since the
// cast makes it huge.
bool MultiPackOffer::IsPurchasedGood(std::int32_t index) const {
  return G::self->limits->IsMax({GetSteps().at(std::size_t(index)), conf->id});
}

bool MultiPackOffer::AreAllStepsDone() const {
  return std::ranges::all_of(GetSteps(), [this](EnumLimit step) { return G::self->limits->IsMax({step, conf->id}); });
}

void MultiPackOffer::MarkStep(std::size_t index) {
  G::self->limits->Inc({GetSteps().at(index), conf->id}, G::time_stamp());
}

OfferList MultiPackOffer::GetPackOffers() const {
  return StorePacks::Resolve(GetPackRefs());
}

// References that the store can't resolve are skipped, yet index stays the place among all
// references. With A, B, C, where A is bought and B is unresolved, the result is {C, 2}, and
// MarkStep can take that 2 as it is.
std::vector<MultiPackOffer::PackStep> MultiPackOffer::GetPacksLeft() const {
  std::vector<PackStep> left;
  for (std::size_t i = 0; i < GetPackRefs().size(); ++i)
    if (const OfferPtr pack = StorePacks::Resolve(GetPackRefs()[i]); pack && !IsPurchasedGood(std::int32_t(i)))
      left.push_back({pack, i});
  return left;
}

OfferPtr MultiPackOffer::GetBillingOffer() const {
  OfferList left;
  for (const PackStep& step : GetPacksLeft()) left.push_back(step.pack);
  return StorePacks::FindDearest(left);
}

bool MultiPackOffer::PurchaseIsRelevant(const Offer& pack) const {
  return StorePacks::Contains(GetPackOffers(), pack);
}

// Turns a place among the resolved packs into a step. With A, an unresolved one and C, index 1
// drops to 0 at A, stays there at the gap because && stops early, and matches at C, so step 2 is
// asked. An index past the last resolved pack gives false.
bool MultiPackOffer::IsPackBought(std::size_t index) const {
  for (std::size_t step = 0; step < GetPackRefs().size(); ++step)
    if (StorePacks::Resolve(GetPackRefs()[step]) && index-- == 0) return IsPurchasedGood(std::int32_t(step));
  return false;
}

bool MultiPackOffer::IsInteractive() const {
  return StorePacks::IsReady() && !GetPackOffers().empty();
}

// One finished step is enough to count as purchased, even when others were left.
EnumSpecialOfferState MultiPackOffer::GetFinishedState() const {
  const bool has_bought = std::ranges::any_of(GetSteps(), [this](EnumLimit step) {
    return G::self->limits->IsMax({step, conf->id});
  });
  return has_bought ? EnumSpecialOfferState::FinishedPurchased : EnumSpecialOfferState::FinishedIgnored;
}

void MultiPackOffer::OnFirstRun() {
  for (const EnumLimit step : GetSteps()) G::self->limits->RemoveFirstFromTail({step, conf->id});
  ShowStartUIIfInteractive();
}

// The pack is looked up by sku among those not bought yet. One that isn't there marks no step, but
// the event is still sent and OnStepDone still runs.
void MultiPackOffer::OnPurchase(const PurchaseRequest& request) {
  const Offer& bought = *request.offer;
  ManualAnalyticsPurchaseEvent(bought.usd_price, 0, bought.sku, request.transaction_id);
  const std::vector<PackStep> left = GetPacksLeft();
  const auto step = std::ranges::find(left, bought.sku, [](const PackStep& one) { return one.pack->sku; });
  if (step != left.end()) MarkStep(step->index);
  OnStepDone();
}

void MultiPackOffer::ManualAnalyticsPurchaseEvent(std::uint32_t usd, std::uint32_t coins, const std::string& sku,
                                                  const std::string& transaction_id) const {
  auto event = GameAnalytics::MakeSpecialOfferPurchaseEvent(conf->id, sku, transaction_id);
  event.offer_usd_purchase = usd;
  event.offer_coins_purchase = coins;
  if (plan) event.plan_id = plan->id;
  GameAnalytics::Event(std::move(event));
}

// Three steps

void SpecialOfferForYouThreeSteps::OnFirstRun() {
  // A reward left from an earlier run would make CheckPurchases believe that this run's was drawn
  // already.
  final_reward.clear();
  MultiPackOffer::OnFirstRun();
}

// Who can't get the good, or one of the packs, would buy the others and never see the last reward; and there may be
// none left to draw.
bool SpecialOfferForYouThreeSteps::IsInteractive() const {
  // Once the good is bought its condition isn't asked any more, so owning it can't turn the offer
  // off.
  return MultiPackOffer::IsInteractive() && GetPackOffers().size() == GetPackRefs().size() &&
         !SeparateAvailableItems(sale_conf().final_rewards).empty() &&
         (IsGoodBought() || IsAvailableByCondition(sale_conf().good1.item));
}

// Not a mere question: the first call after the last step draws and grants the reward. Later calls
// find final_reward filled and just return true. With no candidates it also returns true, so the
// offer can end without a reward.
bool SpecialOfferForYouThreeSteps::CheckPurchases() {
  if (!AreAllStepsDone()) return false;
  const SettledItems candidates = SeparateAvailableItems(sale_conf().final_rewards);
  if (!final_reward.empty() || candidates.empty()) return true;
  GameAnalytics::EventBegin<EventSpecialOfferThreeStepsReward>();
  // The upper bound must be exclusive: three candidates give the range 0 to 3, and 2 is the last
  // valid index.
  const SettledItem drawn = candidates[std::size_t(EngineRandom().GetRandomRange(0, std::int32_t(candidates.size())))];
  final_reward = Inventory::OpenBoosterBoxIfExists({drawn}, *G::self->conf);
  G::self->player_inventory->Add(final_reward);
  GameAnalytics::EventCommit();
  for (const SettledItem& item : final_reward) OnGetFinalReward(item);
  return true;
}

bool SpecialOfferForYouThreeSteps::BuyGood() {
  const ConfShopOffer& price = sale_conf().good1;
  if (IsGoodBought() || !G::self->player_inventory->Has(EnumStock::MONEY, price.price)) return false;
  GameAnalytics::EventBegin<EventPurchaseGood1SpecialOfferThreeSteps>();
  if (!G::self->player_inventory->Exchange(price)) return false;
  GameAnalytics::EventCommit();
  ManualAnalyticsPurchaseEvent(0, std::uint32_t(price.price), "", "");
  // The coin step is the last of the limits, the same place that IsGoodBought reads. With three
  // limits that is index 2.
  MarkStep(sale_conf().limits.size() - 1);
  OnStepDone();
  return true;
}

void SpecialOfferForYouThreeSteps::OnStepDone() {
  if (CheckPurchases()) SetState(EnumSpecialOfferState::FinishedPurchased);
}

// An open window stays to show the last reward. Somebody who has bought the last step elsewhere sees it at home.
void SpecialOfferForYouThreeSteps::OnFinish() {
  if (final_reward.empty()) return CloseWindow();
  if (!UI::Find(GetWindow())) ShowCompleteUI();
}

void SpecialOfferForYouThreeSteps::ShowCompleteDialog() {
  // The window opens later, so the lambda carries its own copy of the reward and doesn't depend on
  // this offer by then.
  const auto init = [reward = final_reward](UIGiftBox& box) { box.rewards = reward; };
  UI::OpenAsync<UIGiftBox>(WindowClass::Named("UI3StepReward"), {.init = init}).Forget();
}

// Gifts for pay

bool SpecialOfferForYouGiftsForPay::CheckPurchases() const {
  // A pack that the store lacks can't be bought, so its step may stay open forever; having no
  // packs left is enough then. IsInteractive guards that second way: with an unready store or no
  // resolved pack the list is empty too, though nothing was bought.
  return AreAllStepsDone() || (IsInteractive() && GetPacksLeft().empty());
}

void SpecialOfferForYouGiftsForPay::TryFinished() {
  if (IsRunning() && CheckPurchases()) SetState(EnumSpecialOfferState::FinishedPurchased);
}

// With the window open the end is left to a later TryFinished, which OnEnterIdle also calls. Its
// IsRunning check makes repeated calls harmless.
void SpecialOfferForYouGiftsForPay::OnStepDone() {
  if (!UI::Find(GetWindow())) TryFinished();
}

}  // namespace game
