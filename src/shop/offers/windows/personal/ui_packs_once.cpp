/*
 * Keeps each pack to one purchase and turns its plate over once the purchase has been shown.
 * ShowBought sets the state at filling; FollowPurchases starts a routine for each successful
 * purchase, which waits for the result window and then plays the turn, ending in OnCardOpened.
 */
#include "shop/offers/windows/personal/ui_packs_once.h"

#include "engine/motion/animator.h"
#include "shop/billing/billing_game_callbacks.h"
#include "shop/offers/personal/multi_pack_offers.h"
#include "shop/results/billing_result_base.h"
#include "ui/place.h"
#include "ui/ui.h"

namespace game {

bool UIPacksOnce::IsBought(std::size_t pack) const {
  const auto* const steps = dynamic_cast<const MultiPackOffer*>(special_offer);
  // An offer that isn't a MultiPackOffer counts no pack as bought.
  return steps && steps->IsPackBought(pack);
}

void UIPacksOnce::BuyOnce(std::size_t pack) {
  if (IsBought(pack)) return;
  ReportClick();
  Buy(packs[pack]);
}

void UIPacksOnce::ShowBought(std::size_t pack) {
  TurnOver(GetPlate(pack), IsBought(pack));
  if (IsBought(pack)) GetBadge(pack).SetActive(false);
}

void UIPacksOnce::TurnOver(Place plate, bool is_bought) {
  for (SceneObject* object : {plate, plate[BOUGHT_MARK]})
    AsComponent<Animator>(*object).SetTrigger(is_bought ? "_opened" : "_cancel");
}

void UIPacksOnce::FollowPurchases() {
  purchases = BillingGameCallbacks::OnPurchase.Subscribe([this](const PurchaseRequest& request) {
    if (request.IsSuccess()) StartRoutine(DoOnPurchaseComplete(request));
  });
}

// The request is taken by value, since the routine outlives the event's reference.
Task<void> UIPacksOnce::DoOnPurchaseComplete(PurchaseRequest request) {
  // The result window may not be open yet, and waiting only for its absence would then end at
  // once.
  co_await Until{[] { return UI::ExistsUI<UIBillingResultBase>(UI::Open); }};
  co_await Until{[] { return !UI::ExistsUI<UIBillingResultBase>(UI::Open); }};
  for (std::size_t i = 0; i < packs.size(); ++i) {
    if (packs[i]->sku != request.sku || !IsBought(i)) continue;
    GetBadge(i).SetActive(false);
    auto card = AnimOpenCard(&GetPlate(i));
    co_await std::move(card);
  }
}

Task<void> UIPacksOnce::AnimOpenCard(Place plate) {
  auto turning = AnimOpenObj(plate);
  co_await std::move(turning);
  auto marking = AnimOpenObj(plate[BOUGHT_MARK]);
  co_await std::move(marking);
  OnCardOpened();
}

Task<void> UIPacksOnce::AnimOpenObj(Ref<SceneObject> object) {
  auto& animator = AsComponent<Animator>(*object);
  // A plate that isn't closed is left alone, so the wait below can't hang on a turn that was never
  // started.
  if (!animator.IsIn("closed")) co_return;
  animator.SetTrigger("_open");
  while (object && !AsComponent<Animator>(*object).IsIn("opened")) co_await NextFrame{};
}

}  // namespace game
