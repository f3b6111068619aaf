// UIPacksOnce has plates that can each be bought once. A plate is turned over when its purchase has been shown.
#pragma once

#include "engine/base/event.h"
#include "engine/base/task.h"
#include "shop/billing/purchase_request.h"
#include "shop/offers/offer_window.h"
#include "ui/place.h"

namespace game {

class UIPacksOnce : public UIPackWindow {
 protected:
  static constexpr const char* BOUGHT_MARK = "plate_bought/mark_panel/mark_icon_anchor";

  virtual SceneObject& GetPlate(std::size_t pack) = 0;
  virtual SceneObject& GetBadge(std::size_t pack) = 0;
  virtual void OnCardOpened() {}  // a plate has been turned over

  void BuyOnce(std::size_t pack);     // a plate still turns after its purchase
  void ShowBought(std::size_t pack);  // once its plate is filled: that shows through while it turns
  static void TurnOver(Place plate, bool is_bought);
  void FollowPurchases();
  Task<void> AnimOpenCard(Place plate);

 private:
  bool IsBought(std::size_t pack) const;
  Task<void> DoOnPurchaseComplete(PurchaseRequest request);
  static Task<void> AnimOpenObj(Ref<SceneObject> object);

  Subscription purchases;
};

}  // namespace game
