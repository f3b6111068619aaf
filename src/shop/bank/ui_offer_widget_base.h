// UIOfferWidgetBase is the plate of one special offer in the bank; a class for each kind fills it.
#pragma once

#include <functional>
#include <string>

#include "engine/base/engine_ns.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "records/shop/bank_enums.h"
#include "shop/billing/offer.h"
#include "ui/place.h"

namespace game {

class SpecialOffer;

class UIOfferWidgetBase : public Component {
 public:
  using OnBuyPackCb = std::function<void(const OfferPtr&)>;

  static UIOfferWidgetBase* CreateUIOfferWidget(UIBankWidgetType type,
                                                SceneObject& object);  // none for an unknown kind

  void Init(const SpecialOffer& its_special_offer, OfferPtr its_offer, OnBuyPackCb on_buy,
            std::function<void()> update_content);

  const SpecialOffer* special_offer = nullptr;
  OfferPtr offer;

 protected:
  virtual void DoInit() = 0;

  void SetupTitle(const std::string& title = {});
  void SetupTimer();
  void SetupPurchaseButton();
  void SetupOldPrice();
  void SetupTag(const std::string& text);  // an empty one hides it
  void SetupBestPrice();
  void SetupDiscount();
  void SetupProfit();

  Place root;
  std::function<void()> UpdateContent;  // the bank chooses its widget anew, and this one goes

 private:
  OnBuyPackCb OnBuyPack;
};

}  // namespace game
