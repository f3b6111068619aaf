// UIAdventBuyCurrency sells what an advent calendar still asks for, and follows how much that is.
#pragma once

#include <memory>

#include "engine/base/event.h"
#include "shop/offers/offer_window.h"
#include "world/characters/avatars/animated_dressed_character.h"

namespace game {

class UIAdventBuyCurrency final : public UIOfferWindow {
 public:
  static constexpr const char* NAME = "UIAdventBuyCurrency";
  void Start() override;
  void OnClose() override;

 private:
  void UpdateOffer();
  void SetupDress();

  OfferPtr billing_offer;                                    // what a tap buys; none: nothing fits what is missing
  std::unique_ptr<AnimatedDressedCharacter> dressed_avatar;  // none: its preset names no dress
  Subscription remaining_currency;
};

}  // namespace game
