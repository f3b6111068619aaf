// UIUpdateOffer asks the player to update the game, for a new event is coming.
#pragma once

#include "shop/offers/update/ui_update_offer_components.h"
#include "shop/offers/update/update_offer_data.h"

namespace game {

class UIUpdateOffer final : public UIComponentsWindow {
 public:
  static constexpr const char* NAME = "UIUpdateOffer";
  void Start() override;
  void FillInjector(UIInjector& injector) override;

  UpdateOfferData update_offer;  // set by whoever opens it

 private:
  UIUpdateAppButtonComponent::OnClick on_click;
};

}  // namespace game
