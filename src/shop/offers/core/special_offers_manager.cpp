#include "shop/offers/core/special_offers_manager.h"

#include <algorithm>

#include "common/g.h"
#include "core/collections.h"
#include "records/save/state.h"
#include "records/settings/attention.h"
#include "shop/billing/billing.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers/core/special_offer.h"
#include "shop/offers/core/special_offer_reminder.h"
#include "shop/offers/core/special_offers_sub_manager_regular.h"
#include "shop/offers/kinds/store_packs.h"
#include "shop/offers/personal/special_offers_sub_manager_for_you.h"
#include "ui/windows/ui_attention.h"

namespace game {

namespace {

SpecialOffer* TakeFirst(std::deque<SpecialOffer*>& queue) {
  SpecialOffer* const first = queue.front();
  queue.pop_front();
  return first;
}

}  // namespace

SpecialOffersManager::SpecialOffersManager(const ConfSpecialOffersPlan& plan) : plan(plan) {
  sub_managers.push_back(std::make_unique<SpecialOffersSubManagerRegular>(plan, shared));
  sub_managers.push_back(std::make_unique<SpecialOffersSubManagerForYou>(plan, shared));
  on_purchase = BillingGameCallbacks::OnPurchase.Subscribe(
      [this](const PurchaseRequest& request) { OnBillingPurchase(request); });
  on_intention = BillingGameCallbacks::OnPurchaseIntention.Subscribe(
      [this](const Offer& pack) { OnBillingPurchaseIntention(pack); });
}

void SpecialOffersManager::Destroy() {
  on_purchase.Leave();
  on_intention.Leave();
}

// The house ticks them in every frame, and asks a little later whether one may begin.
SpecialOffersManager::EnumTickResult SpecialOffersManager::Tick(bool can_start_offers) {
  const std::uint32_t now = G::GetTimeStamp();
  std::uint32_t& last = can_start_offers ? prev_start_stamp : prev_stamp;
  if (std::exchange(last, now) == now) return EnumTickResult::NONE;

  const bool has_started =
      std::ranges::any_of(sub_managers, [=](const auto& manager) { return manager->Check(can_start_offers); });
  // An offer may have ended while its window waited for the player's attention.
  std::erase_if(shared.start_ui_queue, [](const SpecialOffer* offer) { return !offer->IsRunning(); });
  constexpr auto GROUP = EnumUIAttentionGroup::SPECIAL_OFFERS_OTHER;
  UIAttention& attention = *G::self->ui_attention;
  if (can_start_offers && !shared.start_ui_queue.empty() && attention.Allow(GROUP)) {
    TakeFirst(shared.start_ui_queue)->TryShowUINow();
    attention.Paid(GROUP);
    return EnumTickResult::SHOW_OFFER_UI;
  }
  return has_started ? EnumTickResult::START_OFFER : EnumTickResult::NONE;
}

// Nothing begins while the store is away: its time would run out before anybody could buy it.
void SpecialOffersManager::Check(bool can_start_offers) {
  const bool may_start = can_start_offers && G::self->billing->IsReady();
  for (const auto& manager : sub_managers) manager->Check(may_start);
}

bool SpecialOffersManager::CheckCompleteUI() {
  if (shared.complete_ui_queue.empty()) return false;
  TakeFirst(shared.complete_ui_queue)->ShowCompleteDialog();
  return true;
}

// Questions

std::vector<SpecialOffer*> SpecialOffersManager::GetOffers() const {
  std::vector<SpecialOffer*> all;
  for (const auto& manager : sub_managers) std::ranges::copy(manager->GetOffers(), std::back_inserter(all));
  return all;
}

std::vector<SpecialOffer*> SpecialOffersManager::GetActiveOffers() const {
  std::vector<SpecialOffer*> all;
  for (const auto& manager : sub_managers) std::ranges::copy(manager->GetActiveOffers(), std::back_inserter(all));
  return all;
}

SpecialOffer* SpecialOffersManager::OfferByProtoId(std::uint32_t id) const {
  for (const auto& manager : sub_managers)
    if (SpecialOffer* const offer = manager->OfferByProtoId(id)) return offer;
  return nullptr;
}

SpecialOffer* SpecialOffersManager::ActiveOfferById(std::uint32_t id) const {
  for (const auto& manager : sub_managers)
    if (SpecialOffer* const offer = manager->ActiveOfferByProtoId(id)) return offer;
  return nullptr;
}

SpecialOffer* SpecialOffersManager::FindBegun(std::uint32_t id) const {
  for (const auto& manager : sub_managers)
    if (SpecialOffer* const offer = manager->FindBegun(id)) return offer;
  return nullptr;
}

SpecialOffer* SpecialOffersManager::ActiveOfferFromGroup(EnumSpecialOfferGroup group) const {
  for (const auto& manager : sub_managers)
    if (SpecialOffer* const offer = manager->ActiveOfferFromGroup(group)) return offer;
  return nullptr;
}

bool SpecialOffersManager::OfferByGroupCheckState(EnumSpecialOfferGroup group,
                                                  EnumSpecialOfferState expected_state) const {
  return std::ranges::any_of(GetOffers(), [=](const SpecialOffer* offer) {
    return offer->conf->group == group && offer->state == expected_state;
  });
}

bool SpecialOffersManager::OfferByIDCheckState(std::uint32_t id, EnumSpecialOfferState expected_state) const {
  return std::ranges::any_of(
      GetOffers(), [=](const SpecialOffer* offer) { return offer->conf->id == id && offer->state == expected_state; });
}

SpecialOffersSubManagerBase* SpecialOffersManager::SubManagerOf(const SpecialOffer& offer) const {
  for (const auto& manager : sub_managers)
    if (std::ranges::count(manager->GetOffers(), &offer) != 0) return manager.get();
  return nullptr;
}

void SpecialOffersManager::ResetOffer(std::uint32_t id) {
  for (const auto& manager : sub_managers) manager->ResetOffer(id);
}

// Events of the game

void SpecialOffersManager::OnM3Win(UIQueue& uis, M3GameSession& game) {
  for (const auto& manager : sub_managers) manager->OnM3Win(uis, game);
}

void SpecialOffersManager::OnEnterIdle() {
  for (const auto& manager : sub_managers) manager->OnEnterIdle();
}

void SpecialOffersManager::OnBillingPurchaseIntention(const Offer& pack) {
  shared.Promise(pack, GetActiveOffers());
  G::self->SaveStateLocal();  // the player may not come back from the store before the next start
  if (!tracks_clicks) return;
  for (const auto& manager : sub_managers) manager->OnBillingPurchaseIntention(pack);
}

void SpecialOffersManager::OnBillingPurchase(const PurchaseRequest& request) {
  for (const auto& manager : sub_managers) manager->OnBillingPurchase(request);
  shared.ForgetSettled(request);
}

// ReplaceOffer shows the same that a purchase is given now by GetSoldOffer and GetRewardsForPurchase.
OfferPtr SpecialOffersManager::ReplaceOffer(const OfferPtr& pack) const {
  const std::vector<SpecialOffer*> running = GetActiveOffers();
  OfferPtr sold = pack;
  for (const SpecialOffer* offer : running) sold = offer->GetSoldOffer(sold);
  const auto shown = StorePacks::Copy(*sold);
  for (const SpecialOffer* offer : running)
    if (const auto extras = offer->TryGetRewardsForPurchase(*sold)) AddRange(shown->rewards, *extras);
  const SettledItems goods = shown->GetGoods();
  shown->rewards.assign(goods.begin(), goods.end());
  return shown;
}

OfferPtr SpecialOffersManager::GetSoldOffer(const OfferPtr& pack) const {
  OfferPtr sold = pack;
  std::vector<SpecialOffer*> sellers;
  for (const auto& manager : sub_managers) {
    sold = manager->GetSoldOffer(sold);
    std::ranges::copy(manager->GetSellers(*pack), std::back_inserter(sellers));
  }
  // Some packs contain only what their offer adds to them.
  const bool is_of_use =
      sellers.empty() ? StorePacks::IsOfUseAlone(*sold) : std::ranges::any_of(sellers, &SpecialOffer::CanHonour);
  return is_of_use ? sold : nullptr;
}

SpecialOffersManager::PurchaseRewards SpecialOffersManager::GetRewardsForPurchase(const Offer& pack) const {
  PurchaseRewards rewards;
  for (const auto& manager : sub_managers)
    std::ranges::move(manager->GetRewardsForPurchase(pack), std::back_inserter(rewards));
  return rewards;
}

void SpecialOffersManager::Load(DataGame& state) {
  shared.start_ui_queue.clear();
  shared.complete_ui_queue.clear();
  shared.payments = state.special_offer_payments;
  G::self->special_offer_reminder->Forget();
  for (const auto& manager : sub_managers) manager->Load(state);
}

void SpecialOffersManager::Save(DataGame& state) {
  state.special_offer_payments = shared.GetPromises();
  std::uint32_t id = 0;
  for (DataSpecialOfferPayment& payment : state.special_offer_payments) payment.id = ++id;
  for (const auto& manager : sub_managers) manager->Save(state);
}

}  // namespace game
