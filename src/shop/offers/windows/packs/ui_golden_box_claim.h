// UIGoldenBoxClaim follows a victory that has put coins into a golden box, and lets them fly there: on a tap, or by
// itself.
#pragma once

#include <cstdint>

#include "engine/input/pointer_events.h"
#include "shop/offers/special_offer_window.h"

namespace game {

class UIGoldenBoxClaim final : public UISpecialOfferWindow, public PointerClickHandler {
 public:
  static constexpr float SHOW_TIME = 2;

  void Start() override;
  void Update() override;
  void OnPointerClick(PointerEvent&) override { Claim(); }
  void OnBackgroundClick() override { Claim(); }
  bool OnAndroidBack() override;

  std::int64_t displayed_money_reward = 0;  // what the victory has put in; set by the offer

 private:
  void Claim();

  float timer = 0;           // since it began; -1: claimed
  std::int64_t in_box = 0;   // before that
  std::int64_t in_full = 0;  // the most that it holds
};

}  // namespace game
