/*
 * Runs the sale of packs that hold a dress, from the scene that introduces it to the one that
 * closes it. CheckShouldShowUI either lets the window open at once or plays the scene, whose
 * callback opens it. A purchase puts the dress on and then goes to PackSale. OnFinish closes the
 * window and starts the closing part only if the offer ended as bought.
 */
#include "shop/offers/kinds/special_offer_dress_sale.h"

#include <utility>

#include "common/g.h"
#include "progression/inventory/find_item.h"
#include "records/analytics/shop_events.h"
#include "records/world/characters.h"
#include "save/configs.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/core/offer_scheduler.h"
#include "shop/offers/kinds/store_packs.h"
#include "world/characters/character.h"
#include "world/idle/game_mode_idle.h"
#include "world/markers.h"

namespace game {

namespace {

void ReturnToHouse() {
  G::self->idle_mode->OpenIdleHud();
  UIMarkersUtil::RefreshQuests();
}

}  // namespace

std::shared_ptr<OfferScheduler> SpecialOfferDressSale::MakeScheduler() const {
  return std::make_shared<OfferSchedulerDress>();
}

const ConfBillingItemRef& SpecialOfferDressSale::GetRelevantBillingItemRef(const Offer& pack) const {
  const auto& refs = sale_conf().pack_ref;
  // Packs are compared by sku, not by address. A ref that resolves to nothing is passed over; with
  // no match the first is returned, so pack_ref must not be empty.
  for (const ConfBillingItemRef& ref : refs)
    if (const OfferPtr own = StorePacks::Resolve(ref); own && own->sku == pack.sku) return ref;
  return refs.front();
}

bool SpecialOfferDressSale::IsInteractive() const {
  return !StorePacks::IsReady() || PackSale::IsInteractive();
}

void SpecialOfferDressSale::OnFirstRun() {
  is_first_run = true;
  ShowStartUI();
}

void SpecialOfferDressSale::ShowStartUI() {
  if (!CanRemindInThisSession() && !sale_conf().is_force_offer) SpecialOffer::ShowStartUI();
}

// The scene before it leads to the window by itself.
bool SpecialOfferDressSale::CheckShouldShowUI() {
  if (!IsInteractive()) return false;
  if (sale_conf().intro_cutscene == 0) return true;
  // The offer may end while the scene plays, so the callback asks IsRunning before it opens the
  // window; the HUD comes back either way.
  G::self->idle_mode->LoadEventCutscene(sale_conf().intro_cutscene, [this] {
    ReturnToHouse();
    if (IsRunning()) ShowUINow(true);
  });
  return false;
}

void SpecialOfferDressSale::ShowOfferWindow(std::function<void()>) {
  ShowUINow(true);
}

void SpecialOfferDressSale::ShowWindowImpl(bool wait_other_ui) {
  // Only the first opening after OnFirstRun passes true: exchange clears the flag as it reads it.
  OpenWindow(wait_other_ui, std::exchange(is_first_run, false));
}

void SpecialOfferDressSale::OnPurchase(const PurchaseRequest& request) {
  if (const auto* const dress = FindItem<ProtoDressFestive>(request.GetRewards(), *G::self->conf)) EquipDress(*dress);
  PackSale::OnPurchase(request);
}

void SpecialOfferDressSale::OnFinish() {
  CloseWindow();
  if (state == EnumSpecialOfferState::FinishedPurchased) ShowCompleteUI();
}

void SpecialOfferDressSale::ShowCompleteDialog() {
  if (const std::uint32_t scene = sale_conf().complete_cutscene)
    G::self->idle_mode->LoadEventCutscene(scene, ReturnToHouse);
}

bool SpecialOfferDressSale::AnalyticsPurchaseEventFill(EventSpecialOfferPurchase& event, const Offer*) const {
  event.offer_pack_index = 0;
  return true;
}

}  // namespace game
