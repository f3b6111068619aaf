// UISaleInfo opens from a sale's tag in the bank, and shows what the sale adds to that pack.
#pragma once

#include <functional>

#include "common/settled_items.h"
#include "shop/billing/offer.h"
#include "ui/windows/ui_window_base.h"

namespace game {

class SpecialOfferBlackFriday;

class UISaleInfo : public UIWindowBase {
 public:
  void Update() override;  // it goes with its sale: who bought then would get less than it shows
  bool OnAndroidBack() override;

  // Whoever opens the window sets what follows.
  SettledItems rewards;  // what the sale adds
  const SpecialOfferBlackFriday* special_offer = nullptr;
  std::function<void(SceneObject& button, const OfferPtr& offer)> SetupPurchaseButton;
  OfferPtr offer;  // the pack as the bank shows it, with all that running sales add
};

class UIBlackFridayPreview final : public UISaleInfo {
 public:
  static constexpr const char* NAME = "UIBlackFridayPreview";

  void Start() override;
};

// The pack can be bought from here.
class UIChristmasSalePreview final : public UISaleInfo {
 public:
  static constexpr const char* NAME = "UIChristmasSalePreview";

  void Start() override;
};

}  // namespace game
